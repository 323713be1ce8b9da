#pragma once

// What nearly every test of the Qt programs needs. Include it first, so that failures print Qt's texts readably.

#include "common/files/qt/QtFiles.h"
#include "tests/support/files/TemporaryFolder.h"

#include <QString>
#include <gmock/gmock.h>

#include <functional>
#include <ostream>

QT_BEGIN_NAMESPACE
inline void PrintTo(const QString& text, std::ostream* out) {
    *out << '"' << text.toStdString() << '"';
}
inline void PrintTo(const QByteArray& bytes, std::ostream* out) {
    *out << testing::PrintToString(bytes.toStdString());
}
inline std::ostream& operator<<(std::ostream& out, const QString& text) {
    return out << text.toStdString();
}
QT_END_NAMESPACE

namespace tessarine::test {

/// A `TemporaryFolder` that speaks QString.
class QtTemporaryFolder {
public:
    [[nodiscard]] QString path() const { return fromPath(m_folder.path()); }
    [[nodiscard]] QString operator/(const QString& name) const { return path() + '/' + name; }

    QString write(const QString& name, const QByteArray& bytes) const {
        return fromPath(m_folder.write(name.toStdString(), bytes.toStdString()));
    }
    [[nodiscard]] QByteArray read(const QString& name) const { return readFile(*this / name).valueOr({}); }
    [[nodiscard]] bool exists(const QString& name) const { return m_folder.exists(name.toStdString()); }
    [[nodiscard]] std::vector<std::string> files() const { return m_folder.files(); }

private:
    TemporaryFolder m_folder;
};

/// Generous, because tests share a busy machine and only a failing one waits it out.
inline constexpr int kDeadlineMs = 60'000;

/// Runs the event loop until the condition holds. False when the deadline came first.
[[nodiscard]] bool waitUntil(const std::function<bool()>& condition, int deadlineMs = kDeadlineMs);

} // namespace tessarine::test
