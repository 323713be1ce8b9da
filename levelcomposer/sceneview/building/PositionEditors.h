#pragma once

#include <QObject>
#include <QPoint>

class QSpinBox;
class QToolBar;
class QWidget;

namespace tessarine::level {

/// Appends an editor widget to the tool bar of a building mode.
void addEditor(QToolBar& toolBar, QWidget* editor, const QString& name, const QString& toolTip);

/// The pair of tool bar boxes that show and move a selected knot or node.
class PositionEditors : public QObject {
    Q_OBJECT

public:
    /// Appends the boxes to the tool bar; their object names are `name` followed by "XSpinBox" and "YSpinBox".
    PositionEditors(QToolBar& toolBar, const QString& name, const QString& xToolTip, const QString& yToolTip);

    void show(QPointF position);
    void setEnabled(bool enabled);
    /// Empties and disables the boxes: nothing is selected.
    void reset();

signals:
    /// The user changed one of the boxes.
    void edited(QPoint position);

private:
    QSpinBox* m_x;
    QSpinBox* m_y;
};

} // namespace tessarine::level
