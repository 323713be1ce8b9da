#pragma once

#include "project/model/items/SceneObject.h"

#include <QPointer>
#include <QPolygonF>
#include <QTransform>

class QPainter;

namespace tessarine::level {

enum class TransformMode { None, Scale, Rotate, Vertex };

/// The handles with which an object is scaled, turned or given its four vertices. Points are pixels of the view, and
/// `view` maps the screen to them. A drag is recorded for undo once, when it ends.
class OModifyMain : public QObject {
public:
    [[nodiscard]] TransformMode mode() const { return m_object ? m_mode : TransformMode::None; }
    /// Shows the handles. False when the object lacks what the mode changes.
    bool init(SceneObject& object, TransformMode mode);
    [[nodiscard]] static bool supports(const SceneObject& object, TransformMode mode);
    void clear();
    /// For whatever moves an object in the scene view.
    void moveTo(SceneObject& object, QPointF position);
    /// Takes back what the handles and such moves have changed since the handles came up, or since `keep`. A value that
    /// was also changed in another way stays as it is.
    void reset();
    /// Leaves `reset` nothing of what was done so far.
    void keep() { m_steps.clear(); }

    [[nodiscard]] QPolygonF handles(const QTransform& view) const;
    /// The handle under the point, or -1.
    [[nodiscard]] int handleAt(QPoint point, const QTransform& view) const;
    /// Takes hold of the handle under the point, if there is one.
    bool hitHandle(QPoint point, const QTransform& view);
    /// `constrained` keeps the proportions, or turns in steps.
    void dragHandle(QPoint point, const QTransform& view, bool constrained);
    void releaseHandle();
    void draw(QPainter& painter, const QTransform& view) const;

private:
    /// The object as it was when the handle was taken.
    struct Grip {
        int handle = -1;
        PropertyList values;
        QTransform matrix;
        QRectF rect;
        /// From the pointer to the middle of the handle, on the screen.
        QPointF slack;
    };

    enum class By { Handle, Move, Other };

    /// What a handle or a run of moves has changed, or another edit in between, as it was before.
    struct Step {
        By by = By::Other;
        PropertyList former;
    };

    [[nodiscard]] QPolygonF localHandles(const QRectF& rect) const;
    [[nodiscard]] PropertyList geometry() const;
    void scaleTo(QPointF local, bool proportional);
    void rotateTo(QPointF point, bool inSteps);
    void preview(const QString& id, double value, int decimals);
    void valueWritten(int index, const QString& value);

    QPointer<SceneObject> m_object;
    TransformMode m_mode = TransformMode::None;
    Grip m_grip;
    QVector<Step> m_steps;
    PropertyList m_known;
    bool m_writing = false;
    bool m_moving = false;
};

} // namespace tessarine::level
