/*
 * Turns counts of letters and lines into pixels, and sets up layouts and headers to fit their
 * texts.
 */
#include "common/ui/TextRoom.h"

#include <QBoxLayout>
#include <QDialog>
#include <QHeaderView>
#include <QPlainTextEdit>
#include <QTableView>
#include <QTreeView>
#include <QtMath>

namespace tessarine {

int widthOfLetters(const QWidget& widget, int letters) {
    constexpr int kFrameLetters = 2;
    return widget.fontMetrics().averageCharWidth() * (letters + kFrameLetters);
}

void setLeastWidth(QDialog& dialog, int width) {
    // In a column, a strut is a least width. The cast needs a box layout to be set already.
    static_cast<QBoxLayout&>(*dialog.layout()).addStrut(width);
}

void setVisibleLines(QPlainTextEdit& edit, int lines) {
    // Frame and margin count above and below: 3 lines of 16 pixels, a frame of 1 and a margin of 4
    // give 48 + 10 = 58.
    const int margins = 2 * (edit.frameWidth() + qCeil(edit.document()->documentMargin()));
    edit.setFixedHeight(edit.fontMetrics().lineSpacing() * lines + margins);
}

void scrollToLongNames(QTreeView& tree) {
    tree.header()->setStretchLastSection(false);
    tree.header()->setSectionResizeMode(QHeaderView::ResizeToContents);
}

void setCompactRows(QTableView& table) {
    // Without a size of its own, a header's least one is that of its font.
    table.verticalHeader()->setDefaultSectionSize(table.verticalHeader()->minimumSectionSize());
}

} // namespace tessarine
