#pragma once

#include "viewer/games/puzzles/dragbox/BoardGeometry.h"
#include "viewer/games/puzzles/dragbox/rules/Board.h"

namespace tessarine::viewer::dragbox {

/// Draws what the cells of a drag box hold.
class TokenPainter {
public:
    TokenPainter(const GObject& owner, const BoardGeometry& geometry, Appearance appearance);

    void timer(float dt) { m_clock += dt; }
    /// `centre` is the middle of the cell's slot.
    void drawCell(IGRender& render, const Board& board, GridPos at, GVec2f centre, bool selected) const;

private:
    /// The part of a token's image that lies in the range, in fractions.
    struct Crop {
        GVec2f start;
        GVec2f end{1, 1};
    };

    [[nodiscard]] Crop cropAt(GVec2f centre) const;
    [[nodiscard]] int animationFrame(const GClip& image, int frames, double time) const;
    void drawFrame(IGRender& render, GClip image, int frame, const Crop& crop) const;
    void drawAnimated(IGRender& render, const GClip& image, const Crop& crop) const;
    void drawToken(IGRender& render, Token token, int fallbackColour, const Crop& crop) const;
    void drawTeleport(IGRender& render, const GDragBoxCell& cell, const Transit& transit, const Crop& crop) const;
    void drawDeletion(IGRender& render, const GDragBoxCell& cell) const;

    BoardGeometry m_geometry;
    Appearance m_appearance;
    GClip m_boxes;
    GClip m_teleport;
    GClip m_teleportTarget;
    GClip m_cursor;
    GClip m_deletion;
    /// Of "A" to "D".
    std::vector<GClip> m_letters;
    std::vector<GClip> m_letterDeletions;
    int m_framesPerColour;
    int m_deletionFrames;
    bool m_sharesDeletion;
    bool m_crops;
    float m_selectedAlpha;
    double m_clock = 0;
};

} // namespace tessarine::viewer::dragbox
