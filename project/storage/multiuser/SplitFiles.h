#pragma once

#include "project/storage/multiuser/SharedProjectFile.h"

namespace tessarine::level {

/// Writes and deletes the files of single screens and scenes in a split project. Every failure is reported.
/// Each write holds the item's lock, which is the caller's own when the caller has it.
class SplitFiles {
public:
    SplitFiles(StorageContext& context, ProjectLocks& locks, SharedProjectFile& projectFile)
        : m_context(context), m_locks(locks), m_projectFile(projectFile) {}

    bool execSaveScene(const Layout& layout, Scene& scene);
    /// First writes those of its scenes that have no file yet.
    bool execSaveScreen(Screen& screen);

    /// For a screen that has left its layout: removes its row, keeps its file as ".bak", and deletes the files of
    /// those of `sceneIds` that have left the layout too.
    bool execDeleteScreen(const Layout& layout, int screenId, const QList<int>& sceneIds);
    /// For a scene that was taken off these screens: writes them, and deletes its file when it has left the layout.
    bool execDeleteScene(const Layout& layout, const QList<int>& screenIds, int sceneId);

    /// Brings up to date the lists of images and fonts, which the Viewer loads from, in the files of the current
    /// layout's screens. Those that are locked, or that somebody else has written, are left alone.
    bool saveUnlockedScreens();

private:
    template <typename Item>
    bool save(SplitKind kind, const Layout& layout, Item& item);
    bool deleteSceneFile(const Layout& layout, int sceneId);

    StorageContext& m_context;
    ProjectLocks& m_locks;
    SharedProjectFile& m_projectFile;
};

} // namespace tessarine::level
