/*
 * Creates the scene view's actions and connects them to the shared SceneViewState. Switches write
 * an editor option, transform actions go through switchTransformMode() to the modifier that owns
 * the handles, and the rest act on their own. Enabled and checked marks are not kept by the
 * handlers: update() derives them from the state, so it has to run after the selection, the
 * handles, the rights or the options change.
 */
#include "levelcomposer/sceneview/SceneViewActions.h"

#include "common/ui/Icons.h"
#include "project/model/Messages.h"
#include "project/model/ModelEdit.h"

#include <QAction>

namespace tessarine::level {

SceneViewActions::SceneViewActions(SceneViewState& state) : m_state(state) {
    toggleObjectScale = createTransform("actionToggleObjectScale", "object-scale", TransformMode::Scale, {"Ctrl+1"});
    toggleObjectRotation =
        createTransform("actionToggleObjectRotarion", "object-rotate", TransformMode::Rotate, {"Ctrl+2"});
    toggleObjectVertex =
        createTransform("actionToggleObjectVertex", "object-vertex", TransformMode::Vertex, {"Ctrl+3"});
    // Apply is simply a switch to no mode, because taking the handles away keeps what they have
    // done to the object.
    editObjectApply = createTransform("actionEditObjectApply", "check", TransformMode::None, {});
    editObjectCancel = create("actionEditObjectCancel", "cancel");
    toggleGrid = createSwitch("actionToggleGrid", "grid", &EditorOptions::drawGrid);
    toggleGuides = createSwitch("actionToggleGuidesVis", "guides", &EditorOptions::drawGuides);
    toggleRulers = createSwitch("actionToggleRulersVis", "rulers", &EditorOptions::showRulers);
    turboRender = createSwitch("actionTurboRender", "turbo-render-off", &EditorOptions::turboRender);
    moveSceneByMouse = createSwitch("actionMoveSceneByMouse", "move-scene", &EditorOptions::moveScene);
    disableObjectMovements = create("actionDisable_Enable_object_movements", "movements-off");
    disableObjectMovements->setCheckable(true);
    deleteAllGuides = create("actionDeleteAllGuides", "guides-delete");
    zoom100 = create("actionZoom100", "zoom-100");
    setSourcePosition = create("actionSetSourcePosition", "source-position");

    // reset() has to come first: the switch to None keeps the result, so in the other order there
    // would be nothing left to cancel.
    connect(editObjectCancel, &QAction::triggered, this, [this] {
        m_state.modifier.reset();
        switchTransformMode(TransformMode::None);
    });
    // The checked state is the inverse of movementsEnabled. Handles that are showing are taken
    // away, with their result kept, since allows() refuses every mode while movements are off.
    connect(disableObjectMovements, &QAction::triggered, this, [this](bool disabled) {
        m_state.movementsEnabled = !disabled;
        switchTransformMode(TransformMode::None);
    });
    connect(setSourcePosition, &QAction::triggered, this, &SceneViewActions::placeAtSourcePosition);
    // This listens to toggled, not triggered, so that the icon also follows the setChecked() in
    // update(). An option that starts as off emits nothing, which is why the action is created
    // with the "off" icon.
    connect(turboRender, &QAction::toggled, this,
            [this](bool on) { turboRender->setIcon(icon(on ? "turbo-render" : "turbo-render-off")); });
    // Has to stay last, because it dereferences the action pointers assigned above.
    retranslate();
}

void SceneViewActions::retranslate() {
    const auto name = [](QAction* action, const QString& text, const QString& toolTip = {}) {
        action->setText(text);
        action->setToolTip(toolTip);
    };
    name(toggleObjectScale, tr("Scale object"));
    name(toggleObjectRotation, tr("Rotate object"));
    name(toggleObjectVertex, tr("Modify vertexes"));
    name(editObjectApply, tr("Apply"), tr("Apply changes"));
    name(editObjectCancel, tr("Cancel"), tr("Cancel changes"));
    name(toggleGrid, tr("toggleGrid"), tr("Show grid on scene"));
    name(disableObjectMovements, tr("Disable object movements"));
    name(toggleGuides, tr("Show / hide guides"));
    name(toggleRulers, tr("Show / hide rulers"));
    name(deleteAllGuides, tr("Удалить все направляющие"));
    name(zoom100, tr("Zoom 100%"));
    name(turboRender, tr("Turbo Render"));
    name(moveSceneByMouse, tr("toggleMovingSceneByMouse"), tr("Move scenes by mouse and keyboard"));
    name(setSourcePosition, tr("Locate a scene object in accordance with the source image"));
}

QAction* SceneViewActions::create(const char* name, const char* iconName) {
    auto* action = new QAction(icon(iconName), {}, this);
    action->setObjectName(name);
    return action;
}

// Ties a checkable action to one flag of EditorOptions. The pair in m_switches lets update() copy
// the flag back into the check mark. The handler uses triggered, which setChecked() does not emit,
// so refreshing the marks neither writes the options again nor emits optionsChanged().
QAction* SceneViewActions::createSwitch(const char* name, const char* iconName, bool EditorOptions::*option) {
    QAction* action = create(name, iconName);
    action->setCheckable(true);
    m_switches.append({action, option});
    connect(action, &QAction::triggered, this, [this, option](bool on) {
        m_state.context.options.*option = on;
        m_state.context.options.writeEditorOptions();
        emit optionsChanged();
    });
    return action;
}

QAction* SceneViewActions::createTransform(const char* name, const char* iconName, TransformMode mode,
                                           const QKeySequence& shortcut) {
    QAction* action = create(name, iconName);
    action->setShortcut(shortcut);
    connect(action, &QAction::triggered, this, [this, mode] { switchTransformMode(mode); });
    return action;
}

// mayChange() is false for null, so it must stand before supports(), which dereferences the
// object. A spline or graph being built rules out every mode.
bool SceneViewActions::allows(TransformMode mode) const {
    const SceneObject* object = m_state.selected();
    return m_state.movementsEnabled && !m_state.building && m_state.mayChange(object) &&
           OModifyMain::supports(*object, mode);
}

// The old handles go before the check, so a mode that is refused still leaves the object without
// handles. The overlay is redrawn in either case.
void SceneViewActions::switchTransformMode(TransformMode mode) {
    m_state.modifier.clear();
    if (allows(mode))
        m_state.modifier.init(*m_state.selected(), mode);
    emit m_state.overlayChanged();
}

void SceneViewActions::update() {
    // The object may have lost its size or its vertices, or the right to be changed.
    if (m_state.modifier.mode() != TransformMode::None && !allows(m_state.modifier.mode()))
        m_state.modifier.clear();
    // Read only after the possible clear() above, so that the buttons show the mode that is left.
    // With Scale on, for example, Scale is disabled, Rotate and Vertex depend on allows(), and
    // Apply and Cancel are enabled.
    const TransformMode mode = m_state.modifier.mode();
    toggleObjectScale->setEnabled(mode != TransformMode::Scale && allows(TransformMode::Scale));
    toggleObjectRotation->setEnabled(mode != TransformMode::Rotate && allows(TransformMode::Rotate));
    toggleObjectVertex->setEnabled(mode != TransformMode::Vertex && allows(TransformMode::Vertex));
    editObjectApply->setEnabled(mode != TransformMode::None);
    editObjectCancel->setEnabled(mode != TransformMode::None);

    zoom100->setEnabled(m_state.context.document.currentLayout() != nullptr);
    for (const auto& [action, option] : qAsConst(m_switches))
        action->setChecked(m_state.context.options.*option);
}

// Works on the current object of the tree, which need not be the one with the green frame. An
// object without a parent is left alone, because the new position is computed relative to the
// parent's content.
void SceneViewActions::placeAtSourcePosition() {
    SceneObject* object = m_state.context.host.currentTreeObject();
    if (!m_state.mayChange(object) || !object->parentObject())
        return;
    const auto& images = object->imageList();
    // The first image in the main mode decides; without one there is no source position and
    // nothing happens.
    const auto main = std::ranges::find(images, ImageEntry::kMainMode, &ImageEntry::mode);
    if (main == images.end())
        return;
    const ImageResourceInfo* record = m_state.context.resources.bases().shownImage(main->imageId);
    if (!record) {
        showError(m_state.context.prompts(), message(Message::ImageResourceNotFound).arg(main->imageId));
        return;
    }
    const SceneObject& parent = *object->parentObject();
    ModelEdit::asOneStep(object->context(), [&] {
        // The sum from the record is taken relative to the parent's content and cut towards zero.
        // With a sum of 150 and a content X of 20.5, the difference 129.5 becomes 129; a
        // difference of -0.5 becomes 0.
        object->setX(std::trunc(static_cast<float>(record->cx + record->px) - parent.getContentX()));
        object->setY(std::trunc(static_cast<float>(record->cy + record->py) - parent.getContentY()));
    });
}

} // namespace tessarine::level
