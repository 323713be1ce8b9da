/*
 * Lets the user scale, rotate or bend an object by handles drawn over it. hitHandle notes the
 * geometry at the press, dragHandle previews new values computed from that note, and releaseHandle
 * turns the result into one real edit. Meanwhile valueWritten listens to the object and records in
 * m_steps the values that changes replaced, with what caused them. reset goes back through these
 * steps from the newest, sparing properties that were changed by other means. A held handle is
 * released before a move, a reset or a change of object, so its preview does not linger.
 */
#include "levelcomposer/sceneview/OModifyMain.h"

#include "levelcomposer/sceneview/painting/ObjectGeometry.h"
#include "project/model/ModelEdit.h"
#include "project/model/ValueCodec.h"

#include <QPainter>
#include <QScopedValueRollback>

#include <cmath>

namespace tessarine::level {

namespace {

constexpr int kCorners = 4;
constexpr double kHandleRadius = 4;
// Larger than the drawn radius, so that a press just beside a handle still takes it.
constexpr double kHandleReach = 7;
constexpr double kAngleStep = 15;
// Keeps a scale away from zero, where the object's matrix could no longer be inverted and
// hitHandle would refuse its handles.
constexpr double kLeastScale = 0.01;
constexpr int kScaleDecimals = 3;
constexpr int kPositionDecimals = 1;
const QColor kOutlineColor(0x1e, 0x88, 0xe5);

// Corners count from 0 here and from 1 in the property names: axis 'x' and corner 0 give
// "vertex_x1".
QString vertexId(char axis, int vertex) {
    return QString("vertex_%1%2").arg(axis).arg(vertex + 1);
}

/// An object whose pictures fill whatever size it has is resized; scaling would distort them.
bool isResized(const SceneObject& object) {
    return object.isTiled() || object.type() == QLatin1String("rectangle");
}

} // namespace

bool OModifyMain::supports(const SceneObject& object, TransformMode mode) {
    if (object.kind() != ItemKind::Object || object.getW() == 0 || object.getH() == 0)
        return false;
    switch (mode) {
    case TransformMode::Scale:
        return object.containsProperty("sx") && object.containsProperty("sy");
    case TransformMode::Rotate:
        return object.containsProperty("ang");
    case TransformMode::Vertex:
        // The last id stands for all corners: it is "vertex_y4".
        return object.isUseVertex() && object.containsProperty(vertexId('y', kCorners - 1));
    case TransformMode::None:
        break;
    }
    return false;
}

// Leaves no object attached when the mode does not suit it; handles is then empty and nothing can
// be hit or drawn.
bool OModifyMain::init(SceneObject& object, TransformMode mode) {
    clear();
    if (!supports(object, mode))
        return false;
    m_object = &object;
    m_mode = mode;
    // geometry reads m_object, so this comes after it is set. The values are what valueWritten
    // later takes as the former ones.
    m_known = geometry();
    connect(m_object, &PropertyOwner::usedPropertyValueChanged, this, &OModifyMain::valueWritten);
    return true;
}

void OModifyMain::clear() {
    // Has to come while the object is still attached, since it writes the held handle's result to
    // it.
    releaseHandle();
    keep();
    if (m_object)
        m_object->disconnect(this);
    m_object = nullptr;
}

void OModifyMain::moveTo(SceneObject& object, QPointF position) {
    // An arrow key may come while a handle is held, which has noted nothing yet.
    releaseHandle();
    const auto move = [&] {
        object.setX(static_cast<float>(position.x()));
        object.setY(static_cast<float>(position.y()));
    };
    if (!m_object)
        return move();
    // Tells valueWritten, which is called during the edit, to count these changes as a move.
    const QScopedValueRollback moving(m_moving, true);
    // A run of moves is undone as one, but not together with what Escape leaves.
    const bool goesOn = !m_steps.isEmpty() && m_steps.last().by == By::Move && !m_steps.last().former.isEmpty();
    ModelEdit::tryOut(object.context(), move, goesOn);
}

void OModifyMain::reset() {
    releaseHandle();
    if (!m_object)
        return;
    // The writes below update m_known but must not be recorded as new steps.
    const QScopedValueRollback writing(m_writing, true);
    ModelEdit::asOneStep(m_object->context(), [this] {
        QStringList kept;
        // The object is tested each time, because taking a step back may detach it.
        while (m_object && !m_steps.isEmpty()) {
            const Step step = m_steps.takeLast();
            ModelEdit::takeBack(m_object->context(), [&, object = m_object] {
                for (const Property& pair : step.former) {
                    // A property changed by other means keeps its value, and older steps leave it
                    // alone too. If a handle changed w and x, and w was then edited elsewhere, x
                    // goes back and w stays.
                    if (step.by == By::Other)
                        kept << pair.id;
                    else if (!kept.contains(pair.id))
                        object->changeProperty(pair.id, pair.value);
                }
            });
        }
    });
}

// Records the value that a change replaced, for reset. Properties outside the geometry are
// ignored, as are writes during a drag, which releaseHandle records as a whole.
void OModifyMain::valueWritten(int index, const QString& value) {
    const QString id = m_object->properties()[index].id;
    const int known = m_known.propertyIndex(id);
    if (known < 0 || m_grip.handle >= 0)
        return;
    const QString former = std::exchange(m_known[known].value, value);
    if (m_writing)
        return;
    // Undo that restores a recorded value removes the record instead of adding one. After a move
    // from x 10 to 25 the step holds 10; when undo writes 10 again, nothing is left to take back
    // for x.
    if (m_object->context().isReplaying()) {
        const auto last = std::find_if(m_steps.rbegin(), m_steps.rend(),
                                       [&](const Step& step) { return step.former.containsProperty(id); });
        if (last != m_steps.rend() && last->former.value(id) == value)
            return last->former.remove(last->former.propertyIndex(id));
    }
    const By by = m_moving ? By::Move : By::Other;
    if (by == By::Other || m_steps.isEmpty() || m_steps.last().by != by)
        m_steps << Step{by, {}};
    // Only the first value in a step counts: a run of moves over 10, 11 and 12 keeps 10.
    if (!m_steps.last().former.containsProperty(id))
        m_steps.last().former << Property{id, former};
}

// These ids decide what valueWritten notices and what releaseHandle compares, so a property that a
// handle can change must be among them.
PropertyList OModifyMain::geometry() const {
    QStringList ids = {"w", "h", "sx", "sy", "fsx", "fsy", "ang", "x", "y"};
    for (int vertex = 0; vertex < kCorners; ++vertex)
        ids << vertexId('x', vertex) << vertexId('y', vertex);
    PropertyList values;
    for (const QString& id : ids)
        values << Property{id, m_object->value(id)};
    return values;
}

// The first four points are the corners, clockwise from the top left, in the order of the vertex
// numbers. Scaling adds the middles of the edges as 4 to 7, beginning with the top one. In vertex
// mode the stored vertices replace the corners.
QPolygonF OModifyMain::localHandles(const QRectF& rect) const {
    QPolygonF points({rect.topLeft(), rect.topRight(), rect.bottomRight(), rect.bottomLeft()});
    for (int corner = 0; corner < kCorners; ++corner) {
        if (m_mode == TransformMode::Scale)
            points << (points[corner] + points[(corner + 1) % kCorners]) / 2;
        else if (m_mode == TransformMode::Vertex)
            points[corner] = {m_object->floatValue(vertexId('x', corner)), m_object->floatValue(vertexId('y', corner))};
    }
    return points;
}

QPolygonF OModifyMain::handles(const QTransform& view) const {
    // Qt applies the left matrix first: from the object to the scene, then to the view.
    return m_object ? (matrixOf(m_object) * view).map(localHandles(objectRect(*m_object))) : QPolygonF();
}

int OModifyMain::handleAt(QPoint point, const QTransform& view) const {
    const QPolygonF points = handles(view);
    const auto distance = [&](QPointF handle) { return QLineF(handle, point).length(); };
    const auto nearest = std::ranges::min_element(points, {}, distance);
    // Without an object there are no points and the search gives end, which is tested before it is
    // dereferenced.
    return nearest != points.end() && distance(*nearest) <= kHandleReach ? static_cast<int>(nearest - points.begin())
                                                                         : -1;
}

bool OModifyMain::hitHandle(QPoint point, const QTransform& view) {
    const int handle = handleAt(point, view);
    // The handle is tested first, so matrixOf is not asked without an object. A matrix without an
    // inverse is refused because dragging has to map the pointer back through it.
    if (handle < 0 || !matrixOf(m_object).isInvertible())
        return false;
    // The last part is how far the pointer missed the handle's centre, in scene units, so the
    // handle does not jump when dragged. A miss of 3 pixels at double zoom gives 1.5.
    m_grip = {handle, geometry(), matrixOf(m_object), objectRect(*m_object),
              (handles(view)[handle] - point) / view.m11()};
    return true;
}

void OModifyMain::dragHandle(QPoint point, const QTransform& view, bool constrained) {
    if (!m_object || m_grip.handle < 0)
        return;
    const QPointF onScreen = view.inverted().map(QPointF(point)) + m_grip.slack;
    // Uses the matrix from the press, not the present one, which the preview has already changed.
    const QPointF local = m_grip.matrix.inverted().map(onScreen);
    if (m_mode == TransformMode::Scale) {
        scaleTo(local, constrained);
    } else if (m_mode == TransformMode::Rotate) {
        rotateTo(onScreen, constrained);
    } else {
        preview(vertexId('x', m_grip.handle), local.x(), 0);
        preview(vertexId('y', m_grip.handle), local.y(), 0);
    }
}

void OModifyMain::scaleTo(QPointF local, bool proportional) {
    // The handle follows the pointer while the one opposite stays where it is.
    const QPointF handle = localHandles(m_grip.rect)[m_grip.handle];
    // The point opposite the handle, mirrored through the centre: for the top left corner it is
    // the bottom right one.
    const QPointF anchor = 2 * m_grip.rect.center() - handle;
    const QPointF span = handle - anchor;
    const bool resized = isResized(*m_object);
    const auto factor = [&](double way, double whole) {
        // A handle in the middle of an edge has no extent along that edge, so that direction keeps
        // the factor 1.
        const double ratio = qFuzzyIsNull(whole) ? 1 : way / whole;
        // Scaling may turn negative and mirror the object, but stays at least 0.01 away from zero:
        // -0.004 becomes -0.01. A size cannot be negative, so resizing stops at 0.01.
        return ratio < 0 && !resized ? std::min(ratio, -kLeastScale) : std::max(ratio, kLeastScale);
    };
    double fx = factor(local.x() - anchor.x(), span.x());
    double fy = factor(local.y() - anchor.y(), span.y());
    if (proportional)
        fx = fy = factor(QPointF::dotProduct(local - anchor, span), QPointF::dotProduct(span, span));

    const auto before = [&](const char* id) { return m_grip.values.value(id).toDouble(); };
    const auto stretch = [&](double ratio, const char* size, const char* scale, const char* fixedScale) {
        // A fixed scale other than zero takes precedence over the ordinary one, so that is the one
        // to change.
        const char* scaleInUse = before(fixedScale) != 0 ? fixedScale : scale;
        if (resized)
            preview(size, std::max(1.0, before(size) * ratio), 0);
        else
            preview(scaleInUse, before(scaleInUse) * ratio, kScaleDecimals);
    };
    stretch(fx, "w", "sx", "fsx");
    stretch(fy, "h", "sy", "fsy");

    // Scaling and stretching keep the pivot in place, other resizing the top left corner.
    const QPointF kept = resized && !m_object->isTileStretch() ? m_grip.rect.topLeft() : QPointF();
    // Moves the object by as much as the anchor would otherwise slip. An anchor at x -50, scaled
    // by 1.5 about the pivot, would land at -75, so the shift is 25.
    const QPointF shift((anchor.x() - kept.x()) * (1 - fx), (anchor.y() - kept.y()) * (1 - fy));
    // x and y are relative to the parent's content, so the shifted point goes out through the
    // object's old matrix and back through the parent's.
    const QPointF position = contentMatrixOf(m_object->parentObject()).inverted().map(m_grip.matrix.map(shift));
    preview("x", position.x(), kPositionDecimals);
    preview("y", position.y(), kPositionDecimals);
}

void OModifyMain::rotateTo(QPointF point, bool inSteps) {
    // The angle is measured in the parent's coordinates, as the stored one is, so a turned or
    // scaled parent does not distort it.
    const QTransform toParent = contentMatrixOf(m_object->parentObject()).inverted();
    const QPointF pivot = toParent.map(m_grip.matrix.map(QPointF()));
    const QPointF handle = toParent.map(m_grip.matrix.map(localHandles(m_grip.rect)[m_grip.handle]));
    // Qt measures a line's angle counter-clockwise, an object's turns clockwise.
    const double turned = QLineF(pivot, toParent.map(point)).angleTo(QLineF(pivot, handle));
    // Brings the sum into the range from -180 to 180: 170 turned by 30 gives -160. In steps, that
    // becomes -165.
    const double angle = std::remainder(m_grip.values.value("ang").toDouble() + turned, 360);
    preview("ang", inSteps ? std::round(angle / kAngleStep) * kAngleStep : angle, 0);
}

void OModifyMain::preview(const QString& id, double value, int decimals) {
    // With 3 decimals 1.23456 becomes 1.235. Adding 0.0 turns a negative zero into a plain one,
    // which would otherwise be written with its sign.
    const double scale = std::pow(10.0, decimals);
    // Such a size follows from the picture.
    if ((id != "w" && id != "h") || !m_object->isSizedByImage())
        m_object->previewValue(id, floatToText(static_cast<float>(std::round(value * scale) / scale + 0.0)));
}

void OModifyMain::releaseHandle() {
    // The grip is emptied first, so that valueWritten takes note of the edit below and a nested
    // call finds nothing to release.
    const Grip grip = std::exchange(m_grip, {});
    if (!m_object || grip.handle < 0)
        return;
    // An edit may come back to `clear`, as it does when the object is being deleted.
    SceneObject& object = *m_object;
    PropertyList former;
    PropertyList reached;
    for (const Property& pair : grip.values) {
        if (const QString value = object.value(pair.id); value != pair.value) {
            former << pair;
            reached << Property{pair.id, value};
            // Puts the value from before the drag back, so that the edit below runs from there to
            // the reached value and undo returns to it.
            object.setPropertyValueSilently(pair.id, pair.value);
        }
    }
    // A press without an effective drag leaves neither a step nor an edit.
    if (former.isEmpty())
        return;
    // Added before the edit, which may detach the object. With m_writing set, valueWritten does
    // not record the same change again.
    m_steps << Step{By::Handle, former};
    const QScopedValueRollback writing(m_writing, true);
    ModelEdit::tryOut(object.context(), [&] {
        for (const Property& pair : reached)
            object.changeProperty(pair.id, pair.value);
    });
}

void OModifyMain::draw(QPainter& painter, const QTransform& view) const {
    const QPolygonF points = handles(view);
    painter.save();
    // The points are already in view coordinates; the painter's own transform would be applied on
    // top.
    painter.resetTransform();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(kOutlineColor, 1.5));
    painter.setBrush(Qt::NoBrush);
    // Only the corners form the outline; the edge middles behind them are handles alone.
    painter.drawPolygon(points.mid(0, kCorners));
    for (int handle = 0; handle < points.size(); ++handle) {
        const QPointF corner(kHandleRadius, kHandleRadius);
        const QRectF box(points[handle] - corner, points[handle] + corner);
        painter.setBrush(handle == m_grip.handle ? kOutlineColor : QColor(Qt::white));
        if (m_mode == TransformMode::Scale)
            painter.drawRect(box);
        else
            painter.drawEllipse(box.adjusted(-1, -1, 1, 1));
    }
    painter.restore();
}

} // namespace tessarine::level
