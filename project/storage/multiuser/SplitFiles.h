#pragma once

#include "project/model/items/LayoutUnion.h"
#include "project/storage/multiuser/LayoutTwins.h"
#include "project/storage/multiuser/SharedProjectFile.h"

namespace tessarine::level {

class ProjectRefresher;

/// Locks, writes and deletes the files of single screens and scenes in a split project, always in every layout at
/// once, so that the layouts' files are in line whenever nobody is writing. Every failure is reported.
/// Each write holds the item's locks, which are the caller's own when the caller has them.
class SplitFiles {
public:
    using OwnStale = ProjectLocks::OwnStale;

    SplitFiles(StorageContext& context, ProjectLocks& locks, SharedProjectFile& projectFile,
               ProjectRefresher& refresher)
        : m_context(context), m_locks(locks), m_projectFile(projectFile), m_refresher(refresher) {}

    /// In every layout, also in one that somebody has added since the last refresh.
    [[nodiscard]] HeldLock lock(SplitKind kind, int id, OwnStale ownStale = OwnStale::Wait);
    /// These re-read the item in every layout, and bring it into line where an interrupted write has left it behind.
    /// Call them after locking and before changing anything; then look the objects of the scene up anew.
    bool catchUp(const Layout& layout, Scene& scene);
    bool catchUp(Screen& screen);
    /// Completes the moves of objects and scenes that an interruption has left in two files: all of them, or those into
    /// or out of one scene or screen. What another user has locked waits.
    bool finishMoves(int holderId = kNoId);

    bool execSaveScene(const Layout& layout, Scene& scene);
    /// First writes those of its scenes that have no file yet.
    bool execSaveScreen(Screen& screen);

    /// For a screen that has left its layout: removes its row, and deletes its file and those of the `sceneIds` that
    /// have left the layout too. Each stays as ".bak".
    bool execDeleteScreen(int screenId, const QList<int>& sceneIds);
    /// For a scene that was taken off these screens: writes them, and deletes its file when it has left the layout.
    bool execDeleteScene(const Layout& layout, const QList<int>& screenIds, int sceneId);
    /// For a scene that no screen of the project shows, though a file may that a merge by git has left of a screen
    /// which is gone. Hold the project's lock, or the file may be of a screen that somebody is just adding.
    bool execDeleteLostScene(int sceneId) { return deleteSceneFiles({sceneId}, CountedScreens::OfProject); }

    /// What synchronising the layouts is in a shared project: each screen and scene follows its own lead, and what
    /// that changes is written. Whatever another user has locked is left to that user.
    bool alignLayouts();

    /// Writes what was not in line when the project was read, unless it is because a colleague was just writing it.
    /// Gives the ids of the screens and scenes for which that is so.
    QSet<int> saveUnited(const LayoutUnion& united);

    /// What shares an id since a merge gets its own, unless somebody is editing where it lies or is referred to.
    bool tellApart();

    /// Brings up to date the lists of images and fonts, which the Viewer loads from, in the files of the current
    /// layout's screens. Those that are locked, or that somebody else has written, are left alone.
    bool saveUnlockedScreens();

private:
    template <typename Item>
    [[nodiscard]] QString pathOf(const Twin<Item>& twin) const;
    /// Reads the scene in the layouts that have a file of it but no copy. A colleague has put it onto another screen,
    /// which has been re-read in one layout alone.
    bool findCopies(int sceneId);
    /// Of every twin but `known`, as far as it has a file.
    template <typename Item>
    bool reread(int id, const Item* known = nullptr);
    template <typename Item>
    bool catchUpTwins(int id);
    template <typename Item>
    bool finishMovesOutOf(int holderId);
    /// False when the item has not arrived in any layout.
    template <typename Item>
    bool finishMove(int itemId, int formerHolderId, int newHolderId);
    template <typename Item>
    bool needsAligning(int id);
    template <typename Item>
    bool align(int id);
    /// By another program, be it this user's.
    template <typename Item>
    [[nodiscard]] bool isHeld(int id) const;
    template <typename Item>
    bool saveUnited(int id, QSet<int>& others);
    /// Writes the lead and its copies in the other layouts, which follow it first, in the order of the layouts.
    template <typename Item>
    bool save(Twin<Item> lead);
    template <typename Item>
    bool write(const Twin<Item>& twin);
    bool saveNewScenes(const Screen& screen);
    /// Whose scenes stay.
    enum class CountedScreens { OnDisk, OfProject };
    bool deleteSceneFiles(const QList<int>& sceneIds, CountedScreens counted = CountedScreens::OnDisk);

    StorageContext& m_context;
    ProjectLocks& m_locks;
    SharedProjectFile& m_projectFile;
    ProjectRefresher& m_refresher;
    LayoutTwins m_twins{m_context};
};

} // namespace tessarine::level
