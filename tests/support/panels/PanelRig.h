#pragma once

#include "common/formats/drag/DragPayload.h"
#include "levelcomposer/properties/ObjectEditorDialogs.h"
#include "tests/support/model/ModelRig.h"

#include <QEvent>

namespace tessarine::test {

/// A project for the panels and the scene view, and the window's side of them. Screen 1 and its scene 2, which has no
/// offset and is 400 x 300, are current. The base "res" has the red image 5 and the blue image 6, both 100 x 50 with
/// the pivot in the middle, the animation 7 and the sound 8; the base "text" has the text 9.
struct PanelRig : ModelRig, level::PanelHost {
    PanelRig();

    [[nodiscard]] bool isReadOnly() const override { return readOnly; }
    [[nodiscard]] bool canEditScene() const override { return !readOnly; }
    [[nodiscard]] bool mayChange(const level::SceneObject& object) const override { return !object.isLocked(); }
    [[nodiscard]] QString projectFile() const override { return projectFolder() + "/game.ridova"; }
    [[nodiscard]] QString projectFolder() const override { return folder.path(); }
    [[nodiscard]] level::SceneObject* currentTreeObject() const override { return treeObject; }
    void selectObject(level::SceneObject& object) override { treeObject = &object; }
    void navigateToObject(int id) override { calls << QString("navigate %1").arg(id); }
    void addDroppedObject(std::unique_ptr<level::SceneObject> object) override { scene->addChild(std::move(object)); }
    void undo();
    void undo(const level::PropertyOwner&) override { undo(); }
    void redo(const level::PropertyOwner&) override { calls << "redo"; }
    void saveProject() override { calls << "save"; }
    void runViewer() override { calls << "run"; }
    void runAssetComposer(int id) override { calls << QString("assets %1").arg(id); }
    void runTextComposer(int id) override { calls << QString("texts %1").arg(id); }
    void updateResources() override {}
    void updateTexts() override {}
    void sendUpdateAlwaysOneFlag(const QString& id) override { calls << "one atlas " + id; }
    [[nodiscard]] QString importHiddenConfig() override { return "imported"; }

    /// An object that shows an image of the base, with its pivot at (x, y).
    level::SceneObject& addImage(level::SceneObject& parent, int id, int x, int y, int imageId = 5);

    QtTemporaryFolder folder;
    level::ProjectResources bases;
    level::LoadedResources loaded{bases};
    level::EditorOptions options;
    level::PanelContext panels{document, options, loaded, *this};
    level::ObjectEditorDialogs editors{panels, nullptr};
    level::SceneObject* treeObject = nullptr;
    bool readOnly = false;
    QStringList calls;
};

/// Drags the data over a point of the widget and drops it there. False when the widget does not take it.
bool dropOn(QWidget& widget, QPoint position, const QMimeData& data);
[[nodiscard]] std::unique_ptr<QMimeData> resourceDrag(DraggedType type, const QList<int>& ids,
                                                      const QString& base = "res");
/// Sends a mouse event; for a move, `button` is the one that is held.
void sendMouse(QWidget& widget, QEvent::Type type, QPoint position, Qt::MouseButton button = Qt::LeftButton);
/// Triggers the action of that object name below `root`. False when there is none or it is disabled.
bool trigger(const QObject& root, const char* name);

} // namespace tessarine::test
