#pragma once

#include "project/model/items/LayoutStates.h"
#include "project/model/items/Screen.h"

#include <QSet>

#include <functional>
#include <map>

namespace tessarine::level {

/// Screen id to pack id.
struct PackProfile {
    QString name;
    QMap<int, int> packIds;
    bool operator==(const PackProfile&) const = default;
};

/// Screen id to the screens that are loaded ahead of it.
struct PreloadProfile {
    QString name;
    QMap<int, QList<int>> preloadIds;
    bool operator==(const PreloadProfile&) const = default;
};

/// Which variant of the game a layout is.
struct LayoutVariant {
    int layoutTypeId = 0;
    int marketTypeId = 0;
    int distributionTypeId = 0;
    float width = 0;
    float height = 0;
};

/// A screen that was taken out of its layout, with all that is needed to put it back.
struct DetachedScreen {
    std::unique_ptr<Screen> screen;
    QList<int> sceneIds;
    /// Its scenes that no other screen showed.
    std::vector<std::unique_ptr<Scene>> ownScenes;
};

/// One variant of the game. It owns its screens and scenes, which have the same ids in every layout.
class Layout : public PropertyOwner {
    Q_OBJECT

public:
    /// The item's id is the layout type id.
    Layout(ModelContext& context, const QString& name, const LayoutVariant& variant);
    ~Layout() override;

    [[nodiscard]] const LayoutVariant& variant() const { return m_variant; }
    [[nodiscard]] float width() const { return m_variant.width; }
    [[nodiscard]] float height() const { return m_variant.height; }
    [[nodiscard]] QString iconName() const override { return QStringLiteral("layout"); }
    [[nodiscard]] const QString& fileName() const { return m_fileName; }
    void setFileName(const QString& fileName) { m_fileName = fileName; }

    /// An id that is there already keeps its item, which is returned. A new item gets its changed flag set.
    Screen& addScreen(std::unique_ptr<Screen> screen);
    Scene& addScene(std::unique_ptr<Scene> scene);
    /// Empty for a screen of another layout. Dropping the result deletes the screen and the scenes only it showed.
    DetachedScreen removeScreen(Screen& screen);
    Screen& restoreScreen(DetachedScreen detached);
    /// Null, and nothing changes, while a screen shows the scene.
    std::unique_ptr<Scene> removeScene(Scene& scene);

    /// By rising id, as are the lists of ids.
    [[nodiscard]] QList<Screen*> getScreens() const;
    [[nodiscard]] QList<Scene*> getScenes() const;
    [[nodiscard]] QList<int> getScreenIds() const;
    [[nodiscard]] QList<int> getSceneIds() const;
    [[nodiscard]] Screen* getScreenById(int id) const;
    [[nodiscard]] Scene* getSceneById(int id) const;
    /// What a scan must be given to find every resource in use: a screen has a cursor of its own.
    [[nodiscard]] QList<const PropertyOwner*> scenesAndScreens() const;
    /// A scene or an object in one; else null.
    [[nodiscard]] SceneObject* findObject(int id) const;
    [[nodiscard]] SceneObject* findTwin(const SceneObject& object) const;
    /// Every scene with all its objects.
    [[nodiscard]] QVector<SceneObject*> allObjects() const;
    [[nodiscard]] QVector<SceneObject*> objectsOfType(const QString& type) const;
    /// Appends the scenes and objects of `screen`, which may be null, and of every global screen.
    void forEachGlobalScreen(const Screen* screen, QVector<SceneObject*>& objects) const;

    /// The ids whose files the next split save deletes.
    [[nodiscard]] const QSet<int>& removedScreens() const { return m_removedScreens; }
    [[nodiscard]] const QSet<int>& removedScenes() const { return m_removedScenes; }
    void clearRemoved();
    /// For a reader that takes out what another user has deleted, whose files are not this user's to delete.
    void setRemoved(const QSet<int>& screenIds, const QSet<int>& sceneIds) {
        m_removedScreens = screenIds;
        m_removedScenes = sceneIds;
    }
    /// Clears the changed flag of everything in the layout.
    void clearModified();

    [[nodiscard]] const QList<PackProfile>& getPackProfiles() const { return m_packProfiles; }
    [[nodiscard]] const QList<PreloadProfile>& getPreloadProfiles() const { return m_preloadProfiles; }
    void setPackProfiles(const QList<PackProfile>& profiles) { m_packProfiles = profiles; }
    void setPreloadProfiles(const QList<PreloadProfile>& profiles) { m_preloadProfiles = profiles; }
    [[nodiscard]] QStringList getPackProfileNames() const;
    [[nodiscard]] QStringList getPreloadProfileNames() const;
    /// What the screens say now, under the name "Current".
    [[nodiscard]] PackProfile currentPackProfile() const;
    [[nodiscard]] PreloadProfile currentPreloadProfile();
    [[nodiscard]] QList<PackProfile> getPackProfilesWithCurrent() const;
    [[nodiscard]] QList<PreloadProfile> getPreloadProfilesWithCurrent();
    void applyPackProfile(const PackProfile& profile);
    /// Remembers the pack ids for `restorePackIds` and applies a profile. False when there is no such profile.
    bool selectPackProfile(int index);
    void restorePackIds() { applyPackProfile(m_savedPackState); }
    /// The same for the screens that each one loads ahead.
    bool selectPreloadProfile(int index);
    void restorePreloadIds();

    /// A new layout takes over every object at its next synchronisation, not only those that have "sync".
    void setNewLayout(bool isNew) { m_newLayout = isNew; }
    /// Gives this layout the screens, scenes and synchronised objects of `other`, and flags what that changed.
    void syncWithLayout(const Layout& other);
    /// Gives this layout's copy of a single scene the synchronised objects that it has in `other`. True when that has
    /// changed any; nothing is flagged.
    bool followScene(const Scene& source, const Layout& other);
    /// Gives this layout the screen of another, showing the same scenes. Those that it had already stay as they are.
    void syncScreen(const Screen& source);
    /// Brings back what this layout had of its own before the edits that have been undone since.
    void restoreState();
    /// Gives an object to this layout alone, as a part of the edit that comes next: undone, that takes it out again.
    void addBeforeEdit(SceneObject& parent, std::unique_ptr<SceneObject> object);
    /// Of the new ids of copies, those that links in this layout follow. An object that it has, and has no copy of, as
    /// one that lies in another scene here, keeps its links.
    [[nodiscard]] IdMap followedIds(const IdMap& copiedIds) const;
    /// Has the links of a scene lead to copies in this layout alone, undone likewise. True when that has changed any.
    bool repointBeforeEdit(Scene& scene, const IdMap& copiedIds);
    /// Changes an object in this layout alone, as a part of the edit that has just begun: undone, that takes it back.
    void changeWithEdit(SceneObject& object, const std::function<void()>& change);
    /// Switches "sync" in this layout's copy of an object that the user has switched in the current one.
    void switchSync(SceneObject& object, const QString& value);
    /// Whether an edit is being undone or redone that the next synchronisation will undo or redo here by itself.
    [[nodiscard]] bool returnsWithUndo() const;
    /// For a scene or an object with another item's id. References do not follow, and no undo leads back behind this.
    void renumber(SceneObject& object, int id);
    /// The edit history has been emptied, and no undo leads back any more.
    void forgetStates();
    /// Frees what synchronisation has taken out, once no undo can bring it back.
    void dropTakenOut();

private:
    void takeOutScene(Scene& scene, TakenOutObjects& takenOut);
    /// The same without what the scenes hold. Gives those that are new.
    QList<Scene*> showScenesOf(const Screen& source);

    LayoutVariant m_variant;
    QString m_fileName;
    bool m_newLayout = false;
    QList<PackProfile> m_packProfiles;
    QList<PreloadProfile> m_preloadProfiles;
    PackProfile m_savedPackState;
    /// By screen: what it loads ahead, and what not.
    std::map<int, std::pair<QList<int>, QList<int>>> m_savedPreloads;
    std::map<int, std::unique_ptr<Scene>> m_scenes;
    std::map<int, std::unique_ptr<Screen>> m_screens;
    QSet<int> m_removedScenes;
    QSet<int> m_removedScreens;
    LayoutStates m_states;
    std::map<int, std::unique_ptr<Screen>> m_formerScreens;
};

} // namespace tessarine::level
