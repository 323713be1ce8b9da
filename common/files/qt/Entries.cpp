#include "common/files/qt/Entries.h"

#include "common/files/Entries.h"
#include "common/files/LinkGuard.h"
#include "common/files/Names.h"
#include "common/files/qt/MoveFile.h"
#include "common/files/qt/QtFiles.h"

namespace tessarine {

namespace {

/// Whether the folder of `path` is where it seems to be, in a stranger's project too.
bool liesWhereItSeems(const QString& path) {
    return !isLedOutside(toPath(path).parent_path());
}

} // namespace

bool removeFile(const QString& path) {
    std::error_code ignored;
    return liesWhereItSeems(path) && entryKind(toPath(path)) != EntryKind::Folder && removeEntry(toPath(path), ignored);
}

bool moveFile(const QString& source, const QString& target) {
    return liesWhereItSeems(source) && liesWhereItSeems(target) && renameUnlessTaken(source, target);
}

bool isPortableName(const QString& name) {
    return isPortableName(name.toStdString());
}

QString portableName(const QString& text) {
    return QString::fromStdString(portableName(text.toStdString()));
}

} // namespace tessarine
