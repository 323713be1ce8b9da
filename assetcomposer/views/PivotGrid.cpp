/*
 * Lays out one button for each pivot anchor and reports a click as an anchor, leaving it to the
 * listener to move the pivot. A button's index, its glyph and the value of its PivotAnchor go by
 * the same number, so their orders can only change together.
 */
#include "assetcomposer/views/PivotGrid.h"

#include "common/ui/Controls.h"

#include <QGridLayout>

namespace tessarine::assets {

namespace {

constexpr int kButtonSize = 30;
constexpr const char* kGlyphs[kAnchorCount] = {"┌", "┬", "┐", "├", "┼", "┤", "└", "┴", "┘"};

} // namespace

PivotGrid::PivotGrid(QWidget* parent) : QFrame(parent) {
    setObjectName("pivotFrame");
    setFrameShape(StyledPanel);
    setFrameShadow(Raised);
    auto* grid = new QGridLayout(this);
    grid->setSpacing(2);
    grid->setContentsMargins(2, 2, 2, 2);
    grid->setAlignment(Qt::AlignCenter);
    for (int i = 0; i < kAnchorCount; ++i) {
        // Object names count from 1, so index 0 becomes "button_pivot_1".
        auto* button = m_buttons[i] = named<QPushButton>(QString("button_pivot_%1").arg(i + 1), kGlyphs[i]);
        button->setFixedSize(kButtonSize, kButtonSize);
        // With three anchors in a row, index 5 lands in row 1, column 2.
        grid->addWidget(button, i / kAnchorsPerRow, i % kAnchorsPerRow);
        connect(button, &QPushButton::clicked, this, [this, i] { emit anchorChosen(static_cast<PivotAnchor>(i)); });
    }
}

// Compares points, not anchors: a pivot between the anchors lights no button, and anchors that
// fall on the same pixel light up together.
void PivotGrid::highlight(QPoint pivot, QSize area) {
    for (int i = 0; i < kAnchorCount; ++i)
        setButtonActive(*m_buttons[i], anchorPoint(static_cast<PivotAnchor>(i), area) == pivot);
}

void PivotGrid::clearPivotHighlight() {
    for (QPushButton* button : m_buttons)
        setButtonActive(*button, false);
}

} // namespace tessarine::assets
