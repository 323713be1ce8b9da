#pragma once

#include "project/model/FolderTree.h"
#include "project/model/ModelContext.h"
#include "project/model/items/Layout.h"

#include <QPointer>

namespace tessarine::level {

/// A project in memory, as the editor and Export share it: its layouts, the order of its folders and screens, the
/// current items and whether it has unsaved changes. It must outlive every item made with its context.
class ProjectDocument : public QObject {
    Q_OBJECT

public:
    using Layouts = std::vector<std::unique_ptr<Layout>>;

    ProjectDocument(const ObjectTypeSets& sets, Prompts& prompts);
    ~ProjectDocument() override;

    [[nodiscard]] ModelContext& context() { return m_context; }

    [[nodiscard]] const Layouts& layouts() const { return m_layouts; }
    /// Null outside the list.
    [[nodiscard]] Layout* layoutAt(int index) const;
    /// Null when no layout has the name.
    [[nodiscard]] Layout* layoutByName(const QString& name) const;
    /// -1 for a layout that is not in the project.
    [[nodiscard]] int layoutIndex(const Layout* layout) const;
    /// Appends the layout and takes its name off the deleted ones. The first layout becomes current.
    Layout& addLayout(std::unique_ptr<Layout> layout);
    /// When it was current, the first of the others is synchronised from it and becomes current.
    std::unique_ptr<Layout> deleteLayout(const Layout* layout);
    /// The layouts whose files the next save removes.
    [[nodiscard]] const QStringList& deletedLayoutNames() const { return m_deletedLayoutNames; }
    void clearDeletedLayoutNames() { m_deletedLayoutNames.clear(); }

    [[nodiscard]] FolderTree& folderTree() { return m_folderTree; }
    [[nodiscard]] const FolderTree& folderTree() const { return m_folderTree; }
    /// The screens of a layout in tree order; any that the tree lacks come last.
    [[nodiscard]] QList<Screen*> screensInTreeOrder(const Layout& layout) const;

    [[nodiscard]] Layout* currentLayout() const { return m_currentLayout; }
    [[nodiscard]] int currentLayoutIndex() const { return layoutIndex(m_currentLayout); }
    /// Clears the current screen and scene.
    void setCurrentLayout(Layout* layout);
    /// Synchronises the others from the current one and makes `layout` current.
    void changeLayout(Layout& layout);
    /// Synchronises every other layout from the current one, as a save does first.
    void syncLayouts();
    /// Gives every object of every layout the size and pivot that its main image has now, without recording or
    /// marking anything. Returns the scenes in which that has changed something.
    QList<Scene*> followImages();
    /// Lives while an object and all below it stop being synchronised. First it brings the other layouts into line with
    /// the current one, so that what they keep does not depend on when the project was saved last.
    class SyncEnd {
    public:
        explicit SyncEnd(const SceneObject& object);
        ~SyncEnd();
        Q_DISABLE_COPY_MOVE(SyncEnd)

    private:
        ProjectDocument& m_document;
    };
    /// Sets "sync" of the same object in the other layouts, just before the object itself gets it.
    void propagateSync(const SceneObject& object, const QString& value);
    /// Lets the other layouts' copies of an object follow it out of its former scene, with whatever only they hold.
    /// For scenes that are synchronised one by one, and marks nothing.
    void moveTwins(const SceneObject& object, const Scene& formerScene);
    /// For a move whose writing was cut short, so that some layouts have the object in both scenes, and others only in
    /// the former one. False when none has it in the new one.
    bool finishMove(int objectId, int formerSceneId, int newSceneId);

    [[nodiscard]] EditStates& editStates() { return m_editStates; }
    [[nodiscard]] const EditStates& editStates() const { return m_editStates; }
    /// For an edit history that begins anew.
    void restartEditStates();

    /// A screen or scene that leaves its layout stops being current.
    [[nodiscard]] Screen* currentScreen() const { return m_currentScreen; }
    [[nodiscard]] Scene* currentScene() const { return m_currentScene; }
    /// Clears the current scene.
    void setCurrentScreen(Screen* screen);
    void setCurrentScene(Scene* scene);

    /// The id that the next new item gets, unless the context has an id source.
    [[nodiscard]] int nextId() const { return m_nextId; }
    void setNextId(int id) { m_nextId = id; }

    [[nodiscard]] bool isModified() const { return m_modified; }
    void setModified();
    /// Also clears the changed flag of every item.
    void resetModified();

    /// Takes what a reader has built with this document's context, in place of the present project.
    void replaceContent(Layouts layouts, FolderTree folderTree, int currentLayoutIndex, int nextId);
    /// Leaves an empty, unmodified document.
    void unloadProject();

signals:
    void modifiedChanged(bool modified);
    /// Every item is about to be destroyed.
    void aboutToUnload();
    /// A layout came or went, or all were replaced.
    void layoutsChanged();
    void currentLayoutChanged();
    void currentScreenChanged();

private:
    void setModifiedFlag(bool modified);
    void alignLayouts(const Scene& home);

    ModelContext m_context;
    Layouts m_layouts;
    FolderTree m_folderTree;
    QStringList m_deletedLayoutNames;
    QPointer<Layout> m_currentLayout;
    QPointer<Screen> m_currentScreen;
    QPointer<Scene> m_currentScene;
    int m_nextId = 0;
    bool m_modified = false;
    EditStates m_editStates;
    int m_syncEnds = 0;
    /// Nothing has changed since the other layouts were brought into line.
    bool m_aligned = false;
};

} // namespace tessarine::level
