#pragma once

#include "viewer/games/gemslider/rules/GemView.h"
#include "viewer/games/gemslider/rules/Palette.h"
#include "viewer/games/gemslider/rules/Scoring.h"

namespace tessarine::viewer::gemslider {

/// The gems of a game, and every way in which they change. Each change is shown and scored; whose turn it is, and
/// when that ends, is not known here.
class GemBoard {
public:
    GemBoard(GemGrid grid, int colorCount, const ScoreRules& scoreRules, Random& random, GemView& view);

    [[nodiscard]] const GemGrid& grid() const { return m_grid; }
    [[nodiscard]] const GGemSliderNode& operator[](GridPos at) const { return m_grid[at]; }

    /// Puts a gem on the entry position and lets it slide. Gives where it stops.
    GridPos enter(Kind kind, Shot shot);
    /// Slides a gem as far as it can go. Gives where it stops.
    GridPos slide(GridPos from, GridPos step);
    void put(Kind kind, GridPos at, int lock = 0);
    void paintGray(GridPos at, Kind kind);
    /// Removes a free gem, or one lock. False without a gem.
    bool hit(GridPos at);
    /// Hits the chain that a gem is part of, if that is long enough. Gives by how much it is longer.
    std::optional<int> matchAt(GridPos at, int shortestChain);
    /// Hits the block of 3 by 3.
    void blast(GridPos centre);
    /// Takes the piece there away and hits its row and its column.
    void crossBlast(GridPos centre);
    /// Hits everything from a position to the edge, and tells whether there was anything.
    bool removeLine(GridPos from, GridPos step);
    /// Fills the holes from a position to the edge.
    void tileLine(GridPos from, GridPos step);
    /// Hits every gem of a random colour, and tells whether there was one.
    bool removeColor();
    void mixField();
    void dropGems(int colored, int gray);

    Palette palette;
    Scoring scoring;

private:
    void take(GridPos at);

    GemGrid m_grid;
    Random& m_random;
    GemView& m_view;
};

} // namespace tessarine::viewer::gemslider
