/*
 * Deals the plain chain board and steers it while it is open or its tokens move, leaving the other
 * states to GBoard.
 */
#include "viewer/games/match3/match/GMatch.h"

#include "viewer/games/match3/rules/dealing/Mixer.h"

namespace tessarine::viewer {

using namespace match3;

GMatch::GMatch(Engine& engine, GDataPtr params) : GBoard(engine, std::move(params), kMatchVariant, kMatchStyle) {}

void GMatch::layOut(int columns, int rows, GVec2f cellSize) {
    m_board.layOut(Grid(columns, rows, cellSize));
    m_numbers = std::make_unique<RandomNumbers>(m_board.rules, random());
    fillHoles(false);
    Mixer mixer(m_board, m_search, *m_numbers, random());
    // The mixer works on a board that is already full. The tokens go to their home places only
    // after its exchanges.
    if (m_board.rules.startsWithoutMatch)
        mixer.exchangeMatches();
    else
        mixer.exchangeAtRandom();
    m_board.grid.snapHome();
}

void GMatch::step(float dt) {
    if (is(State::Open)) {
        // The state lasts until bear returns false.
        if (!bear(dt))
            state(State::Aftermatch);
    } else if (!is(State::Move)) {
        GBoard::step(dt);
    } else if (!settle(dt, false)) {
        // New tokens come only once settle reports that nothing moves any more.
        if (m_board.rules.refills)
            actThenEnter([this] { refill(); }, State::Born);
        else
            state(State::Aftermatch);
    }
}

} // namespace tessarine::viewer
