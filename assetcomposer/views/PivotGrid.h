#pragma once

#include "assetcomposer/views/editor/document/PivotAnchor.h"

#include <QFrame>

#include <array>

class QPushButton;

namespace tessarine::assets {

/// Nine buttons that put a pivot on a corner, an edge or the centre of a picture.
class PivotGrid : public QFrame {
    Q_OBJECT

public:
    explicit PivotGrid(QWidget* parent = nullptr);

    /// Highlights the buttons whose place on a picture of this size is the pivot.
    void highlight(QPoint pivot, QSize area);
    void clearPivotHighlight();

signals:
    void anchorChosen(tessarine::assets::PivotAnchor anchor);

private:
    std::array<QPushButton*, kAnchorCount> m_buttons{};
};

} // namespace tessarine::assets
