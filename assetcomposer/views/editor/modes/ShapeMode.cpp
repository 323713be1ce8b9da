/*
 * Edits the document's hit shapes in place: circles about the pivot, polygons, and one morph
 * polygon. changeType() picks the kind, addShape() or the Edit button leads to beginEdit(), and
 * canvas presses then arrive through takePress() or, for finished outlines, through the markers
 * and takePolygon(). endEdit() closes the document's step and runs before the type changes, a
 * shape is deleted or the document's own undo or redo is used. While m_editing is set the list is
 * disabled, so the selected row stays the index of the shape being edited.
 */
#include "assetcomposer/views/editor/modes/ShapeMode.h"

#include "common/ui/Controls.h"

#include <QListWidget>

namespace tessarine::assets {

namespace {

/// A click this near to a polygon's first point closes it.
constexpr double kClosingDistance = 2;
// With fewer points, a click beside the first one adds a point instead of closing the polygon.
constexpr int kFewestPoints = 3;

} // namespace

ShapeMode::ShapeMode(EditorCanvas& canvas)
    : EditorMode(canvas, "groupBox_shape", tr("Shape")), m_underlay(new UnderlayBox(canvas)),
      m_item(new ShapesItem(document(), &canvas.imageItem())),
      m_circleType(checked<QRadioButton>("radioButton_shapeCircle", tr("Circle"))),
      m_polygonType(named<QRadioButton>("radioButton_shapePoly", tr("Polygon"))),
      m_morphType(named<QRadioButton>("radioButton_shapeMorph", tr("Morph"))),
      m_add(named<QPushButton>("button_shape_Add", tr("Add"))),
      m_delete(named<QPushButton>("button_shape_Delete", tr("Delete"))),
      m_edit(named<QPushButton>("button_shape_Edit", tr("Edit"))),
      m_end(named<QPushButton>("button_shape_End", tr("End"))), m_list(named<QListWidget>("list_shapes")) {
    setLayout(column({group("shapeTypeGroup", tr("Type: "), column({m_circleType, m_polygonType, m_morphType})),
                      row({m_add, m_delete}), row({m_edit, m_end}), m_underlay, m_list}));
    m_item->hide();

    connect(m_circleType, &QRadioButton::clicked, this, [this] { changeType(ShapeType::Circle); });
    connect(m_polygonType, &QRadioButton::clicked, this, [this] { changeType(ShapeType::Polygon); });
    connect(m_morphType, &QRadioButton::clicked, this, [this] { changeType(ShapeType::Morph); });
    connect(m_add, &QPushButton::clicked, this, &ShapeMode::addShape);
    connect(m_delete, &QPushButton::clicked, this, &ShapeMode::deleteShape);
    connect(m_edit, &QPushButton::clicked, this, &ShapeMode::beginEdit);
    connect(m_end, &QPushButton::clicked, this, &ShapeMode::endEdit);
    connect(m_list, &QListWidget::currentRowChanged, this, &ShapeMode::updateShapeButtons);
    connect(&document(), &ImageDocument::pivotChanged, this, &ShapeMode::redraw);
}

void ShapeMode::start() {
    // Circles, unless the picture has only shapes of another type.
    QRadioButton* type = m_circleType;
    if (shapes().circleRadii.isEmpty() && !shapes().polygons.isEmpty())
        type = m_polygonType;
    else if (shapes().circleRadii.isEmpty() && !shapes().morphPolygon.isEmpty())
        type = m_morphType;
    // click() emits clicked even when the button is already checked, so changeType() runs at each
    // start and rebuilds the list.
    type->click();
    m_item->show();
}

void ShapeMode::end() {
    endEdit();
    m_underlay->chooseNone();
    m_item->hide();
}

// Works on two levels: while a polygon is being drawn, only its last point goes; with one point
// left or no drawing, the edit ends and the document's own undo runs. With three points, the first
// two calls take points and the third reaches the document.
void ShapeMode::undo() {
    if (m_drawing && shapes().polygons[selected()].size() > 1)
        return removeLastPoint();
    endEdit();
    EditorMode::undo();
    showRestored();
}

void ShapeMode::redo() {
    if (m_drawing) {
        // The last point removed returns first: after C and then B were taken from A, B, C, redo
        // gives B.
        if (!m_removedPoints.isEmpty())
            shapes().polygons[selected()] << m_removedPoints.takeLast();
        return redraw();
    }
    endEdit();
    EditorMode::redo();
    showRestored();
}

void ShapeMode::showRestored() {
    updateShapeList();
    if (m_type == ShapeType::Morph)
        beginEdit();
}

bool ShapeMode::takePress(QPointF scenePos) {
    // Undo takes back one dragged point after the other.
    if (m_markers)
        document().endStep();
    if (!m_editing || m_type == ShapeType::Morph)
        return false;
    const QPointF point = m_item->mapFromScene(scenePos);
    if (m_type == ShapeType::Circle) {
        // A circle is only a radius about the pivot: with the pivot at (10, 10), a press at (13,
        // 14) gives 5.
        shapes().circleRadii[selected()] = QLineF(document().pivot(), point).length();
    } else if (m_drawing) {
        addPoint(point);
    } else {
        qDebug("Try to edit polygon");
        return false;
    }
    redraw();
    return true;
}

void ShapeMode::removeLastPoint() {
    if (m_drawing && shapes().polygons[selected()].size() > 1) {
        m_removedPoints << shapes().polygons[selected()].takeLast();
        redraw();
    }
}

int ShapeMode::selected() const {
    return m_list->currentRow();
}

void ShapeMode::changeType(ShapeType type) {
    // Comes before m_type changes, so that the redraw in endEdit() still pairs the selected row
    // with its own kind of shape.
    endEdit();
    m_type = type;
    m_underlay->chooseNone();
    m_underlay->setVisible(type == ShapeType::Morph);
    m_list->setVisible(type != ShapeType::Morph);
    updateShapeList();
    if (type == ShapeType::Morph)
        beginEdit();
}

void ShapeMode::addShape() {
    switch (m_type) {
    case ShapeType::Circle:
        shapes().circleRadii << 0;
        break;
    case ShapeType::Polygon:
        shapes().polygons << QPolygonF();
        // Set before beginEdit(), which then makes no markers and leaves the presses to
        // addPoint().
        m_drawing = true;
        break;
    case ShapeType::Morph: {
        // As a QRectF its far corner lies at the full size: a 64 by 32 picture gives (64, 32),
        // where QRect would give (63, 31).
        const QRectF picture = document().image().rect();
        shapes().morphPolygon =
            QPolygonF({picture.topLeft(), picture.topRight(), picture.bottomRight(), picture.bottomLeft()});
        break;
    }
    }
    updateShapeList();
    m_list->setCurrentRow(m_list->count() - 1);
    beginEdit();
}

void ShapeMode::deleteShape() {
    endEdit();
    if (m_type == ShapeType::Morph)
        shapes().morphPolygon.clear();
    else if (m_type == ShapeType::Circle)
        shapes().circleRadii.removeAt(selected());
    else
        shapes().polygons.removeAt(selected());
    document().endStep();
    updateShapeList();
}

void ShapeMode::beginEdit() {
    const bool morph = m_type == ShapeType::Morph;
    if (morph ? shapes().morphPolygon.isEmpty() : selected() < 0)
        return;
    m_editing = true;
    if (m_type != ShapeType::Circle && !m_drawing) {
        m_markers = std::make_unique<PolyEditor>(morph ? shapes().morphPolygon : shapes().polygons[selected()],
                                                 &canvas().imageItem());
        connect(m_markers.get(), &PolyEditor::polyChanged, this, &ShapeMode::takePolygon);
    }
    updateShapeButtons();
}

void ShapeMode::endEdit() {
    // The flags are cleared first because updateShapeButtons() reads them, and the removed points
    // go so that a later drawing cannot bring them back with Redo.
    m_editing = false;
    m_drawing = false;
    m_removedPoints.clear();
    m_markers.reset();
    document().endStep();
    updateShapeButtons();
}

void ShapeMode::addPoint(QPointF point) {
    QPolygonF& polygon = shapes().polygons[selected()];
    if (polygon.size() >= kFewestPoints) {
        const QPointF gap = point - polygon.first();
        // Measured per axis: with the first point at (10, 10), a click at (12, 11) closes the
        // polygon and (13, 10) becomes a new point. The closing click itself is not added.
        if (std::max(std::abs(gap.x()), std::abs(gap.y())) <= kClosingDistance) {
            endEdit();
            return;
        }
    }
    polygon << point;
    m_removedPoints.clear();
}

void ShapeMode::takePolygon(const QPolygonF& polygon) {
    if (m_type == ShapeType::Morph) {
        const OrderedOutline outline = normalizeMorphPolygon(polygon);
        shapes().morphPolygon = outline.points;
        // Normalizing may reorder the points, so the markers are given the order of the stored
        // polygon.
        m_markers->setOrder(outline.order);
    } else {
        shapes().polygons[selected()] = polygon;
    }
    redraw();
}

void ShapeMode::updateShapeList() {
    m_list->clear();
    if (m_type != ShapeType::Morph) {
        const bool circles = m_type == ShapeType::Circle;
        const int count = circles ? shapes().circleRadii.size() : shapes().polygons.size();
        for (int i = 0; i < count; ++i)
            m_list->addItem((circles ? tr("%1 : Circle") : tr("%1 : Polygon")).arg(i));
    }
    updateShapeButtons();
}

void ShapeMode::updateShapeButtons() {
    const bool morph = m_type == ShapeType::Morph;
    const bool present = morph ? !shapes().morphPolygon.isEmpty() : selected() >= 0;
    // There is one morph polygon at most, so Add is open only while it is absent. Its editing
    // starts by itself, so Edit and End stay off.
    m_add->setEnabled(morph ? !present : !m_editing);
    m_delete->setEnabled(present);
    m_edit->setEnabled(!morph && present && !m_editing);
    m_end->setEnabled(!morph && m_editing);
    m_list->setEnabled(!m_editing);
    redraw();
}

void ShapeMode::redraw() {
    m_item->present(m_type, selected(), m_drawing);
}

} // namespace tessarine::assets
