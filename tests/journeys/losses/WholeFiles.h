#pragma once

#include <QMap>
#include <QStringList>

namespace tessarine::test {

/// The bytes of files, by their paths below a folder.
using FolderContent = QMap<QString, QByteArray>;

/// Without the files that say who is at work, and without what `leftoversIn` names.
[[nodiscard]] FolderContent contentOf(const QString& folder);

/// The files that are gone, or that are neither as they were nor a whole file of their kind.
[[nodiscard]] QStringList damagedFiles(const QString& folder, const FolderContent& before);

/// The drafts and journals of writes that never came to an end.
[[nodiscard]] QStringList leftoversIn(const QString& folder);

} // namespace tessarine::test
