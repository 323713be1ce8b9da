#pragma once

#include "viewer/core/GObject.h"
#include "viewer/games/puzzles/digitz/NumberGrid.h"

namespace tessarine::viewer::digitz {

/// A digit that is on its way, and where it has got to.
struct MovingDigit {
    GridPos cell;
    GVec2f position;
};

/// Where the cells of a number grid lie, and what they and their digits look like.
class DigitzPainter {
public:
    explicit DigitzPainter(const GObject& game);

    [[nodiscard]] float cellWidth() const { return m_cellSize.x; }
    [[nodiscard]] GVec2f centreOf(GridPos at) const;
    /// It may lie off the board.
    [[nodiscard]] GridPos cellAt(GVec2f point) const;
    void draw(IGRender& render, const NumberGrid& grid, const std::optional<MovingDigit>& moving) const;

private:
    [[nodiscard]] IGColor colourOf(int value) const;
    void drawDigit(IGRender& render, int value, GVec2f centre) const;

    GClip m_cell;
    GClip m_mark;
    GVec2f m_cellSize;
    int m_fontSize;
    IGColor m_colour;
    /// Of 2, 4, 8 and so on.
    std::vector<IGColor> m_colours;
};

} // namespace tessarine::viewer::digitz
