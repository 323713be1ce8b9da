/*
 * Sets up the collapse game and turns requests made through the battle interface into work of the
 * puzzle board. layOut deals the clusters. Removing a colour, reshuffling and taking back a move
 * each enter a state, whereas useBombs removes the single tokens within the call.
 */
#include "viewer/games/match3/collapse/GCollapse.h"

#include "viewer/games/match3/collapse/ClusterFill.h"

namespace tessarine::viewer {

using namespace match3;

GCollapse::GCollapse(Engine& engine, GDataPtr params)
    : GPuzzleBoard(engine, std::move(params), kCollapseVariant, kCollapseStyle) {}

void GCollapse::layOut(int columns, int rows, GVec2f cellSize) {
    constexpr int kSmallestCluster = 2;
    constexpr int kClusterLimit = 10;
    // Laid out first, because the bag needs the board's rules and the fill an empty grid of the
    // final size.
    m_board.layOut(Grid(columns, rows, cellSize));
    m_numbers = std::make_unique<WeightedBag>(m_board.rules, params(), random(), WeightedBag::Order::AsFilled);
    ClusterFill(m_board, random(), getParamInt("minClaster", kSmallestCluster),
                getParamInt("maxClaster", kClusterLimit))
        .fill();
    // Else they would clear most of the board before the first move.
    if (m_board.rules.cascades && m_board.rules.remove)
        (void)dealer().replaceMatches();
}

void GCollapse::removeMostCommon() {
    state(State::RemoveColour);
}

void GCollapse::reshuffle() {
    state(State::ShuffleColumns);
}

bool GCollapse::useBombs(int, const Payment&) {
    interrupt();
    const Removal removal = markSingles();
    finishRemoval(removal);
    // False when there were no single tokens. markSingles has then dropped its saved board as
    // well, so the attempt costs no undo.
    return removal.found;
}

bool GCollapse::takeBackMove() {
    if (!canUndo())
        return false;
    state(State::Undo);
    return true;
}

} // namespace tessarine::viewer
