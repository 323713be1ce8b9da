#pragma once

#include "viewer/games/jigsaw/PuzzlePlay.h"
#include "viewer/games/jigsaw/PuzzleSettings.h"

namespace tessarine::viewer::jigsaw {

/// What presses, drags and releases on the board mean in each kind of puzzle. Points are in the picture's pixels.
class PuzzleInput {
public:
    /// A pointer that has travelled this far since the press drags.
    static constexpr float kDragDistance = 10;
    struct Reaction {
        std::optional<PuzzleState> next;
        bool selects = false;
    };

    PuzzleInput(PuzzlePlay& play, const PuzzleSettings& settings) : m_play(play), m_settings(settings) {}

    [[nodiscard]] Reaction press(PuzzleState state, GVec2f point, bool mayDrag);
    /// Nothing when no piece is held.
    [[nodiscard]] std::optional<Reaction> drag(PuzzleState state, GVec2f point);
    [[nodiscard]] Reaction release(PuzzleState state, GVec2f point);
    /// Tells whether the press was made on the board. A release without its press is none.
    bool letGo() {
        m_holding = false;
        return std::exchange(m_pressed, false);
    }

private:
    /// A game of turning alone may go on with a board that was mixed before.
    [[nodiscard]] bool movesPieces() const { return m_settings.swaps || !m_play.board.isInOrder(); }
    [[nodiscard]] Reaction pressNeighbour(PuzzleState state, GridPos slot);
    [[nodiscard]] Reaction choose(PuzzleState state, GridPos slot);
    [[nodiscard]] Reaction chooseSource(GridPos slot);
    [[nodiscard]] Reaction chooseTarget(GridPos slot);
    [[nodiscard]] Reaction drop(GridPos slot);
    [[nodiscard]] PuzzleState turnSource();

    PuzzlePlay& m_play;
    const PuzzleSettings& m_settings;
    bool m_pressed = false;
    /// A piece that may be dragged.
    bool m_holding = false;
    GVec2f m_pressPoint;
};

} // namespace tessarine::viewer::jigsaw
