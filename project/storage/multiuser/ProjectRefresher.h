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

    /// Only the list of layouts. One that somebody has deleted is out of the document afterwards, and the user has been
    /// told; its items live on for whoever still holds them.
    bool updateLayouts();
    /// Goes back to the layouts that the project file names, after an addition or a deletion that could not be saved.
    void restoreLayouts();
    /// These re-read an item whose file has changed since this editor read or wrote it. False also when the file is
    /// gone. Call them after locking and before changing anything; then look the objects of the scene up anew.
    /// They go by what the file holds, while `updateProject` takes its time for a hint.
    bool updateScene(const Layout& layout, Scene& scene);
    bool updateScreen(Screen& screen);

    /// The screen or scene in edit mode, or null. Its lock keeps other users off its file, but no checkout: the user
    /// then decides whether the new file replaces what is not saved.
    void setEdited(PropertyOwner* item) { m_edited = item; }

private:
    /// How closely a file is looked at for changes.
    enum class Look { InPassing, BeforeEditing, Anew };

    bool updateProject(Prompts& prompts);
    bool updateScene(const Layout& layout, Scene& scene, Look look, Prompts& prompts);
    bool updateFormerScenes(const Layout& layout, Scene& scene, Prompts& prompts);

    /// What is to change in a layout, read before anything is touched.
    struct LayoutNews {
        Layout* layout = nullptr;
        Prompts* prompts = nullptr;
        Look look = Look::InPassing;
        std::map<int, SplitFile> screens;
        std::map<int, SplitFile> newScenes;
        QList<int> goneScreens;

        [[nodiscard]] bool isEmpty() const { return screens.empty() && goneScreens.isEmpty(); }
    };

    static bool isNews(const FileVersion& known, const QString& path, Look look);
    /// Whether what the user has changed in edit mode, if anything, is to replace that file.
    bool prefersEdits(const QString& path);
    bool keepsEdits(Screen& screen, const QString& path);
    /// For a new file of the scene in edit mode, in any layout: the others would lose what only that one has got.
    bool updateEdited(Scene& copy, const QString& path, Prompts& prompts);
    /// Whether what the user has changed in edit mode would go with its screens.
    [[nodiscard]] bool losesEdits(const LayoutNews& news) const;
    /// Has them written first, as the end of edit mode does. False when he still has to mend them.
    bool saveEdits();
    bool readScreen(LayoutNews& news, int screenId);
    bool readLayout(LayoutNews& news, const QList<int>& screenIds);
    /// Whether an item that is to be re-read is gone for good. The user then knows.
    template <typename Item>
    bool reportDeleted(const Layout& layout, const Item& item, const QString& path, Prompts& prompts);
    bool followLayouts(const ProjectFile& file, Prompts& prompts);
    bool addNewLayouts(const ProjectFile& file, Prompts& prompts);
    void takeOutDeletedLayouts(const QStringList& present);
    /// Gives the names of those that were still there.
    QStringList takeOut(const QStringList& layoutNames);
    void apply(LayoutNews& news);
    void applyProjectFile(const ProjectFile& file, FolderTree tree);
    void noteIds(ElementReader& reader);

    StorageContext& m_context;
    ProjectLocks& m_locks;
    QPointer<PropertyOwner> m_edited;
    ProjectDocument::Layouts m_takenOutLayouts;
    /// Other users' new layouts that are not in the stored text of the project file yet.
    QList<QPointer<const Layout>> m_unlistedLayouts;
};

} // namespace tessarine::level
