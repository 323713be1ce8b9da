/*
 * Joins two spin boxes on a tool bar into a single position. A change in either box is emitted as
 * a point made from both values, while a position passed in by the owner is written into the boxes
 * without being emitted again. The boxes start empty and disabled.
 */
#include "levelcomposer/sceneview/building/PositionEditors.h"

#include <QLabel>
#include <QSpinBox>
#include <QToolBar>

namespace tessarine::level {

namespace {

constexpr int kCoordinateLimit = 4096;

} // namespace

void addEditor(QToolBar& toolBar, QWidget* editor, const QString& name, const QString& toolTip) {
    editor->setObjectName(name);
    editor->setToolTip(toolTip);
    toolBar.addWidget(new QLabel(" "));
    toolBar.addWidget(editor);
}

PositionEditors::PositionEditors(QToolBar& toolBar, const QString& name, const QString& xToolTip,
                                 const QString& yToolTip)
    : QObject(&toolBar), m_x(new QSpinBox), m_y(new QSpinBox) {
    addEditor(toolBar, m_x, name + "XSpinBox", xToolTip);
    addEditor(toolBar, m_y, name + "YSpinBox", yToolTip);
    for (QSpinBox* box : {m_x, m_y}) {
        box->setRange(-kCoordinateLimit, kCoordinateLimit);
        connect(box, qOverload<int>(&QSpinBox::valueChanged), this, [this] {
            emit edited({m_x->value(), m_y->value()});
        });
    }
    reset();
}

void PositionEditors::show(QPointF position) {
    // This blocks `edited`, not the boxes' own signals: the lambda still runs after each
    // setValue(), but a half-updated pair never gets out.
    const QSignalBlocker quiet(this);
    for (const auto& [box, coordinate] : {std::pair(m_x, position.x()), std::pair(m_y, position.y())}) {
        // Setting the value that is being typed would reformat the text under the user's fingers.
        if (const int value = static_cast<int>(coordinate); box->value() != value || box->text().isEmpty())
            box->setValue(value);
    }
    setEnabled(true);
}

void PositionEditors::setEnabled(bool enabled) {
    m_x->setEnabled(enabled);
    m_y->setEnabled(enabled);
}

// Clearing a spin box empties its text and keeps its value, so show() also tests for empty text.
void PositionEditors::reset() {
    setEnabled(false);
    m_x->clear();
    m_y->clear();
}

} // namespace tessarine::level
