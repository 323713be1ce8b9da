/*
 * Edits a graph with two tool bars, one for nodes and one for edges, of which one is shown at a
 * time. The checked tool decides what press(), drag() and nudge() do; they change the graph and
 * the selected indices, and refresh() then brings the editors and the view up to date. The
 * selected node outlives the change to edge mode, where new edges start from it. Selections are
 * plain indices, so they are cleared or renumbered whenever elements go. finish() ends the mode
 * first and then hands the graph to the receiver.
 */
#include "levelcomposer/sceneview/building/GraphMode.h"

#include "common/environment/Prompts.h"
#include "project/model/Messages.h"
#include "project/model/types/PropertyDef.h"
#include "project/objects/ObjectIsomap.h"

#include <QAction>
#include <QActionGroup>
#include <QLineEdit>
#include <QMainWindow>
#include <QPainter>
#include <QSettings>
#include <QSpinBox>
#include <QToolBar>

namespace tessarine::level {

namespace {

constexpr int kNameEditorWidth = 150;
// The two ends and one inner knot, without which a click could no longer find the edge.
constexpr int kLeastKnotsOfEdge = 3;
constexpr auto kAreaKey = "graph_toolbar_area";
constexpr auto kOrientationKey = "graph_toolbar_orientation";
constexpr auto kBreakKey = "graph_toolbar_break";

} // namespace

GraphMode::GraphMode(Prompts& prompts, QWidget* parent)
    : BuildingMode(prompts, parent), m_nodeToolBar(new QToolBar(tr("Graph toolbar Node"), parent)),
      m_edgeToolBar(new QToolBar(tr("Graph toolbar Edge"), parent)), m_tools(new QActionGroup(this)),
      m_nodeName(new QLineEdit), m_edgeType(new QSpinBox), m_edgeWeight(new QSpinBox) {
    // The node bar comes first because it creates the exit action that the edge bar takes over.
    buildNodeToolBar();
    buildEdgeToolBar();
    connect(m_tools, &QActionGroup::triggered, this, &GraphMode::refresh);
}

void GraphMode::buildNodeToolBar() {
    QToolBar& bar = *m_nodeToolBar;
    setUpToolBar(bar, "graphToolBarNode");
    connect(addAction(bar, {"actionEdge_mode", tr("Edge mode"), tr("Switch to edge mode"), "graph-edge"}),
            &QAction::triggered, this, &GraphMode::edgeMode);
    m_hideEdges = addAction(bar, {"actionShowHideAllEdges", tr("Hide all edges"), {}, "graph-hide-edges"});
    // addAction() makes an action without a group uncheckable, so the switch is turned on here.
    m_hideEdges->setCheckable(true);
    addTool(bar, Tool::AddNode, {"actionAddGraphNode", tr("Add"), tr("Add graph node"), "knot-add"});
    addTool(bar, Tool::SelectNode, {"actionSelectGraphNode", tr("Select"), tr("Select graph node"), "knot-select"});
    m_nodeName->setFixedWidth(kNameEditorWidth);
    addEditor(bar, m_nodeName, "graphNodeNameLineEdit", tr("Selected node name"));
    m_nodeEditors =
        new PositionEditors(bar, "graphNode", tr("Selected node x coordinate"), tr("Selected node y coordinate"));
    addTool(bar, Tool::DeleteNode, {"actionDeleteGraphNode", tr("Delete"), tr("Delete graph node"), "knot-delete"});
    connect(addAction(bar, {"actionDeleteAllGraphNodes", tr("Delete all nodes"), {}, "delete"}), &QAction::triggered,
            this, &GraphMode::deleteAllGraphNodes);
    m_exit = addAction(bar, {"actionStopGraphBuildingWithoutSave", tr("Exit"), {}, "close"});
    shortenToolBar(bar);

    connect(m_exit, &QAction::triggered, this, &GraphMode::stopGraphBuildingWithoutSave);
    connect(m_hideEdges, &QAction::triggered, this, &GraphMode::showHideAllGraphEdges);
    // A typed position takes the same way as a drag with the mouse.
    connect(m_nodeEditors, &PositionEditors::edited, this, &GraphMode::drag);
    // textEdited is emitted for typing only, so the setText() in refreshNodeEditors() renames
    // nothing. There is no refresh() here: it would put the trimmed name back into the field and
    // swallow a space typed at the end.
    connect(m_nodeName, &QLineEdit::textEdited, this, [this](const QString& name) {
        if (m_selectedNode != kNoElement)
            m_graph.renameNode(m_selectedNode, name.trimmed());
        emit changed();
    });
}

void GraphMode::buildEdgeToolBar() {
    QToolBar& bar = *m_edgeToolBar;
    setUpToolBar(bar, "graphToolBarEdge");
    connect(addAction(bar, {"actionNode_mode", tr("Node mode"), tr("Switch to node mode"), "graph-node"}),
            &QAction::triggered, this, &GraphMode::nodeMode);
    addTool(bar, Tool::AddEdge, {"actionAddGraphEdge", tr("Add"), tr("Add graph edge"), "graph-edge-add"});
    addTool(bar, Tool::SelectEdge, {"actionSelectGraphEdge", tr("Select"), tr("Select graph edge"), "graph-edge"});
    addEditor(bar, m_edgeType, "graphEdgeTypeSpinBox", tr("Selected edge type"));
    addEditor(bar, m_edgeWeight, "graphEdgeWeightSpinBox", tr("Selected edge weight"));
    addTool(bar, Tool::DeleteEdge,
            {"actionDeleteGraphEdge", tr("Delete"), tr("Delete graph edge"), "graph-edge-delete"});
    connect(addAction(bar, {"actionDeleteAllGraphEdges", tr("Delete all edges"), {}, "delete"}), &QAction::triggered,
            this, &GraphMode::deleteAllGraphEdges);
    addTool(bar, Tool::SelectKnot,
            {"actionSelectGraphEdgeKnot", tr("Select"), tr("Select graph edge knot"), "knot-select"});
    m_knotEditors =
        new PositionEditors(bar, "graphEdgeKnot", tr("Selected knot x coordinate"), tr("Selected knot y coordinate"));
    addTool(bar, Tool::InsertKnotBefore,
            {"actionInsertGraphEdgeKnotBefore", tr("Insert before"), tr("Insert graph edge knot before selected knot"),
             "knot-insert"});
    addTool(bar, Tool::InsertKnotAfter,
            {"actionInsertGraphEdgeKnotAfter", tr("Insert after"), tr("Insert graph edge knot after selected knot"),
             "knot-insert-after"});
    addTool(bar, Tool::DeleteKnot,
            {"actionDeleteGraphEdgeKnot", tr("Delete"), tr("Delete graph edge knot"), "knot-delete"});
    // The same action sits on both bars, so its connection is made once, with the node bar.
    bar.addAction(m_exit);
    shortenToolBar(bar);

    connect(m_knotEditors, &PositionEditors::edited, this, &GraphMode::drag);
    for (const auto& [box, field] :
         {std::pair(m_edgeType, &GGraph::Edge::type), std::pair(m_edgeWeight, &GGraph::Edge::weight)}) {
        // With the add tool the boxes describe the next edge, not the selected one.
        connect(box, qOverload<int>(&QSpinBox::valueChanged), this, [this, member = field](int value) {
            // `member` points to the field of the edge that this box edits.
            if (m_selectedEdge != kNoElement && tool() != Tool::AddEdge)
                m_graph.edgeAt(m_selectedEdge).*member = value;
        });
    }
}

void GraphMode::addTool(QToolBar& toolBar, Tool tool, const ActionText& text) {
    // The tool travels as a number in the action's data, where tool() and setTool() look for it.
    addAction(toolBar, text, m_tools)->setData(static_cast<int>(tool));
}

GraphMode::Tool GraphMode::tool() const {
    const QAction* checked = m_tools->checkedAction();
    // No tool is checked until the first setTool().
    return checked ? static_cast<Tool>(checked->data().toInt()) : Tool::AddNode;
}

void GraphMode::setTool(Tool tool) {
    for (QAction* action : m_tools->actions()) {
        // The group is exclusive, so checking one action unchecks the one before.
        if (action->data().toInt() == static_cast<int>(tool))
            action->setChecked(true);
    }
    // setChecked() does not make the group emit triggered, so the refresh has to be called here.
    refresh();
}

void GraphMode::setWeightDefinition(const PropertyDef& weight) {
    // Without a maximum in the definition the box keeps the one it has.
    if (!weight.max.isEmpty())
        m_edgeWeight->setMaximum(weight.max.toInt());
    m_edgeWeight->setMinimum(weight.min.toInt());
    // Reads the minimum that was just set, so it must come after it. An empty minimum text counts
    // as 0.
    m_defaultWeight = weight.value.isEmpty() ? m_edgeWeight->minimum() : weight.value.toInt();
}

void GraphMode::placeToolBars(QMainWindow& window, const QSettings& settings) {
    // A setting that is missing reads as 0, which is none of the areas, and so leads to the top.
    auto area = static_cast<Qt::ToolBarArea>(settings.value(kAreaKey).toInt());
    if (area != Qt::LeftToolBarArea && area != Qt::RightToolBarArea && area != Qt::BottomToolBarArea)
        area = Qt::TopToolBarArea;
    // Only at the top does the stored break matter, and it is assumed when nothing is stored. In
    // the other areas the bars always get a break.
    const bool ownRow = area != Qt::TopToolBarArea || settings.value(kBreakKey, true).toBool();
    const bool vertical = settings.value(kOrientationKey).toInt() == Qt::Vertical;
    for (QToolBar* bar : {m_nodeToolBar, m_edgeToolBar}) {
        bar->setOrientation(vertical ? Qt::Vertical : Qt::Horizontal);
        // A break left from an earlier placing goes first, so that the stored choice alone
        // decides.
        window.removeToolBarBreak(bar);
        window.addToolBar(area, bar);
        if (ownRow)
            window.insertToolBarBreak(bar);
    }
}

void GraphMode::storeToolBarPlace(const QMainWindow& window, QSettings& settings) const {
    // The place of the node bar stands for both; placeToolBars() puts the edge bar in the same
    // area.
    settings.setValue(kAreaKey, static_cast<int>(window.toolBarArea(m_nodeToolBar)));
    settings.setValue(kOrientationKey, static_cast<int>(m_nodeToolBar->orientation()));
    settings.setValue(kBreakKey, window.toolBarBreak(m_nodeToolBar));
}

void GraphMode::startGraphBuilding(const QList<GraphNode>& nodes, const QList<GraphEdgeInfo>& edges, QPoint origin,
                                   Receiver done) {
    // The selected indices belong to the graph before, so they go before it is replaced.
    clearSelection();
    m_graph = GGraph(nodes, edges, origin);
    // The switch keeps its position from one graph to the next, and the new edges have to follow
    // it.
    m_graph.showAllEdges(!m_hideEdges->isChecked());
    m_origin = origin;
    m_done = std::move(done);
    nodeMode();
}

void GraphMode::stopGraphBuildingWithSave() {
    // With namesakes the mode goes on after the warning, so the user can rename the nodes and try
    // again.
    if (const auto namesakes = Namesakes::among(m_graph.nodeNames()))
        prompts().warn(message(Message::Warning), namesakes->text());
    else
        finish(true);
}

void GraphMode::stopGraphBuildingWithoutSave() {
    const QString question = tr("Exit grapth mode.") + '\n' + tr("Do you want to save changes?");
    // Cancel does nothing and the mode goes on. No still calls the receiver, with `save` false.
    const Answer answer = prompts().ask({Severity::Question, message(Message::Warning), question,
                                         Answer::Yes | Answer::No | Answer::Cancel, Answer::Cancel});
    if (answer == Answer::Yes)
        stopGraphBuildingWithSave();
    else if (answer == Answer::No)
        finish(false);
}

void GraphMode::finish(bool save) {
    // Both are copied because abandon() empties them. It also emits finished(), so the mode has
    // been left by the time the receiver runs.
    const Receiver done = m_done;
    const GGraph graph = m_graph;
    abandon();
    // The origin survives abandon(). Taking it off leads back to the object's own coordinates:
    // with an origin of 100, a node at 130 is handed over as 30.
    if (done)
        done(graph.nodeDescriptions(-m_origin), graph.edgeDescriptions(-m_origin), graph.deletedNodes(), save);
}

void GraphMode::abandon() {
    clearSelection();
    m_graph = {};
    // Without the receiver nothing is handed back.
    m_done = {};
    m_nodeToolBar->hide();
    m_edgeToolBar->hide();
    emit finished();
}

void GraphMode::nodeMode() {
    m_edgeToolBar->hide();
    m_nodeToolBar->show();
    // Each change of bar starts with its add tool; the selection is kept.
    setTool(Tool::AddNode);
}

void GraphMode::edgeMode() {
    m_nodeToolBar->hide();
    m_edgeToolBar->show();
    setTool(Tool::AddEdge);
}

void GraphMode::deleteAllGraphNodes() {
    if (!confirmDeletion(tr("Delete all graph nodes.")))
        return;
    clearSelection();
    m_graph.deleteAllNodes();
    setTool(Tool::AddNode);
}

void GraphMode::deleteAllGraphEdges() {
    if (!confirmDeletion(tr("Delete all graph edges.")))
        return;
    // Deselected while the edge still exists. This also puts the least weight into the box, so the
    // default is set again below.
    selectEdge(kNoElement);
    m_graph.deleteAllEdges();
    m_edgeWeight->setValue(m_defaultWeight);
    refresh();
}

void GraphMode::showHideAllGraphEdges(bool hidden) {
    // The caption names what the next click will do, not the present state.
    m_hideEdges->setText(message(hidden ? Message::ShowAllEdges : Message::HideAllEdges));
    m_hideEdges->setToolTip(m_hideEdges->text());
    // Applies to every edge, so it also overrides what single nodes had opened or closed.
    m_graph.showAllEdges(!hidden);
    emit changed();
}

void GraphMode::clearSelection() {
    m_selectedNode = kNoElement;
    selectEdge(kNoElement);
    // Has to follow selectEdge(), which sets the box to its minimum.
    m_edgeWeight->setValue(m_defaultWeight);
}

bool GraphMode::press(QPoint point, double reach) {
    const int node = m_graph.findNode(point, reach);
    switch (tool()) {
    case Tool::AddNode:
        // Its twin would lie under it, without roads.
        if (node == kNoElement)
            m_graph.addNode(point);
        break;
    case Tool::SelectNode:
        selectNode(node);
        break;
    case Tool::DeleteNode:
        deleteNode(node);
        break;
    case Tool::AddEdge:
        // The start is the node selected in node mode. It stays selected, so several edges can be
        // drawn from it in a row; an edge from a node to itself is not made.
        if (m_selectedNode != kNoElement && node != kNoElement && node != m_selectedNode)
            m_graph.addEdge(m_selectedNode, node, m_edgeType->value(), m_edgeWeight->value());
        break;
    case Tool::SelectEdge:
        selectEdge(m_graph.findEdge(point, reach));
        break;
    case Tool::DeleteEdge:
        deleteEdge(m_graph.findEdge(point, reach));
        break;
    case Tool::SelectKnot:
        // A press that hits no inner knot deselects the knot. End knots cannot be picked, as they
        // move with their nodes.
        if (m_selectedEdge != kNoElement)
            m_selectedKnot = selectedPath().findInnerPoint(point, reach);
        break;
    case Tool::InsertKnotBefore:
    case Tool::InsertKnotAfter:
        insertKnot(point, tool() == Tool::InsertKnotBefore);
        break;
    case Tool::DeleteKnot:
        deleteKnot(point, reach);
        break;
    }
    refresh();
    // These two are the tools with which drag() moves something; it checks for itself whether
    // anything is selected.
    return tool() == Tool::SelectNode || tool() == Tool::SelectKnot;
}

void GraphMode::drag(QPoint point) {
    // The tool is asked as well as the selection, because a node can remain selected while a knot
    // is being moved.
    if (tool() == Tool::SelectNode && m_selectedNode != kNoElement)
        m_graph.moveNode(m_selectedNode, point);
    else if (tool() == Tool::SelectKnot && m_selectedKnot != kNoElement)
        selectedPath().setKnot(m_selectedKnot, point);
    refresh();
}

void GraphMode::nudge(QPoint step) {
    // The position is rounded before the step is added: a node at 10.6 moved by 1 lands on 12.
    if (tool() == Tool::SelectNode && m_selectedNode != kNoElement)
        drag(m_graph.nodes()[m_selectedNode].position.toPoint() + step);
    else if (tool() == Tool::SelectKnot && m_selectedKnot != kNoElement)
        drag(selectedPath().knots()[m_selectedKnot].toPoint() + step);
}

void GraphMode::selectNode(int node) {
    // While the edges are hidden, a node opens and closes its own edges.
    const bool closing = m_hideEdges->isChecked() && node == m_selectedNode;
    // A click on node 3 shows its edges and a second click hides them again. A click on node 5 in
    // between leaves those of node 3 shown.
    if (m_hideEdges->isChecked() && node != kNoElement)
        m_graph.showNodeEdges(node, !closing);
    m_selectedNode = closing ? kNoElement : node;
}

void GraphMode::deleteNode(int node) {
    if (node == kNoElement)
        return;
    // Goes backwards because each removal shifts the edges behind it. deleteEdge() is used,
    // although removeNode() would drop the edges too, because it keeps the selected edge right.
    for (int edge = m_graph.edges().size() - 1; edge >= 0; --edge) {
        if (m_graph.edges()[edge].touches(node))
            deleteEdge(edge);
    }
    m_graph.removeNode(node);
    // With node 4 selected, deleting node 2 makes it 3, and deleting node 4 leaves none selected.
    m_selectedNode = indexAfterRemoval(m_selectedNode, node);
}

void GraphMode::selectEdge(int edge) {
    // A knot index means something only within its own edge. Picking the same edge again keeps the
    // knot.
    if (edge != m_selectedEdge)
        m_selectedKnot = kNoElement;
    // Set before the boxes are reset below, so that their signals find no edge and do not
    // overwrite the one just left.
    m_selectedEdge = edge;
    if (edge == kNoElement) {
        m_edgeType->setValue(0);
        m_edgeWeight->setValue(m_edgeWeight->minimum());
    }
}

void GraphMode::deleteEdge(int edge) {
    if (edge == kNoElement)
        return;
    if (edge == m_selectedEdge)
        selectEdge(kNoElement);
    m_graph.removeEdge(edge);
    // Set directly, because selectEdge() would take the new index for another edge and drop the
    // selected knot. If nothing is selected, kNoElement comes out unchanged.
    m_selectedEdge = indexAfterRemoval(m_selectedEdge, edge);
}

void GraphMode::insertKnot(QPoint point, bool before) {
    if (m_selectedKnot == kNoElement)
        return;
    // The selected knot is an inner one, so either place lies between the two ends. With knot 1
    // selected, the new knot gets index 1 before it or 2 after it.
    selectedPath().insert(before ? m_selectedKnot : m_selectedKnot + 1, point);
    // The knot that was selected has moved up by one and stays selected.
    if (before)
        ++m_selectedKnot;
}

void GraphMode::deleteKnot(QPoint point, double reach) {
    if (m_selectedEdge == kNoElement || selectedPath().count() <= kLeastKnotsOfEdge)
        return;
    // The knot under the click is deleted, which need not be the selected one.
    if (const int knot = selectedPath().findInnerPoint(point, reach); knot != kNoElement) {
        selectedPath().remove(knot);
        m_selectedKnot = indexAfterRemoval(m_selectedKnot, knot);
    }
}

void GraphMode::refresh() {
    refreshNodeEditors();
    refreshEdgeEditors();
    emit changed();
}

void GraphMode::refreshNodeEditors() {
    if (m_selectedNode == kNoElement) {
        m_nodeName->clear();
        m_nodeEditors->reset();
    } else {
        m_nodeName->setText(m_graph.nodes()[m_selectedNode].name);
        m_nodeEditors->show(m_graph.nodes()[m_selectedNode].position);
    }
    // Editing needs the select tool, because drag(), which takes the typed coordinates, moves a
    // node only with that.
    const bool editable = m_selectedNode != kNoElement && tool() == Tool::SelectNode;
    m_nodeName->setEnabled(editable);
    m_nodeEditors->setEnabled(editable);
}

void GraphMode::refreshEdgeEditors() {
    // The comparison goes by the order of the values in Tool, so the place of a new tool there
    // decides whether it shows the selected edge.
    const bool showsEdge = m_selectedEdge != kNoElement && tool() > Tool::AddEdge && tool() != Tool::DeleteEdge;
    if (showsEdge) {
        GGraph::Edge& edge = m_graph.edgeAt(m_selectedEdge);
        // Raises the weight in the graph itself: with a minimum of 1, an edge loaded with 0 has 1
        // as soon as it is shown, and is handed back so.
        edge.weight = std::max(edge.weight, m_edgeWeight->minimum());
        // With the signals blocked, a value that the box had to limit to its range is not written
        // back into the edge.
        const QSignalBlocker quietType(m_edgeType);
        const QSignalBlocker quietWeight(m_edgeWeight);
        m_edgeType->setValue(edge.type);
        m_edgeWeight->setValue(edge.weight);
    }
    // With the add tool the boxes stay open, as they hold the type and weight of the next edge.
    m_edgeType->setEnabled(showsEdge || tool() == Tool::AddEdge);
    m_edgeWeight->setEnabled(m_edgeType->isEnabled());

    if (m_selectedKnot == kNoElement)
        m_knotEditors->reset();
    else if (tool() == Tool::SelectKnot)
        m_knotEditors->show(selectedPath().knots()[m_selectedKnot]);
    else
        m_knotEditors->setEnabled(false);
}

void GraphMode::paint(QPainter& painter) const {
    // Edges are painted first, so that the nodes lie on top of them.
    for (int index = 0; index < m_graph.edges().size(); ++index) {
        const GGraph::Edge& edge = m_graph.edges()[index];
        if (!edge.shown)
            continue;
        setMarkerPen(painter, index == m_selectedEdge ? Qt::red : Qt::green);
        paintCurve(painter, edge.path);
        // The end knots are left out, since the markers of the nodes are painted there.
        for (int knot = 1; knot < edge.path.count() - 1; ++knot)
            paintMarker(painter, edge.path.knots()[knot], index == m_selectedEdge && knot == m_selectedKnot);
    }

    setMarkerPen(painter, Qt::blue);
    for (int index = 0; index < m_graph.nodes().size(); ++index) {
        const GGraph::Node& node = m_graph.nodes()[index];
        paintMarker(painter, node.position, index == m_selectedNode, node.name);
    }

    // The filled marker sits on the node that the edge leads to and so shows its direction, even
    // when the edge itself is hidden. A path always has at least two knots, so last() is valid.
    if (m_selectedEdge != kNoElement) {
        painter.setBrush(Qt::black);
        paintMarker(painter, m_graph.edges()[m_selectedEdge].path.knots().last(), false);
    }
}

} // namespace tessarine::level
