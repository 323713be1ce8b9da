#pragma once

#include "levelcomposer/analysis/AnalyserLog.h"

#include <QListView>
#include <QStringListModel>

namespace tessarine::level {

/// The analyser's lists: the results, a log beside them during a comparison, and the header lines above both.
class AnalyserLines : public QWidget {
    Q_OBJECT

public:
    AnalyserLines();

    void showLines(const QStringList& lines, const QStringList& header);
    void showComparison(const AlignedLines& aligned, const QStringList& header);
    void setHeaderVisible(bool visible) { m_headerView->setVisible(visible); }
    /// The left side, with the blanks of a comparison.
    [[nodiscard]] QStringList shownLines() const { return m_lines.stringList(); }

signals:
    void lineDoubleClicked(const QString& line);

private:
    QStringListModel m_header;
    QStringListModel m_lines;
    QStringListModel m_log;
    QListView* m_headerView;
    QListView* m_linesView;
    QListView* m_logView;
};

} // namespace tessarine::level
