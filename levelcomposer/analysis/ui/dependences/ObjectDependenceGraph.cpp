/*
 * Owns a tree of nodes and draws it in a single graphics item as dots, lines and labels. Setting a
 * root lays the tree out, gathers its nodes in a flat list for picking and measuring, and tells
 * the view through signals to resize and centre. Node positions stay unscaled: painting multiplies
 * them by the zoom, and so does picking before it compares them with the mouse. The list and the
 * hovered node point into the tree, so both are reset whenever the root is replaced. The Qt event
 * handlers only pass positions and wheel steps on to the public mouse methods.
 */
#include "levelcomposer/analysis/ui/dependences/ObjectDependenceGraph.h"

#include "common/ui/Icons.h"
#include "levelcomposer/analysis/RadialLayout.h"
#include "levelcomposer/properties/ObjectIcons.h"

#include <QDebug>
#include <QGraphicsSceneEvent>
#include <QPainter>
#include <QStyleOptionGraphicsItem>

#include <algorithm>
#include <cmath>

namespace tessarine::level {
namespace {

constexpr qreal kZoomStep = 0.05;
constexpr qreal kLargestZoom = 2;
/// Closer together, the labels would cover each other.
constexpr qreal kSmallestFit = 0.5;
// Leaves room for the lone dot of an empty graph, where the radius is 0.
constexpr qreal kSmallestSide = 15;
// Wider than the dot itself, so that a near miss still counts.
constexpr qreal kPickRadius = 7;

constexpr qreal kDotRadius = 4;
constexpr int kPenWidth = 2;
constexpr int kLabelPoints = 10;
constexpr QPointF kLabelOffset(8, -4);
/// How far a dot may lie outside the view while its label still reaches into it.
constexpr QMarginsF kLabelReach(400, 20, 20, 30);

constexpr QSize kBoxSize(180, 50);
constexpr QRect kBoxPicture(5, 15, 32, 32);
constexpr int kBoxTextLeft = 42;
constexpr int kBoxOpacity = 200;

QColor colourOf(const DependenceNode& node) {
    // Only the root has no parent, and it stands out in magenta.
    if (node.kind == DependenceKind::Object)
        return node.parent ? Qt::darkBlue : Qt::magenta;
    return node.kind == DependenceKind::Text ? Qt::darkGreen : Qt::darkCyan;
}

QIcon iconOf(const DependenceNode& node) {
    switch (node.kind) {
    case DependenceKind::Text:
        return icon("text");
    case DependenceKind::Image:
        return icon("image");
    case DependenceKind::Sound:
        return icon("sound");
    case DependenceKind::Video:
        return icon("video");
    default:
        return dependenceIcon(node.type);
    }
}

} // namespace

QIcon dependenceIcon(const QString& type) {
    return type == kSceneType ? icon("scene") : typeIcon(type);
}

ObjectDependenceGraph::ObjectDependenceGraph() {
    // Without the extended option exposedRect would not be narrowed to the part to be redrawn, and
    // paintNode() could leave nothing out.
    setFlags(ItemIsSelectable | ItemUsesExtendedStyleOption);
    setAcceptHoverEvents(true);
    // Gives m_root a node from the start, as paint() and root() dereference it untested.
    clear();
}

// The root must not be null. One of kind None is drawn but not listed, so the mouse cannot pick
// it.
void ObjectDependenceGraph::setRoot(std::unique_ptr<DependenceNode> root) {
    m_hovered = nullptr;
    m_root = std::move(root);
    m_nodes.clear();
    if (m_root->kind != DependenceKind::None) {
        layoutRadially(*m_root);
        m_nodes.push_back(m_root.get());
        m_root->collectDescendants(m_nodes);
    }
    updateSize();
    // Comes after the new size, so that the view centres within the new scene rectangle.
    emit centerScene();
}

void ObjectDependenceGraph::clear() {
    setRoot(std::make_unique<DependenceNode>(DependenceNode{.highlighted = false}));
}

void ObjectDependenceGraph::fitInto(QSize room) {
    // The flag is not reset, so a zoom chosen by hand also holds for later trees.
    if (m_isZoomed)
        return;
    qreal radius = 0;
    for (const DependenceNode* node : m_nodes)
        radius = std::max(radius, std::hypot(node->position.x(), node->position.y()));
    // The margin of 30 on each side keeps the diameter above zero. A radius of 570 gives 1200, and
    // a room of 1200 by 800 then a zoom of 800 / 1200, about 0.67. A radius of 970 would give 0.4,
    // which is raised to 0.5.
    const qreal diameter = 2 * (radius + kLabelReach.bottom());
    m_zoom = std::clamp(std::min(room.width(), room.height()) / diameter, kSmallestFit, 1.0);
    updateSize();
}

void ObjectDependenceGraph::updateSize() {
    float radius = 0;
    for (const DependenceNode* node : m_nodes)
        radius = std::max(radius, node->ringRadius);
    // Qt must hear of the change while boundingRect() still returns the old rectangle, so this
    // precedes the new m_side.
    prepareGeometryChange();
    // Zooming in enlarges the rectangle, zooming out does not shrink it. A ring radius of 300
    // gives 600 at a zoom of 0.5 and 1200 at 2.
    m_side = std::max(kSmallestSide, 2 * radius * std::max(m_zoom, 1.0));
    emit rectSizeChanged();
    update();
}

DependenceNode* ObjectDependenceGraph::nodeAt(QPointF position) const {
    DependenceNode* nearest = nullptr;
    qreal reach = kPickRadius;
    for (DependenceNode* node : m_nodes) {
        // The reach shrinks to the best distance so far: after a node 6 away, one 3 away takes
        // over, but not the other way round. As the positions are zoomed first, the reach is 7 at
        // any zoom.
        if (const qreal distance = QLineF(node->position * m_zoom, position).length(); distance <= reach) {
            nearest = node;
            reach = distance;
        }
    }
    return nearest;
}

void ObjectDependenceGraph::logMouse(const char* what, const DependenceNode* node, QPointF position) const {
    // Dividing by the zoom logs the position in the layout's own units, like those of the nodes.
    if (node)
        qInfo() << what << "on node" << node->label << "  pos" << position / m_zoom;
    else
        qInfo() << what << "on pos" << position / m_zoom;
}

void ObjectDependenceGraph::mouseClick(QPointF position) {
    DependenceNode* clicked = nodeAt(position);
    logMouse("MouseClick", clicked, position);
    // A click beside the nodes highlights the whole graph again. A click on one dims them all
    // before its branch is lit.
    for (DependenceNode* node : m_nodes)
        node->highlighted = !clicked;
    if (clicked) {
        std::vector<DependenceNode*> branch;
        clicked->collectDescendants(branch);
        // Starts with the clicked node itself and climbs to the root.
        for (DependenceNode* above = clicked; above; above = above->parent)
            branch.push_back(above);
        for (DependenceNode* node : branch)
            node->highlighted = true;
    }
    update();
}

void ObjectDependenceGraph::mouseDoubleClick(QPointF position) {
    const DependenceNode* node = nodeAt(position);
    logMouse("MouseDoubleClick", node, position);
    // The emit stays last, since a receiver may set a new root and so destroy this node.
    if (node && node->kind == DependenceKind::Object)
        emit requestNewData(node->id);
}

void ObjectDependenceGraph::mouseMove(QPointF position) {
    const DependenceNode* node = nodeAt(position);
    // Moving across empty ground changes nothing, so it costs no repaint.
    if (!node && !m_hovered)
        return;
    // A dimmed node is not described, unless its description is already open.
    m_hovered = node && (node->highlighted || node == m_hovered) ? node : nullptr;
    m_hoverPosition = position.toPoint();
    update();
}

void ObjectDependenceGraph::zoomEvent(double delta) {
    m_isZoomed = true;
    // From 1.0 a step up gives 1.05. Steps down end at 0.05, so the zoom stays above zero for the
    // division in logMouse().
    m_zoom = std::clamp(m_zoom + (delta > 0 ? kZoomStep : -kZoomStep), kZoomStep, kLargestZoom);
    qInfo() << "ZoomEvent delta:" << delta << "zoomValue:" << m_zoom;
    // Its node has moved away from the mouse.
    m_hovered = nullptr;
    updateSize();
}

void ObjectDependenceGraph::hoverMoveEvent(QGraphicsSceneHoverEvent* event) {
    mouseMove(event->pos());
}

void ObjectDependenceGraph::mousePressEvent(QGraphicsSceneMouseEvent* event) {
    QGraphicsObject::mousePressEvent(event);
    mouseClick(event->pos());
}

void ObjectDependenceGraph::mouseDoubleClickEvent(QGraphicsSceneMouseEvent* event) {
    // The base handler calls mousePressEvent(), so the branch is highlighted before the double
    // click is handled.
    QGraphicsObject::mouseDoubleClickEvent(event);
    mouseDoubleClick(event->pos());
}

void ObjectDependenceGraph::wheelEvent(QGraphicsSceneWheelEvent* event) {
    // Without Ctrl the base handler ignores the event, which leaves the wheel to the view for
    // scrolling.
    if (event->modifiers().testFlag(Qt::ControlModifier))
        zoomEvent(event->delta());
    else
        QGraphicsObject::wheelEvent(event);
}

void ObjectDependenceGraph::paint(QPainter* painter, const QStyleOptionGraphicsItem* option, QWidget*) {
    painter->save();
    QFont font = painter->font();
    font.setPointSize(kLabelPoints);
    painter->setFont(font);
    painter->setBrush(Qt::white);
    paintNode(*painter, *m_root, option->exposedRect + kLabelReach);
    painter->restore();
    // Comes last to lie on top of the graph, and after restore() so that it uses the painter's own
    // font.
    if (m_hovered)
        paintInformation(*painter, *m_hovered);
}

void ObjectDependenceGraph::paintNode(QPainter& painter, const DependenceNode& node, const QRectF& exposed) const {
    const QPointF centre = node.position * m_zoom;
    // Lines are drawn even where a node is outside the exposed area, since they may cross it. They
    // come before the dots, whose white filling covers their ends.
    for (const auto& child : node.children) {
        // Set anew for each child, because painting the previous one changed the pen.
        painter.setPen(node.highlighted && child->highlighted ? colourOf(*child) : Qt::lightGray);
        painter.drawLine(centre, child->position * m_zoom);
        paintNode(painter, *child, exposed);
    }
    if (!exposed.contains(centre))
        return;
    const QColor colour = node.isMissing() ? Qt::red : colourOf(node);
    painter.setPen(QPen(node.highlighted ? colour : Qt::lightGray, kPenWidth));
    painter.drawEllipse(centre, kDotRadius, kDotRadius);
    if (node.highlighted)
        painter.drawText(centre + kLabelOffset, node.label);
}

void ObjectDependenceGraph::paintInformation(QPainter& painter, const DependenceNode& node) const {
    const QStringList lines{tr("Name: %1").arg(node.label), tr("Type: %1").arg(node.type), tr("ID: %1").arg(node.id)};
    const int lineHeight = painter.fontMetrics().height();
    // One line more than the texts need leaves space below the last. A line height of 16 gives 64,
    // while 12 gives 48 and so the least height of 50.
    const int height = std::max(kBoxSize.height(), (lines.size() + 1) * lineHeight);
    // The box stands on the mouse position, with its lower left corner there.
    QRect box(m_hoverPosition - QPoint(0, height), QSize(kBoxSize.width(), height));
    for (const QString& line : lines)
        box.setWidth(
            std::max(box.width(), kBoxTextLeft + painter.fontMetrics().horizontalAdvance(line) + kBoxPicture.left()));

    QColor fill(Qt::white);
    fill.setAlpha(kBoxOpacity);
    painter.setPen(QPen(colourOf(node), kPenWidth));
    painter.setBrush(fill);
    painter.drawRect(box);
    iconOf(node).paint(&painter, kBoxPicture.translated(box.topLeft()));
    for (int line = 0; line < lines.size(); ++line)
        painter.drawText(box.topLeft() + QPoint(kBoxTextLeft, (line + 1) * lineHeight), lines[line]);
}

} // namespace tessarine::level
