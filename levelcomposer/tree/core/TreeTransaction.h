#pragma once

#include "levelcomposer/tree/core/Project.h"

namespace tessarine::level {

/// One change of the project in either work mode: lock, re-read, change, write. In single-user work the locking and
/// the writing do nothing and succeed. The locks go with the transaction; those of edit mode are shared and stay.
///
/// A lock takes in what others have written, which may replace or remove items and rows: hold them by
/// QPersistentModelIndex or QPointer, and look at them again once everything is locked. Failures have been reported.
class TreeTransaction {
public:
    using OwnStale = ProjectLocks::OwnStale;

    explicit TreeTransaction(Project& project, OwnStale ownStale = OwnStale::Wait);
    ~TreeTransaction();

    /// For the commands that lock and unlock items for all users. Any other command stops at an item that somebody has
    /// locked since the user chose it.
    void ignoreUserLocks() { m_heedsUserLocks = false; }

    [[nodiscard]] bool lockProject();
    [[nodiscard]] bool lockScreen(Screen& screen);
    [[nodiscard]] bool lockScene(const Layout& layout, Scene& scene);
    /// Takes in, in every layout, what others have written of a screen that nobody needs to lock.
    [[nodiscard]] bool reread(const Screen& screen);
    /// A scene of the current layout with every screen that shows it, since their files list its resources.
    [[nodiscard]] bool lockSceneAndScreens(Scene& scene);
    /// Whatever files say which children the row has. False also when the row is gone afterwards.
    [[nodiscard]] bool lockChildrenOf(const QPersistentModelIndex& parent);

    bool saveScreen(Screen& screen);
    bool saveScene(const Layout& layout, Scene& scene);
    /// The screens are written only when the scene was.
    bool saveSceneAndScreens(Scene& scene);
    /// Gives files to the screens and scenes in a new item that have none.
    bool saveNewFiles(PropertyOwner& item);
    /// Before a move is written, which may take the item from one file to another. Until `endMove`, it may be in both.
    void beginMove(const PropertyOwner& item, const PropertyOwner& from, const PropertyOwner& to) const;
    void endMove(const PropertyOwner& item, const PropertyOwner& from, const PropertyOwner& to) const;
    /// Before one more screen shows the scene. A move to there that somebody has noted, and never written, would
    /// otherwise take the scene off its former screen.
    bool forgetMoves(const Scene& scene);
    /// Writes down that the item now lies under `parent`.
    bool savePlace(PropertyOwner& item, PropertyOwner& parent);

private:
    bool hold(HeldLock lock);
    [[nodiscard]] bool staysOpen(PropertyOwner& item, bool wasOpen);
    [[nodiscard]] SharedProjectFile::Position positionOf(const PropertyOwner& item, const PropertyOwner& parent) const;

    Project::Command m_command;
    Project& m_project;
    ProjectDataManager& m_storage;
    bool m_shared;
    OwnStale m_ownStale;
    bool m_heedsUserLocks = true;
    std::vector<HeldLock> m_locks;
};

} // namespace tessarine::level
