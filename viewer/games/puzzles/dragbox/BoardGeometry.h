#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer::dragbox {

/// The sizes of a drag box, in its own pixels.
struct BoardGeometry {
    BoardGeometry(const GObject& owner, int cols, int rows);

    /// A board without a size neither moves nor shows its tokens.
    [[nodiscard]] bool isVoid() const;

    GVec2f cell;
    /// Makes a token's image fill a cell.
    GVec2f tokenScale{1, 1};
    /// The object's origin, from the board's top left corner.
    GVec2f pivot;
    /// How far tokens may be seen, in pixels of their image.
    GVec2f rangeStart;
    GVec2f rangeEnd;
};

} // namespace tessarine::viewer::dragbox
