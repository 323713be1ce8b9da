/*
 * Builds the page of one curve and keeps its view and the stored knots in step. The view changes
 * its own curve first and then signals, and the handlers repeat that edit on a KnotTrack made from
 * the special data. Changes of the data come back through follow, which reloads the view unless
 * this page is storing at the time.
 */
#include "levelcomposer/editors/curves/CurveEditor.h"

#include "common/ui/Controls.h"
#include "levelcomposer/editors/curves/SplineDisplayerWidget.h"

#include <QScopedValueRollback>

namespace tessarine::level {

CurveEditor::CurveEditor(const Binding& binding, const QString& curveKind)
    : EditorPage(binding), m_curveKind(curveKind), m_view(new SplineDisplayerWidget(isEditable())),
      m_easing(named<QComboBox>("comboBox")) {
    setObjectName("graphiceditorClass");
    for (const KnotTrack::Easing& easing : track().easingChoices())
        m_easing->addItem(easing.name, easing.value);

    auto* frame = named<QFrame>("frame_spline");
    frame->setMinimumSize(400, 200);
    frame->setFrameShape(QFrame::StyledPanel);
    frame->setFrameShadow(QFrame::Raised);
    frame->setLayout(column({m_view}));
    frame->layout()->setContentsMargins({});
    QBoxLayout* rows = column({createHeading()});
    rows->addWidget(frame, 1);
    setLayout(rows);

    // Must precede setCurves, whose selectedKnotChanged gives the easing box its first state.
    connectView();
    m_view->setCurves({track().curve()});
}

QLayout* CurveEditor::createHeading() {
    QLineEdit* time = withName(readOnlyLine("0"), "lineEdit_input");
    QLineEdit* value = withName(readOnlyLine("0"), "lineEdit_output");
    time->setFrame(false);
    value->setFrame(false);
    connect(m_view, &SplineDisplayerWidget::selectValuesChanged, this, [time, value](float x, float y) {
        time->setText(QString::number(x));
        value->setText(QString::number(y));
    });
    return row({named<QLabel>("graphName", m_curveKind), kStretch, new QLabel(tr("input(X)")), time,
                new QLabel(tr("output(Y)")), value, kStretch, new QLabel(tr("Easing")), m_easing});
}

void CurveEditor::connectView() {
    using View = SplineDisplayerWidget;
    connect(m_view, &View::selectedKnotChanged, this, &CurveEditor::showEasing);
    connect(m_view, &View::knotMoved, this, [this](int point) {
        store([&](KnotTrack& knots) { knots.movePoint(point, m_view->curve().points[point]); });
    });
    connect(m_view, &View::knotAdded, this, [this](int point) {
        store([&](KnotTrack& knots) {
            knots.insertPoint(point, m_view->curve().points[point]);
            // While storing, follow leaves the view alone, so the stored knots are loaded here.
            // That clears the selection; the view selects the new point after this signal.
            m_view->setCurves({knots.curve()});
        });
    });
    connect(m_view, &View::knotDeleted, this,
            [this](int point) { store([&](KnotTrack& knots) { knots.removePoint(point); }); });
    // Only the user's own choice, never the box following the selection.
    connect(m_easing, qOverload<int>(&QComboBox::activated), this, [this] {
        store(
            [this](KnotTrack& knots) { knots.setEasing(m_view->selectedKnot(), m_easing->currentData().toString()); });
    });
}

void CurveEditor::store(const std::function<void(KnotTrack&)>& edit) {
    if (!isEditable())
        return;
    // Reloading the view in the middle of its own edit would clear the selection. The flag falls
    // back when the scope ends, also on an early exit from the edit.
    const QScopedValueRollback storing(m_storing, true);
    KnotTrack knots = track();
    edit(knots);
}

void CurveEditor::follow(const SpecialChange& change) {
    // An empty address counts as a change that may concern this curve; one that starts at another
    // curve's kind is ignored.
    if (!m_storing && (change.address.isEmpty() || change.address.first().kind == m_curveKind))
        m_view->setCurves({track().curve()});
}

void CurveEditor::showEasing(int point) {
    // The easing belongs to the stretch before a point, so the first point, 0, has none and the
    // box rests on its first entry, disabled.
    m_easing->setEnabled(point > 0 && isEditable());
    m_easing->setCurrentIndex(point > 0 && specialData() ? m_easing->findData(track().easing(point)) : 0);
}

} // namespace tessarine::level
