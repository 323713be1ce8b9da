#pragma once

#include "project/storage/multiuser/ProjectLocks.h"
#include "project/storage/project/ProjectReader.h"

#include <QPointer>

#include <map>

namespace tessarine::level {

/// Takes in what other users have written into a split project, and has `StorageContext` announce it.
/// Screens, scenes and folders that are still there stay the same items. A file that cannot be read is reported, and
/// its item stays as it was.
class ProjectRefresher {
public:
    ProjectRefresher(StorageContext& context, ProjectLocks& locks) : m_context(context), m_locks(locks) {}

    /// The folders, screens and scenes of every layout, and who has which scene locked.
    bool updateProject();

    /// Only the layouts that others have added.
    bool updateLayouts();
    /// These re-read an item whose file has changed since this editor read or wrote it. False also when the file is
    /// gone. Call them after locking and before changing anything; then look the objects of the scene up anew.
    bool updateScene(const Layout& layout, Scene& scene);
    bool updateScreen(Screen& screen);

    /// The screen or scene in edit mode, or null. Its lock keeps other users off its file, but no checkout: the user
    /// then decides whether the new file replaces what is not saved.
    void setEdited(PropertyOwner* item) { m_edited = item; }

private:
    /// What is to change in a layout, read before anything is touched.
    struct LayoutNews {
        Layout* layout = nullptr;
        std::map<int, SplitFile> screens;
        std::map<int, SplitFile> newScenes;
        QList<int> goneScreens;

        [[nodiscard]] bool isEmpty() const { return screens.empty() && goneScreens.isEmpty(); }
    };

    template <typename Item>
    bool keepsEdits(Item& item, const QString& path);
    bool readScreen(LayoutNews& news, int screenId);
    bool readLayout(LayoutNews& news, const QList<int>& screenIds);
    bool addNewLayouts(const ProjectFile& file);
    void apply(LayoutNews& news);
    void applyProjectFile(const ProjectFile& file, FolderTree tree);
    void noteIds(ElementReader& reader);

    StorageContext& m_context;
    ProjectLocks& m_locks;
    QPointer<PropertyOwner> m_edited;
};

} // namespace tessarine::level
