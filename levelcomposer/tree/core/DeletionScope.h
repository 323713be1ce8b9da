#pragma once

#include "levelcomposer/tree/core/Project.h"
#include "project/storage/elements/ElementWriter.h"

namespace tessarine::level {

/// All that goes when some rows are deleted, as it is now. In a shared project a second look, under the locks, tells
/// what the user who was asked has not seen.
class DeletionScope {
public:
    DeletionScope(Project& project, const QList<QPersistentModelIndex>& rows);

    /// The names of the rows and of the screens and scenes below them, indented as in the tree.
    [[nodiscard]] QStringList lines() const;
    /// The paths of what is here and was not, or not like this, in `seen`.
    [[nodiscard]] QStringList newsSince(const DeletionScope& seen) const;
    /// The path of the first that a user has locked against changes; empty when none is.
    [[nodiscard]] const QString& lockedItem() const { return m_lockedItem; }

private:
    struct Part {
        int id = kNoId;
        QString path;
        int depth = 0;
        bool isListed = true;
        /// All that a shared project holds of the item.
        QByteArray content;
    };

    void add(const QModelIndex& row, const Part& parent, bool parentGoes);
    /// Whether the deletion takes the scene off all its screens.
    [[nodiscard]] bool goes(const Scene& scene) const;
    [[nodiscard]] QByteArray contentOf(PropertyOwner& item) const;

    Project& m_project;
    const WriteOptions m_options;
    QSet<const Screen*> m_screens;
    std::vector<Part> m_parts;
    QString m_lockedItem;
};

} // namespace tessarine::level
