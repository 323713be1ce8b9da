#pragma once

#include "viewer/games/match3/board/TokenLooks.h"
#include "viewer/games/match3/rules/moves/Chain.h"

namespace tessarine::viewer::match3 {

/// Draws the cells and tokens of a board, with the centre of its first cell at the origin.
class BoardPainter {
public:
    BoardPainter(IGResImg& images, const Board& board, const TokenLooks& looks, const Style& style);

    void read(const GData& params);
    static void addImages(const GData& params, ResourceLists& lists);
    /// The size of the cell image, or of the token image where that is larger.
    [[nodiscard]] GVec2f sizeOfImages(GVec2f fallback) const;

    void advance(float dt);
    /// `outlinesMoves` is for the debug overlay.
    void draw(IGRender& render, const Chain& chain, bool outlinesMoves);

private:
    enum Image { TokenImage, CellImage, Cursor, Edge, Lock, LockTop, Brick, Chocolate, Trap };

    /// What an image of this size is scaled by to fit its cell.
    [[nodiscard]] float fitOf(GVec2f size) const;
    /// All of the board's own images have one scale, by the largest of its cells and tokens.
    void drawImage(IGRender& render, const GClip& clip) const;
    void drawFrame(IGRender& render, GClip& clip, int frame) const;
    void drawLinks(IGRender& render) const;
    void drawEdges(IGRender& render);
    void drawCell(IGRender& render, const Cell& cell);
    void drawSquare(IGRender& render, std::uint32_t colour) const;
    void drawOutline(IGRender& render, IGColor colour) const;
    /// A coloured square when it has no image.
    void drawObstacle(IGRender& render, const GClip& clip, std::uint32_t colour) const;
    /// For a lock without an image.
    void drawBars(IGRender& render) const;
    void drawLayer(IGRender& render, const Cell& cell);
    void drawToken(IGRender& render, int cell, const Chain& chain, bool outlinesMoves);
    void drawFace(IGRender& render, const Token& token, bool outlinesMoves);
    void drawPointingCursor(IGRender& render, int cell, const Chain& chain) const;

    const Board& m_board;
    const TokenLooks& m_looks;
    const Style& m_style;
    std::vector<GClip> m_clips;
    bool m_drawsLinks = true;
    bool m_fitsCells = false;
};

} // namespace tessarine::viewer::match3
