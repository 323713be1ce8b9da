#pragma once

#include "viewer/games/puzzles/dragbox/TokenPainter.h"
#include "viewer/games/puzzles/dragbox/rules/Level.h"

namespace tessarine::viewer::dragbox {

/// Draws a level of a drag box: the grid, the ground, the tokens and the hint's frames.
class BoardPainter {
public:
    BoardPainter(const GObject& owner, const BoardGeometry& geometry, const Level& level);

    void timer(float dt);
    void draw(IGRender& render, GridPos held) const;
    /// From 0 to 1, as the board fades in and out.
    [[nodiscard]] float opacity() const;

private:
    [[nodiscard]] GVec2f centreOf(GridPos at) const;
    void drawGrid(IGRender& render) const;
    void drawGround(IGRender& render) const;
    void drawTokens(IGRender& render, GridPos held) const;
    void drawHint(IGRender& render) const;
    /// One frame over two neighbours, or one over each of two other cells.
    void drawFrames(IGRender& render, GridPos one, GridPos other) const;
    void drawFrame(IGRender& render, const GClip& image, GVec2f centre, float angle = 0) const;

    BoardGeometry m_geometry;
    const Level& m_level;
    TokenPainter m_tokens;
    GClip m_ground;
    GClip m_pairFrame;
    GClip m_cellFrame;
    bool m_showsGrid;
};

} // namespace tessarine::viewer::dragbox
