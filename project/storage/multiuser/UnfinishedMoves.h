#pragma once

#include "project/storage/ProjectPaths.h"

#include <QByteArrayList>
#include <QMap>

namespace tessarine::level {

/// What is on its way out of one scene or screen into another, whose file is written first. A program that is killed in
/// between leaves it in both files, and this tells which of them is behind. It is kept in a file beside the project's,
/// and the lock of the scene or screen that loses something goes for it too.
class UnfinishedMoves {
public:
    UnfinishedMoves(const ProjectPaths& paths, int formerHolderId);

    /// Before anything is written. A disk that has no room for this has none for the move either.
    void add(int itemId, int newHolderId) const;
    /// Leaves the others, which may have to wait for a colleague who has their new place locked.
    void remove(int itemId) const;
    /// The ids of the items, each with that of its new holder.
    [[nodiscard]] QMap<int, int> read() const;
    /// Whether another program that may still be running has noted this one. It then has the item in its new place, and
    /// writes it there later if it could not yet.
    [[nodiscard]] bool isSomebodyElses(int itemId) const;
    void clear() const;

    [[nodiscard]] static QList<int> formerHolders(const ProjectPaths& paths);

private:
    [[nodiscard]] QList<QByteArrayList> lines() const;
    [[nodiscard]] QByteArray linesWithout(int itemId) const;

    QString m_file;
};

} // namespace tessarine::level
