#pragma once

#include "viewer/games/puzzles/patchwork/cutting/Fragments.h"

namespace tessarine::viewer::patchwork {

/// Cuts the images of one fragment out of RGBA pictures that are at least as large as the template.
class Stencil {
public:
    /// The empty pixels around every image.
    static constexpr int kMargin = 3;

    Stencil(const FragmentMap& map, int fragment);

    /// Of the images; both are even.
    [[nodiscard]] int width() const { return m_width; }
    [[nodiscard]] int height() const { return m_height; }

    /// Reaches `bleed` pixels over the seams to the right and below, so that no gap shows between neighbours.
    [[nodiscard]] Bitmap front(const Bitmap& picture, int bleed) const;
    /// Fades toward the edge.
    [[nodiscard]] Bitmap contour(const Bitmap& picture) const;
    [[nodiscard]] Bitmap shadow(std::uint8_t alpha) const;
    /// What lies behind the fragment when the picture is turned over sideways, or else head over heels.
    [[nodiscard]] Bitmap back(const Bitmap& picture, bool sideways) const;

private:
    // Points are those of the template.
    [[nodiscard]] bool holds(int x, int y) const { return m_map.belongs(x, y, m_fragment); }
    [[nodiscard]] std::uint8_t* pixelOf(Bitmap& image, int x, int y) const;
    template <typename Visit>
    void forEachPixel(Visit visit) const;
    [[nodiscard]] Bitmap blank() const;
    [[nodiscard]] Bitmap cutOut(const Bitmap& picture) const;
    void fade(Bitmap& image, int x, int y, int level) const;

    const FragmentMap& m_map;
    int m_fragment;
    const Fragment& m_box;
    int m_width;
    int m_height;
};

} // namespace tessarine::viewer::patchwork
