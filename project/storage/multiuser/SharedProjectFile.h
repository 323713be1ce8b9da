#pragma once

#include "project/storage/multiuser/ProjectLocks.h"

#include <functional>

namespace tessarine::level {

struct ProjectFile;

/// Changes the project file of a split project one step at a time: each step locks the file, reads it and alters only
/// what it names, so that what other users have written stays. Every failure is reported.
class SharedProjectFile {
public:
    /// Where a row goes among its siblings.
    struct Position {
        /// The folder or screen that it follows; `kNoId`, or one that is gone, for the end.
        int afterId = kNoId;
        bool first = false;
    };

    SharedProjectFile(StorageContext& context, ProjectLocks& locks) : m_context(context), m_locks(locks) {}

    /// Adds the screen's row, or moves it when it has one. A folder of `kNoId`, or one that is gone, is the top level.
    bool placeScreen(int screenId, int folderId, Position position);
    /// Adds the folder's row with its screens, or moves it when it has one.
    bool placeFolder(const ProjectFolder& folder, Position position);
    bool execChangeFolderName(const ProjectFolder& folder);
    /// A screen that somebody else has put into the folder meanwhile moves to the top level.
    bool execDeleteFolder(int folderId, const QList<int>& deletedScreenIds);
    bool execDeleteScreenFromProjectFile(int screenId);
    /// Leaves the counter above all ids that are known, and never lowers it.
    bool updateProjectUid(int value);

private:
    bool edit(const std::function<void(const ProjectFile&)>& change);

    StorageContext& m_context;
    ProjectLocks& m_locks;
};

} // namespace tessarine::level
