#pragma once

#include "common/files/Result.h"
#include "viewer/media/images/Bitmap.h"

namespace tessarine::viewer::patchwork {

/// An area of a template that becomes a portion.
struct Fragment {
    [[nodiscard]] int width() const { return right - left + 1; }
    [[nodiscard]] int height() const { return bottom - top + 1; }

    /// The outermost pixels.
    int left = Bitmap::kMaxSide;
    int top = Bitmap::kMaxSide;
    int right = 0;
    int bottom = 0;
    /// All the white pixels are one fragment, which never moves.
    bool white = false;
    /// The fragments that it touches, ascending.
    std::vector<int> neighbours;
};

/// Which fragment each pixel of a template belongs to.
struct FragmentMap {
    /// False outside the template.
    [[nodiscard]] bool belongs(int x, int y, int fragment) const {
        return x >= 0 && y >= 0 && x < width && y < height && labels[y * width + x] == fragment;
    }

    int width = 0;
    int height = 0;
    std::vector<int> labels;
    std::vector<Fragment> fragments;
};

/// In an RGBA template each connected transparent area is a fragment. The coloured seams between them go to the
/// nearest.
[[nodiscard]] Result<FragmentMap> findFragments(const Bitmap& pattern);

} // namespace tessarine::viewer::patchwork
