#pragma once

// Every change to the files of a base goes through here, and none of them reaches outside the base's directory.
// Each notes in the base when its stored file has stopped being true.

#include "assetcomposer/base/SourceFile.h"
#include "assetcomposer/base/TTreeItem.h"
#include "common/files/Files.h"

#include <QString>

#include <vector>

namespace tessarine::assets {

/// Whether `path` lies below the directory of the base that holds `item`.
[[nodiscard]] bool isInsideBase(const TTreeItem& item, const QString& path);

/// Fails while the base is out of reach: the folder would stand where its disk belongs.
Status makeBaseFolder(const TTreeItem& item, const QString& directory);
/// Writes a file with the folders that lead to it. An old file goes only once the new one is whole.
Status writeIntoBase(const TTreeItem& item, const QString& target, const QByteArray& bytes);
Status copyIntoBase(const TTreeItem& item, const QString& source, const QString& target, IfExists ifExists);
/// As `copyIntoBase`, and tells the user of a failure.
[[nodiscard]] bool copyOrReport(const TTreeItem& item, const QString& source, const QString& target, IfExists ifExists);
void reportNotCopied(const TTreeItem& item, const QString& source, const QString& target, const QString& reason);

/// False for a name with characters that the base file cannot hold.
[[nodiscard]] bool isStorableName(const QString& name);
/// Tells the user and gives false when a resource of the item's folder, other than the item, uses that file.
[[nodiscard]] bool checkFileIsFree(const TTreeItem& item, const QString& fileName);
/// Whether a file of that name is there that no resource of the folder uses, and that is not about to go. A person may
/// have put it there, or another base have it in the same folder.
[[nodiscard]] bool isStray(const TResourcesDir& folder, const QString& fileName);
/// As `checkFileIsFree`, and asks before the file replaces a stray one.
[[nodiscard]] bool mayStore(const TTreeItem& item, const SourceFile& file);

struct FileMove {
    QString from;
    QString to;
    /// Another resource still needs the file where it is.
    bool keepSource = false;
};

/// Moves all of the files or, after telling the user, none. A file that is missing is reported and passed over.
[[nodiscard]] bool moveFiles(const TTreeItem& item, const std::vector<FileMove>& moves);

/// Gives a directory, with all that it holds, a new name that nothing else has.
[[nodiscard]] bool moveDirectory(const TTreeItem& item, const QString& from, const QString& to);

/// Puts the file, or the folder, back to where it was.
void undoMove(const FileMove& move);

void removeFromBase(const TTreeItem& item, const QString& path);
/// Removes a file that the stored base still names: not before the next save, which can fail or never come.
void removeOnceSaved(const TTreeItem& item, const QString& path);
/// The same for a directory with all that it holds.
void removeDirectoryOnceSaved(const TTreeItem& item, const QString& directory);
/// A directory that still holds files which go with the next save goes then, too.
void removeDirectoryIfEmpty(const TTreeItem& item, const QString& directory);

/// A critical box titled "Error". While many files are added, it waits for the end.
void reportError(const TTreeItem& item, const QString& text, const QString& details = {});

} // namespace tessarine::assets
