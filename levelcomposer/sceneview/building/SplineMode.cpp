/*
 * Edits a path of knots held in scene coordinates. The checked tool decides what a mouse press
 * does to the spline, and changes end in refresh(), which brings the buttons and coordinate boxes
 * in line with the spline before announcing the change. Closing a spline appends a copy of its
 * first knot, so dragging, inserting and deleting treat the two ends as one point. Starting shifts
 * the knots by the origin, and saving shifts them back.
 */
#include "levelcomposer/sceneview/building/SplineMode.h"

#include "project/model/Messages.h"

#include <QAction>
#include <QActionGroup>
#include <QPainter>
#include <QToolBar>

namespace tessarine::level {

SplineMode::SplineMode(Prompts& prompts, QWidget* parent)
    : BuildingMode(prompts, parent), m_toolBar(new QToolBar(tr("Spline toolbar"), parent)) {
    buildToolBar();
}

void SplineMode::buildToolBar() {
    QToolBar& bar = *m_toolBar;
    setUpToolBar(bar, "splineToolBar");
    auto* tools = new QActionGroup(this);
    m_close = addAction(bar, {"actionCloseUncloseSpline", tr("Close spline"), {}, "spline-close"});
    m_add = addAction(bar, {"actionAddSplineKnot", tr("Add"), tr("Add spline knot"), "knot-add"}, tools);
    m_select = addAction(bar, {"actionSelectSplineKnot", tr("Select"), tr("Select spline knot"), "knot-select"}, tools);
    m_knotEditors =
        new PositionEditors(bar, "splineKnot", tr("Selected knot x coordinate"), tr("Selected knot y coordinate"));
    m_insert = addAction(bar, {"actionInsertSplineKnot", tr("Insert"), tr("Insert spline knot"), "knot-insert"}, tools);
    m_delete = addAction(bar, {"actionDeleteSplineKnot", tr("Delete"), tr("Delete spline knot"), "knot-delete"}, tools);

    connect(addAction(bar, {"actionDeleteAllSplineKnots", tr("Delete all knots"), {}, "delete"}), &QAction::triggered,
            this, &SplineMode::deleteAllSplineKnots);
    connect(addAction(bar, {"actionStopSplineBuildingWithSave", tr("Save spline"), {}, "save"}), &QAction::triggered,
            this, &SplineMode::stopSplineBuildingWithSave);
    connect(addAction(bar, {"actionStopSplineBuildingWithoutSave", tr("Exit without saving"), {}, "close"}),
            &QAction::triggered, this, &SplineMode::abandon);
    shortenToolBar(bar);
    connect(m_close, &QAction::triggered, this, &SplineMode::closeUncloseSpline);
    // A change of tool alters no knot, but refresh() must run because the coordinate boxes are
    // enabled only under the select tool.
    connect(tools, &QActionGroup::triggered, this, &SplineMode::refresh);
    // Typed coordinates take the same path as a mouse drag, so the ends of a closed spline stay
    // together here too.
    connect(m_knotEditors, &PositionEditors::edited, this, &SplineMode::drag);
}

void SplineMode::startSplineBuilding(const QString& knotsXY, QPoint origin, Receiver save) {
    m_spline = GBreakedSpline::fromString(shiftedKnots(knotsXY, origin));
    m_selectedKnot = kNoElement;
    m_origin = origin;
    m_save = std::move(save);
    // Checking an action from code does not trigger the group, hence the explicit refresh() below.
    // It moves on to the select tool if the loaded spline is closed.
    m_add->setChecked(true);
    m_toolBar->show();
    refresh();
}

void SplineMode::stopSplineBuildingWithSave() {
    // The receiver must run before abandon(), which clears both it and the spline.
    if (m_save)
        m_save(shiftedKnots(m_spline.toString(), -m_origin));
    abandon();
}

void SplineMode::abandon() {
    m_save = {};
    m_spline = {};
    m_selectedKnot = kNoElement;
    m_toolBar->hide();
    emit finished();
}

// Knots A B C become A B C A when closed, and opening removes that last A again. An empty spline
// has nothing to copy and stays as it is.
void SplineMode::closeUncloseSpline() {
    if (m_spline.isClosed())
        removeKnot(m_spline.count() - 1);
    else if (m_spline.count() > 0)
        m_spline.insert(m_spline.count(), m_spline.knots().first());
    refresh();
}

void SplineMode::deleteAllSplineKnots() {
    if (!confirmDeletion(tr("Delete all spline knots.")))
        return;
    m_spline = {};
    m_selectedKnot = kNoElement;
    refresh();
}

// Returns true only when the select tool has hit a knot. A press that misses with that tool drops
// the selection.
bool SplineMode::press(QPoint point, double reach) {
    const bool selecting = m_select->isChecked();
    if (selecting)
        m_selectedKnot = m_spline.findPoint(point, reach);
    else if (m_add->isChecked())
        m_spline.insert(m_spline.count(), point);
    else if (m_insert->isChecked())
        insertKnot(point);
    else if (m_delete->isChecked())
        deleteKnot(m_spline.findPoint(point, reach));
    refresh();
    return selecting && m_selectedKnot != kNoElement;
}

void SplineMode::drag(QPoint point) {
    if (m_selectedKnot == kNoElement)
        return;
    // Either end may be the selected one, so both are set; moving just one would pull the closed
    // spline open.
    if (m_spline.isClosed() && m_spline.isEnd(m_selectedKnot)) {
        m_spline.setKnot(0, point);
        m_spline.setKnot(m_spline.count() - 1, point);
    }
    m_spline.setKnot(m_selectedKnot, point);
    refresh();
}

void SplineMode::insertKnot(QPoint point) {
    // In a closed spline a knot put before the first would part it from its copy at the end, so
    // this is refused.
    if (m_selectedKnot == kNoElement || (m_selectedKnot == 0 && m_spline.isClosed()))
        return;
    // The new knot takes the selected index and the selection steps past it: with knot 2 selected,
    // the new one becomes 2 and the selected one, now 3, stays selected.
    m_spline.insert(m_selectedKnot++, point);
}

void SplineMode::deleteKnot(int knot) {
    if (knot == kNoElement)
        return;
    // Deleting either end of A B C A removes the closing copy and then knot 0, which leaves B C
    // open. The index is reset because it may have named the copy just removed.
    if (m_spline.isClosed() && m_spline.isEnd(knot)) {
        removeKnot(m_spline.count() - 1);
        knot = 0;
    }
    removeKnot(knot);
}

void SplineMode::removeKnot(int knot) {
    m_spline.remove(knot);
    m_selectedKnot = indexAfterRemoval(m_selectedKnot, knot);
}

void SplineMode::refresh() {
    const bool closed = m_spline.isClosed();
    m_close->setText(message(closed ? Message::UncloseSpline : Message::CloseSpline));
    m_close->setToolTip(m_close->text());
    // A closed spline has no end to append to, so the add tool hands over to select before it is
    // disabled.
    if (closed && m_add->isChecked())
        m_select->setChecked(true);
    m_add->setEnabled(!closed);

    // Under another tool the selection is kept, as inserting depends on it, but its coordinates
    // cannot be edited.
    if (m_selectedKnot == kNoElement)
        m_knotEditors->reset();
    else if (m_select->isChecked())
        m_knotEditors->show(m_spline.knots()[m_selectedKnot]);
    else
        m_knotEditors->setEnabled(false);
    emit changed();
}

void SplineMode::paint(QPainter& painter) const {
    setMarkerPen(painter, Qt::green);
    paintCurve(painter, m_spline);
    // Backwards, so that the first knot stays on top of the last one of a closed spline.
    for (int knot = m_spline.count() - 1; knot >= 0; --knot) {
        setMarkerPen(painter, knot == 0 ? Qt::blue : Qt::green);
        paintMarker(painter, m_spline.knots()[knot], knot == m_selectedKnot);
    }
}

} // namespace tessarine::level
