/*
 * Converts `QString` arguments and passes them to the functions for paths and standard strings.
 * Moving and linking first hold the folders of both names, and give up if either cannot be held.
 */
#include "common/files/qt/Entries.h"

#include "common/files/Entries.h"
#include "common/files/Names.h"
#include "common/files/ResolvedPath.h"
#include "common/files/qt/MoveFile.h"
#include "common/files/qt/QtFiles.h"

namespace tessarine {

bool removeFile(const QString& path) {
    // `removeEntry` would also delete an empty folder, hence the look at the kind.
    return entryKind(toPath(path)) != EntryKind::Folder && removeEntry(toPath(path));
}

bool moveFile(const QString& source, const QString& target) {
    const Result<HeldFolder> from = HeldFolder::of("move", toPath(source));
    const Result<HeldFolder> to = HeldFolder::of("move", toPath(target));
    // Both folders must stay held until the rename is done, as the entries' paths may lead through
    // their descriptors.
    return from && to && renameUnlessTaken(fromPath(from->entry()), fromPath(to->entry()));
}

bool linkFile(const QString& source, const QString& target) {
    const Result<HeldFolder> from = HeldFolder::of("link", toPath(source));
    const Result<HeldFolder> to = HeldFolder::of("link", toPath(target));
    std::error_code error;
    // The kind is that of the name itself, so a symbolic link is refused, as are folders and
    // pipes.
    if (from && to && entryKind(from->entry()) == EntryKind::File)
        std::filesystem::create_hard_link(from->entry(), to->entry(), error);
    else
        error = std::make_error_code(std::errc::not_supported);
    return !error;
}

bool isPortableName(const QString& name) {
    return isPortableName(name.toStdString());
}

QString portableName(const QString& text) {
    return QString::fromStdString(portableName(text.toStdString()));
}

bool isVersionControl(const QString& name) {
    return isVersionControl(name.toStdString());
}

} // namespace tessarine
