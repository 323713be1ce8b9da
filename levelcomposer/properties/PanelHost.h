#pragma once

#include <QString>

#include <memory>

namespace tessarine::level {

class PropertyOwner;
class SceneObject;

/// What the property panels, the object editors and the scene view ask of the window around them.
class PanelHost {
public:
    virtual ~PanelHost() = default;

    /// In read mode, and while an item of a shared project is only viewed. Object editors then open read-only.
    [[nodiscard]] virtual bool isReadOnly() const = 0;
    /// Whether the mouse, the keys and drops may change the current scene now. User locks are the view's own concern.
    [[nodiscard]] virtual bool canEditScene() const = 0;
    /// Whether the user may change this object now, wherever it lies. It may be locked, or nobody's to edit here.
    [[nodiscard]] virtual bool mayChange(const SceneObject& object) const = 0;

    [[nodiscard]] virtual QString projectFile() const = 0;
    /// Where level files and other files of the game lie.
    [[nodiscard]] virtual QString projectFolder() const = 0;
    /// The scene object of the project tree's current row; null for any other row.
    [[nodiscard]] virtual SceneObject* currentTreeObject() const = 0;
    /// A scene or an object of the current screen was picked in the scene view: select its row.
    virtual void selectObject(SceneObject& object) = 0;
    /// Selects the object wherever it lies, and opens its editor.
    virtual void navigateToObject(int objectId) = 0;
    /// Appends a finished object to the current scene, as an undoable command, and selects it.
    virtual void addDroppedObject(std::unique_ptr<SceneObject> object) = 0;

    /// For an editor of an object's states or special data, which passes what it shows: nothing else is played.
    virtual void undo(const PropertyOwner& shown) = 0;
    virtual void redo(const PropertyOwner& shown) = 0;
    virtual void saveProject() = 0;
    virtual void runViewer() = 0;
    /// These open the other editor at a resource or text; -1 stands for none.
    virtual void runAssetComposer(int resourceId) = 0;
    virtual void runTextComposer(int textId) = 0;

    /// These read the base again if its file has changed; a dropped id may be newer than what is loaded.
    virtual void updateResources() = 0;
    virtual void updateTexts() = 0;
    /// Tells AssetComposer that the animation is to be packed into one atlas.
    virtual void sendUpdateAlwaysOneFlag(const QString& animationId) = 0;
    /// Lets the user import a hidden-object configuration, and gives its id; empty when nothing was imported.
    [[nodiscard]] virtual QString importHiddenConfig() = 0;
};

} // namespace tessarine::level
