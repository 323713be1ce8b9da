/*
 * Connects the two building modes with the editors that ask for them and with the state of the
 * scene view. A request passes through enter(), which refuses it or records the mode, its object
 * and the origin of that object's coordinates; then the tool bars are docked and the mode starts.
 * Whichever way a mode ends, its finished() signal leads to leave(), which clears the state and
 * takes the bars out of the window. For a graph this happens before the result is stored and the
 * isomap editor reopened.
 */
#include "levelcomposer/sceneview/building/BuildingModes.h"

#include "levelcomposer/sceneview/building/GraphMode.h"
#include "levelcomposer/sceneview/building/SplineMode.h"
#include "project/model/Messages.h"
#include "project/objects/ObjectIsomap.h"

#include <QMainWindow>
#include <QToolBar>

namespace tessarine::level {

namespace {

/// Where the origin of an object's coordinates lies in its scene. Each level counts in whole units, so that the way
/// there and back gives every knot as it was.
QPoint originInScene(const SceneObject* level) {
    QPointF origin;
    // Each level is cut before it is added: 10.7 inside a parent at 5.6 gives 10 + 5 = 15, not 16.
    for (; level && level->kind() != ItemKind::Scene; level = level->parentObject())
        origin += QPointF(truncateToInt(level->getX()), truncateToInt(level->getY()));
    return {truncateToInt(origin.x()), truncateToInt(origin.y())};
}

} // namespace

BuildingModes::BuildingModes(SceneViewState& state, ObjectEditorDialogs& editors, QWidget* toolBarParent)
    : m_state(state), m_editors(editors), m_spline(new SplineMode(state.context.prompts(), toolBarParent)),
      m_graph(new GraphMode(state.context.prompts(), toolBarParent)) {
    for (BuildingMode* mode : std::initializer_list<BuildingMode*>{m_spline, m_graph}) {
        connect(mode, &BuildingMode::changed, &state, &SceneViewState::overlayChanged);
        connect(mode, &BuildingMode::finished, this, &BuildingModes::leave);
    }
    connect(&editors, &ObjectEditorDialogs::splineBuildingRequested, this, &BuildingModes::startSplineBuilding);
    connect(&editors, &ObjectEditorDialogs::graphBuildingRequested, this, &BuildingModes::startGraphBuilding);
}

void BuildingModes::attachToWindow(QMainWindow& window, QSettings& settings) {
    m_window = &window;
    m_settings = &settings;
}

void BuildingModes::startSplineBuilding(SceneObject* frame, const QString& knotsXY,
                                        const ObjectEditorDialogs::SplineReceiver& save) {
    // A refused request ends here, before the dialogs are hidden, because only leave() shows them
    // again.
    if (!enter(*m_spline, *frame))
        return;
    m_editors.setStatesDialogsVisible(false);
    if (m_window) {
        m_window->addToolBar(Qt::TopToolBarArea, m_spline->toolBar());
        // The break puts the bar on a row of its own.
        m_window->insertToolBarBreak(m_spline->toolBar());
    }
    m_spline->startSplineBuilding(knotsXY, m_state.buildingOrigin, save);
}

void BuildingModes::startGraphBuilding(SceneObject* isomap) {
    if (!isomap->specialData())
        return;
    // The user gets the isomap editor when the mode cannot start, just as after a finished one.
    if (!enter(*m_graph, *isomap)) {
        m_editors.showEditor(*isomap, PropertyTypeCode::IsomapEditor);
        return;
    }
    if (m_window)
        m_graph->placeToolBars(*m_window, *m_settings);
    // Must precede startGraphBuilding(), which puts the default weight into the weight box.
    m_graph->setWeightDefinition(
        m_state.context.sets().getPropertyDef(isomap->type(), "weight", {"isomap_setup", "edge"}));

    // The object may be deleted while its graph is being built. The QPointer is null then, and the
    // result is dropped.
    const auto done = [this, object = QPointer(isomap)](const auto& nodes, const auto& edges, const auto& deletedNodes,
                                                        bool save) {
        if (!object || !object->specialData())
            return;
        if (save) {
            ObjectIsomap stored(*object->specialData());
            // These indices count in the node list that the graph was started with, not in the new
            // one that setGraph() gets.
            stored.followDeletedNodes(deletedNodes);
            stored.setGraph(nodes, edges);
        }
        m_editors.showEditor(*object, PropertyTypeCode::IsomapEditor);
    };
    const ObjectIsomap map(*isomap->specialData());
    m_graph->startGraphBuilding(map.getNodes(), map.getEdges(), m_state.buildingOrigin, done);
}

bool BuildingModes::enter(BuildingMode& mode, SceneObject& frame) {
    // One mode at a time: a second request is turned down until leave() has cleared the first.
    if (m_state.building || m_state.context.host.isReadOnly())
        return false;
    if (!m_state.isOnScreen(frame)) {
        m_state.context.prompts().warn(
            message(Message::Warning),
            tr("The scene view shows another screen. Select the scene \"%1\" in the tree first.")
                .arg(frame.holdingScene() ? frame.holdingScene()->getName() : QString()));
        return false;
    }
    m_state.modifier.clear();
    // All three are set before the signal, so that its receivers find the new state complete. The
    // start methods read the origin from here.
    m_state.building = &mode;
    m_state.buildingFrame = &frame;
    m_state.buildingOrigin = originInScene(&frame);
    emit buildingChanged(true);
    return true;
}

void BuildingModes::leave() {
    // Cleared first, so that whatever the signals below set off already finds no mode running.
    const BuildingMode* mode = std::exchange(m_state.building, nullptr);
    // The place has to be read while the bar is still docked, so this comes before the loop that
    // removes it.
    if (m_window && mode == m_graph)
        m_graph->storeToolBarPlace(*m_window, *m_settings);
    // Out of the window, so that a window state that is saved later does not bring them back.
    for (QToolBar* bar : {m_spline->toolBar(), m_graph->nodeToolBar(), m_graph->edgeToolBar()}) {
        if (m_window && bar->parentWidget() == m_window) {
            m_window->removeToolBarBreak(bar);
            m_window->removeToolBar(bar);
        }
    }
    emit buildingChanged(false);
    emit m_state.overlayChanged();
    // Undoes the hiding in startSplineBuilding(); the graph mode never hid these dialogs.
    if (mode == m_spline)
        m_editors.setStatesDialogsVisible(true);
}

bool BuildingModes::mayDiscard() const {
    // The question is asked only while something is being built, with No as the preset answer.
    return !m_state.building ||
           m_state.context.prompts().confirm(
               message(Message::Warning),
               tr("The path or graph that you are building has not been applied. Discard it?"), Answer::No);
}

void BuildingModes::abandonIfSceneIsGone() {
    // leave() does not reset the frame, so it counts only while a mode is set. A frame that is
    // gone and one on another screen are treated alike.
    if (m_state.building && !(m_state.buildingFrame && m_state.isOnScreen(*m_state.buildingFrame)))
        m_state.building->abandon();
}

} // namespace tessarine::level
