#pragma once

#include "assetcomposer/views/editor/items/PolyEditor.h"
#include "assetcomposer/views/editor/items/ShapesItem.h"
#include "assetcomposer/views/editor/modes/EditorMode.h"
#include "assetcomposer/views/editor/modes/UnderlayBox.h"

#include <memory>

class QListWidget;
class QPushButton;
class QRadioButton;

namespace tessarine::assets {

/// Adds, edits and deletes the hit shapes.
class ShapeMode : public EditorMode {
    Q_OBJECT

public:
    explicit ShapeMode(EditorCanvas& canvas);

    void start() override;
    void end() override;
    void undo() override;
    void redo() override;

    void setUnderlayImages(std::vector<Underlay> underlays) { m_underlay->setUnderlayImages(std::move(underlays)); }

    /// Whether the press went into the shape being edited.
    bool takePress(QPointF scenePos);
    /// Takes back the last point of the polygon being drawn, but never its first.
    void removeLastPoint();

private:
    [[nodiscard]] HitShapes& shapes() const { return document().shapes(); }
    [[nodiscard]] int selected() const;

    void changeType(ShapeType type);
    void addShape();
    void deleteShape();
    void beginEdit();
    void endEdit();
    void showRestored();
    void addPoint(QPointF point);
    void takePolygon(const QPolygonF& polygon);
    void updateShapeList();
    void updateShapeButtons();
    void redraw();

    UnderlayBox* m_underlay;
    ShapesItem* m_item;
    QRadioButton* m_circleType;
    QRadioButton* m_polygonType;
    QRadioButton* m_morphType;
    QPushButton* m_add;
    QPushButton* m_delete;
    QPushButton* m_edit;
    QPushButton* m_end;
    QListWidget* m_list;
    std::unique_ptr<PolyEditor> m_markers;
    ShapeType m_type = ShapeType::Circle;
    bool m_editing = false;
    /// A new polygon is being clicked in, point by point.
    bool m_drawing = false;
    /// From it, for Redo.
    QPolygonF m_removedPoints;
};

} // namespace tessarine::assets
