#pragma once

#include <QPoint>
#include <QSize>

namespace tessarine::assets {

/// The nine places on a picture that a pivot can be put with one click, row by row.
enum class PivotAnchor { TopLeft, Top, TopRight, Left, Centre, Right, BottomLeft, Bottom, BottomRight };

inline constexpr int kAnchorsPerRow = 3;
inline constexpr int kAnchorCount = kAnchorsPerRow * kAnchorsPerRow;

[[nodiscard]] constexpr QPoint anchorPoint(PivotAnchor anchor, QSize area) {
    const int index = static_cast<int>(anchor);
    return {area.width() * (index % kAnchorsPerRow) / 2, area.height() * (index / kAnchorsPerRow) / 2};
}

} // namespace tessarine::assets
