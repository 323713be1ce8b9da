#pragma once

#include <QHash>
#include <QSet>
#include <QStringList>

namespace tessarine::assets {

class TProject;
class TTreeItem;

/// Whether both names lead to one file of the disk.
[[nodiscard]] bool isSameFile(const QString& one, const QString& other);

/// Whether a directory really lies in the base. Art behind a link may be shared, and so is never moved or removed.
[[nodiscard]] bool isOwnDirectory(const TTreeItem& item, const QString& directory);

/// Whether nobody else needs what lies at `path`.
[[nodiscard]] bool isOwnedByBase(const TTreeItem& item, const QString& path);

/// Whether nothing is at `to`, or only what an earlier move has left there until the base is saved.
[[nodiscard]] bool isFreeForMove(const QString& from, const QString& to);

/// Whether the files come into the project that `file`, a model or a map, names. The user is asked about those from
/// outside that file's folder: a stranger's file may name any of this machine.
[[nodiscard]] bool mayTakeAlong(const TTreeItem& item, const QString& file, const QStringList& named);

/// The files that the resources of all bases need, by where they really lie: a link gives a file or a folder a second
/// name, and a base may list both.
class FilesInUse {
public:
    /// Case matters only where the disk tells "a.png" from "A.png".
    FilesInUse(const TProject& project, Qt::CaseSensitivity sensitivity);

    [[nodiscard]] bool contains(const QString& path) { return m_files.contains(placeOf(path)); }

private:
    struct Directory {
        QString place;
        QSet<QString> links;
    };

    [[nodiscard]] const Directory& directoryOf(const QString& path);
    [[nodiscard]] QString plain(const QString& path) const;
    [[nodiscard]] QString placeOf(const QString& path);

    Qt::CaseSensitivity m_sensitivity;
    QHash<QString, Directory> m_directories;
    QSet<QString> m_files;
};

} // namespace tessarine::assets
