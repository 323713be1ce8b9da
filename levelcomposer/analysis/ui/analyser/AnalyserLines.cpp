/*
 * Shows the lines of an analysis, with an optional header above and an optional log beside them.
 * Each view has its own string list model, and showing text means replacing the list of that
 * model. The line and log views scroll together while a comparison is shown. Showing plain lines
 * hides the log again.
 */
#include "levelcomposer/analysis/ui/analyser/AnalyserLines.h"

#include "common/ui/Controls.h"

#include <QScrollBar>
#include <QStyledItemDelegate>

#include <algorithm>

namespace tessarine::level {
namespace {

constexpr int kHeaderHeight = 115;

/// Gives every row the size of the longest line, so that a list of any length is laid out without measuring each.
class LongestLineDelegate : public QStyledItemDelegate {
public:
    LongestLineDelegate(const QStringListModel& model, QObject* parent) : QStyledItemDelegate(parent) {
        // Lengths of 3, 9 and 5 characters make row 1 the measure. An empty list gives row 0,
        // because the search then returns its end, which is also its beginning.
        connect(&model, &QAbstractItemModel::modelReset, this, [this, &model] {
            const QStringList lines = model.stringList();
            m_longestRow = static_cast<int>(std::ranges::max_element(lines, {}, &QString::size) - lines.begin());
        });
    }

    [[nodiscard]] QSize sizeHint(const QStyleOptionViewItem& option, const QModelIndex& index) const override {
        return QStyledItemDelegate::sizeHint(option, index.siblingAtRow(m_longestRow));
    }

private:
    int m_longestRow = 0;
};

QListView* createView(const char* name, QStringListModel& model) {
    auto* view = named<QListView>(name);
    QFont font("Courier New");
    // With a fixed-pitch font, the line with the most characters is also the widest.
    font.setStyleHint(QFont::Monospace);
    view->setFont(font);
    // The delegate is created before the view gets the model, so its slot is connected first and
    // knows the longest row when the view hears of a reset.
    view->setItemDelegate(new LongestLineDelegate(model, view));
    view->setModel(&model);
    view->setUniformItemSizes(true);
    view->setEditTriggers(QAbstractItemView::NoEditTriggers);
    view->setHorizontalScrollMode(QAbstractItemView::ScrollPerPixel);
    return view;
}

} // namespace

AnalyserLines::AnalyserLines()
    : m_headerView(createView("listViewHeader", m_header)), m_linesView(createView("analyserInfoListView", m_lines)),
      m_logView(createView("lastLogsListView", m_log)) {
    setLayout(column({m_headerView, rowWidget({m_linesView, m_logView})}));
    layout()->setContentsMargins({});
    m_headerView->setMaximumHeight(kHeaderHeight);
    m_headerView->hide();
    m_logView->hide();

    connect(m_linesView->verticalScrollBar(), &QScrollBar::valueChanged, this, [this](int value) {
        // A hidden log may be shorter. Its scroll bar would stop at its own end and pull the lines
        // back through the connection below.
        if (m_logView->isVisible())
            m_logView->verticalScrollBar()->setValue(value);
    });
    // The two connections do not chase each other, because setting a scroll bar to the value it
    // has emits nothing.
    connect(m_logView->verticalScrollBar(), &QScrollBar::valueChanged, m_linesView->verticalScrollBar(),
            &QScrollBar::setValue);
    connect(m_linesView, &QListView::doubleClicked, this,
            [this](const QModelIndex& index) { emit lineDoubleClicked(index.data().toString()); });
}

void AnalyserLines::showLines(const QStringList& lines, const QStringList& header) {
    m_logView->hide();
    m_header.setStringList(header);
    m_lines.setStringList(lines);
    m_linesView->scrollToTop();
}

void AnalyserLines::showComparison(const AlignedLines& aligned, const QStringList& header) {
    // This hides the log view, so it has to be shown again afterwards.
    showLines(aligned.current, header);
    m_log.setStringList(aligned.log);
    m_logView->show();
    m_logView->scrollToTop();
}

} // namespace tessarine::level
