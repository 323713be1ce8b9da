#include "common/files/qt/Entries.h"

#include "common/files/Entries.h"
#include "common/files/Names.h"
#include "common/files/qt/QtFiles.h"

namespace tessarine {

bool removeFile(const QString& path) {
    std::error_code ignored;
    return entryKind(toPath(path)) != EntryKind::Folder && removeEntry(toPath(path), ignored);
}

bool isPortableName(const QString& name) {
    return isPortableName(name.toStdString());
}

QString portableName(const QString& text) {
    return QString::fromStdString(portableName(text.toStdString()));
}

} // namespace tessarine
