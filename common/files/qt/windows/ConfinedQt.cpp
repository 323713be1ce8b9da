#include "common/files/qt/ConfinedQt.h"

#include "common/files/OtherComputers.h"
#include "common/files/qt/QtFiles.h"

#include <private/qfsfileengine_p.h>

namespace tessarine {

namespace {

/// A file that counts as missing. It only tells its name.
class MissingFile : public QAbstractFileEngine {
public:
    explicit MissingFile(const QString& path) : m_path(path) {}

    [[nodiscard]] QString fileName(FileName part) const override {
        return part == LinkName || part >= CanonicalName ? QString() : QFSFileEngine(m_path).fileName(part);
    }
    [[nodiscard]] bool isRelativePath() const override { return QFSFileEngine(m_path).isRelativePath(); }
    void setFileName(const QString& path) override { m_path = path; }

private:
    QString m_path;
};

/// Qt asks it about each path before it looks at the disk.
class Guard : public QAbstractFileEngineHandler {
public:
    [[nodiscard]] QAbstractFileEngine* create(const QString& path) const override {
        const bool isShortcut = path.endsWith(".lnk", Qt::CaseInsensitive);
        return isShortcut || isOutOfReach(toPath(path)) ? new MissingFile(path) : nullptr;
    }
};

} // namespace

void confineQt() {
    // Never destroyed: a window that closes last may still look at a file.
    static const Guard& guard = *new Guard;
    static_cast<void>(guard);
}

} // namespace tessarine
