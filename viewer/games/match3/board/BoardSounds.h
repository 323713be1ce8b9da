#pragma once

#include "viewer/games/match3/board/IdList.h"
#include "viewer/games/match3/board/Style.h"

namespace tessarine::viewer {
class Engine;
}

namespace tessarine::viewer::match3 {

/// The sounds of a board.
class BoardSounds {
public:
    BoardSounds(const Engine& engine, const Style& style) : m_engine(engine), m_style(style) {}

    void read(const GData& params);

    /// A token has become the chain's, at that position.
    void select(int position = 0) const;
    void swap() const;
    void swapBack() const;
    void remove(int number) const;
    /// A chain begins to spin.
    void commit() const;
    void bear(int number) const;
    void startFalling() { m_isFalling = true; }
    /// After each step of a slide. `pastFirstCell`: the state has lasted as long as the way of one cell takes.
    void land(bool atRest, bool pastFirstCell);

private:
    const Engine& m_engine;
    const Style& m_style;
    IdList m_removals;
    IdList m_births;
    IdList m_selections;
    int m_select = kNoId;
    int m_swap = kNoId;
    int m_swapBack = kNoId;
    int m_land = kNoId;
    bool m_isFalling = false;
};

} // namespace tessarine::viewer::match3
