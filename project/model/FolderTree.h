#pragma once

#include "project/model/ValueCodec.h"
#include "project/model/items/ProjectFolder.h"

#include <optional>

namespace tessarine::level {

/// The order of the folders and screens under a layout. Screens are named by id, so one tree serves every layout.
/// Its edits mark nothing. A row outside the list appends.
class FolderTree {
public:
    /// A row directly under the layout: a folder, or else a screen.
    struct Row {
        std::unique_ptr<ProjectFolder> folder;
        int screenId = kNoId;
    };

    /// Where a screen lies; without a folder, directly under the layout.
    struct Place {
        ProjectFolder* folder = nullptr;
        int row = -1;
    };

    [[nodiscard]] const std::vector<Row>& rows() const { return m_rows; }
    [[nodiscard]] QList<ProjectFolder*> folders() const;
    [[nodiscard]] ProjectFolder* folderById(int id) const;
    /// -1 for a folder that is not in the tree.
    [[nodiscard]] int rowOf(const ProjectFolder* folder) const;
    [[nodiscard]] std::optional<Place> placeOf(int screenId) const;
    /// In tree order.
    [[nodiscard]] QList<int> getScreenIDs() const;

    ProjectFolder& insertFolder(std::unique_ptr<ProjectFolder> folder, int row = -1);
    /// The folder keeps its list of screens.
    std::unique_ptr<ProjectFolder> takeFolder(const ProjectFolder* folder);
    /// A screen that is in the tree is taken out first, and the row counts without it.
    void insertScreen(int screenId, ProjectFolder* folder = nullptr, int row = -1);
    void removeScreen(int screenId);
    /// Drops the screens that are not among `screenIds`, and appends those of them that are missing.
    void matchScreens(const QList<int>& screenIds);
    void clear() { m_rows.clear(); }

private:
    std::vector<Row> m_rows;
};

} // namespace tessarine::level
