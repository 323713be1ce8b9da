/*
 * Ties the panels to the project and answers the questions they ask of their host. Signals of the
 * project lead to a new selection, new rights, a refresh or a commit in the panels, and requests
 * from the tree go on to the object editors. Most answers are read from the project when asked, so
 * no copy of its state can grow stale here.
 */
#include "levelcomposer/tree/ProjectPanelHost.h"

#include "levelcomposer/properties/ObjectEditorDialogs.h"
#include "levelcomposer/properties/ProjectPropertyBrowser.h"
#include "levelcomposer/sceneview/SceneView.h"
#include "levelcomposer/tree/ProjectTreeView.h"

namespace tessarine::level {
namespace {

// Brings the panels in line with the project's rights and selection. While the scene view is
// building, the tree and the properties are both disabled.
void showState(const Project& project, const ProjectPanels& panels) {
    const PanelAccess access = project.panelAccess();
    const bool building = panels.scene.isBuilding();
    if (const bool editable = access == PanelAccess::Editable; editable != panels.properties.isEditable())
        panels.properties.setEditable(editable);
    panels.properties.setEnabled(access != PanelAccess::Disabled && !building);
    panels.tree.setEnabled(!building);
    panels.scene.setSelectedObject(project.selectedObject());
    panels.scene.commands().setSourcePosition->setEnabled(project.singleItem());
    panels.editors.followRights([&](const SceneObject& object) { return project.mayChange(object); });
}

} // namespace

void ProjectPanelHost::connectPanels(const ProjectPanels& panels) {
    m_editors = &panels.editors;
    // The lambdas copy the struct of references, so they outlast the argument but not the panels
    // themselves.
    const auto showSelection = [this, panels] { panels.properties.setOwners(m_project.selectedItems()); };
    const auto update = [this, panels] { showState(m_project, panels); };

    // The scene view is built last and goes first, so it is what the connections end with.
    SceneView* scene = &panels.scene;
    // The project may outlive the view, so the guard holds a QPointer and answers null once the
    // view is gone.
    m_project.setLeaveGuard([view = QPointer(scene)] { return view ? view->keptByBuilding() : nullptr; });
    QObject::connect(&m_project, &Project::selectionChanged, scene, showSelection);
    QObject::connect(&m_project, &Project::stateChanged, scene, update);
    QObject::connect(scene, &SceneView::buildingChanged, scene, update);
    QObject::connect(&m_project, &Project::contentChanged, scene, [panels] {
        panels.scene.refresh();
        panels.editors.updateObjectStatesDialog();
    });
    QObject::connect(&m_project, &Project::pendingEditsNeeded, scene, [panels] {
        panels.scene.commitPendingEdit();
        panels.properties.commitPendingEdit();
        panels.editors.commitPendingEdits();
    });
    // The answer can be lowered but not raised: a false from another listener stays false.
    QObject::connect(&m_project, &Project::pendingEditsTaken, scene,
                     [panels](bool* all) { *all = *all && panels.editors.haveCommittedEdits(); });
    // An editor that stayed open would go on changing a scene that is no longer locked.
    QObject::connect(&m_project, &Project::editModeLeft, scene, [panels] { panels.editors.closeAll(); });
    QObject::connect(
        &panels.tree, &ProjectTreeView::editorRequested, scene,
        [panels](SceneObject* object, PropertyTypeCode code) { panels.editors.editorButtonClicked(*object, code); });
    // The sender reads the result as soon as the signal returns, so this connection has to be a
    // direct one.
    QObject::connect(
        &panels.tree, &ProjectTreeView::objectDoubleClicked, scene,
        [panels](SceneObject* object, bool* opened) { *opened = panels.editors.openObjectEditor(*object); });
    // Signals tell of later changes only, so the present state is shown once by hand.
    showSelection();
    update();
}

bool ProjectPanelHost::isReadOnly() const {
    // With several users a project stays read-only until edit mode is entered; a single user is
    // held back by read mode alone.
    return m_project.isReadMode() || (m_project.isMultiUser() && !m_project.isInEditMode());
}

bool ProjectPanelHost::canEditScene() const {
    return m_project.canEdit(m_project.document().currentScene());
}

QString ProjectPanelHost::projectFile() const {
    return m_project.storage().getProjectFilePath();
}

QString ProjectPanelHost::projectFolder() const {
    return m_project.storage().getProjectDir();
}

SceneObject* ProjectPanelHost::currentTreeObject() const {
    const TreeItem* item = m_project.currentItem();
    return item ? item->sceneObject() : nullptr;
}

void ProjectPanelHost::selectObject(SceneObject& object) {
    m_project.select(&object);
}

void ProjectPanelHost::navigateToObject(int objectId) {
    // The item is selected even when no editor opens: the id may belong to something other than an
    // object, or the editors may not be connected or may be gone.
    if (auto* object = qobject_cast<SceneObject*>(m_project.selectById(objectId)); object && m_editors)
        m_editors->openObjectEditor(*object);
}

void ProjectPanelHost::addDroppedObject(std::unique_ptr<SceneObject> object) {
    TreeEditor(m_project).addToCurrentScene(std::move(object));
}

} // namespace tessarine::level
