#include "project/model/FolderTree.h"

#include "project/model/OwnedLists.h"

#include <QSet>

namespace tessarine::level {

QList<ProjectFolder*> FolderTree::folders() const {
    QList<ProjectFolder*> folders;
    for (const Row& row : m_rows) {
        if (row.folder)
            folders.append(row.folder.get());
    }
    return folders;
}

ProjectFolder* FolderTree::folderById(int id) const {
    for (ProjectFolder* folder : folders()) {
        if (folder->id() == id)
            return folder;
    }
    return nullptr;
}

int FolderTree::rowOf(const ProjectFolder* folder) const {
    for (int row = 0; folder && row < std::ssize(m_rows); ++row) {
        if (m_rows[row].folder.get() == folder)
            return row;
    }
    return -1;
}

std::optional<FolderTree::Place> FolderTree::placeOf(int screenId) const {
    for (int row = 0; row < std::ssize(m_rows); ++row) {
        ProjectFolder* folder = m_rows[row].folder.get();
        if (!folder && m_rows[row].screenId == screenId)
            return Place{nullptr, row};
        if (const int inner = folder ? folder->m_screenIds.indexOf(screenId) : -1; inner >= 0)
            return Place{folder, inner};
    }
    return std::nullopt;
}

QList<int> FolderTree::getScreenIDs() const {
    QList<int> ids;
    for (const Row& row : m_rows) {
        if (row.folder)
            ids += row.folder->m_screenIds;
        else
            ids += row.screenId;
    }
    return ids;
}

ProjectFolder& FolderTree::insertFolder(std::unique_ptr<ProjectFolder> folder, int row) {
    return *m_rows.insert(insertionPoint(m_rows, row), Row{std::move(folder)})->folder;
}

std::unique_ptr<ProjectFolder> FolderTree::takeFolder(const ProjectFolder* folder) {
    const int row = rowOf(folder);
    if (row < 0)
        return nullptr;
    std::unique_ptr<ProjectFolder> taken = std::move(m_rows[row].folder);
    m_rows.erase(m_rows.begin() + row);
    return taken;
}

void FolderTree::insertScreen(int screenId, ProjectFolder* folder, int row) {
    removeScreen(screenId);
    if (folder)
        folder->m_screenIds.insert(insertionPoint(folder->m_screenIds, row), screenId);
    else
        m_rows.insert(insertionPoint(m_rows, row), Row{nullptr, screenId});
}

void FolderTree::removeScreen(int screenId) {
    const std::optional<Place> place = placeOf(screenId);
    if (place && place->folder)
        place->folder->m_screenIds.removeAt(place->row);
    else if (place)
        m_rows.erase(m_rows.begin() + place->row);
}

void FolderTree::matchScreens(const QList<int>& screenIds) {
    QSet<int> missing(screenIds.begin(), screenIds.end());
    for (int id : getScreenIDs()) {
        if (!missing.remove(id))
            removeScreen(id);
    }
    for (int id : screenIds) {
        if (missing.remove(id))
            m_rows.push_back({nullptr, id});
    }
}

} // namespace tessarine::level
