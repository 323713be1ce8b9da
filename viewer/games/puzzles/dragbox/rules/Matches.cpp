/*
 * Finds runs of one colour and struck bombs, sets their cells fading, and counts what is left to
 * clear. deleteMatches walks the board once in index order and asks isInMatch about each cell. A
 * cell that this pass has already set fading still continues a run, so marking the first box of a
 * run does not hide the run from the boxes after it. takeCensus stands apart: it reads the board
 * and its transit and changes neither.
 */
#include "viewer/games/puzzles/dragbox/rules/Matches.h"

#include <algorithm>

namespace tessarine::viewer::dragbox {
namespace {

using State = GDragBoxCell::State;

/// Has each colour wait for those that were met before it.
class Fader {
public:
    explicit Fader(float delay) : m_delay(delay) {}

    // The rank is the place of the colour in order of first meeting. With a delay of 200, colours
    // met as 3, 5, 3 get delays of 0, 200 and 0.
    void fade(GDragBoxCell& cell) {
        const auto rank = std::ranges::find(m_colours, cell.token.colour) - m_colours.begin();
        if (rank == std::ssize(m_colours))
            m_colours.push_back(cell.token.colour);
        cell.fadeDelay = static_cast<float>(rank) * m_delay;
        cell.setState(State::Fading);
    }

private:
    float m_delay;
    std::vector<int> m_colours;
};

// Counts the cell itself and its neighbours both ways along `step`, and stops at `enough`, so the
// result tells whether a run is long enough and not how long it is. The starting cell is not
// tested here; isInMatch does that first.
int countRun(const Board& board, GridPos at, GridPos step, int enough) {
    const auto continuesRun = [colour = board[at].token.colour](const GDragBoxCell& cell) {
        return cell.token.formsRuns() && cell.token.colour == colour && !cell.isFalling() &&
               cell.state != State::InTeleport;
    };
    int length = 1;
    for (const GridPos way : {step, GridPos{} - step}) {
        for (GridPos next = at + way; length < enough && board.contains(next) && continuesRun(board[next]);
             next = next + way)
            ++length;
    }
    return length;
}

// Goes both ways from the bomb until the edge of the board or a falling cell. Other tokens do not
// stop it, and cells that are fading already are neither restarted nor counted.
int blast(Board& board, GridPos bomb) {
    const GridPos step = board[bomb].token.kind == Kind::RowBomb ? kStepRight : kStepDown;
    int count = 0;
    for (const GridPos way : {step, GridPos{} - step}) {
        for (GridPos at = bomb + way; board.contains(at) && !board[at].isFalling(); at = at + way) {
            GDragBoxCell& cell = board[at];
            if ((cell.token.formsRuns() || cell.token.kind == Kind::Crate) && cell.state != State::Fading) {
                cell.setState(State::Fading);
                ++count;
            }
        }
    }
    return count;
}

} // namespace

bool isInMatch(const Board& board, GridPos at, int runLength) {
    const GDragBoxCell& cell = board[at];
    if (board.contains(at + kStepDown) && board[at + kStepDown].token.isEmpty())
        return false;
    if (cell.token.isBomb())
        return cell.struck;
    return cell.token.formsRuns() && (countRun(board, at, kStepRight, runLength) >= runLength ||
                                      countRun(board, at, kStepDown, runLength) >= runLength);
}

Deletion deleteMatches(Board& board, const GDragBoxParams& params) {
    Deletion deletion;
    Fader fader(params.deleteDelay);
    for (int index = 0; index < board.count(); ++index) {
        const GridPos at = board.positionOf(index);
        if (!isInMatch(board, at, params.runLength))
            continue;
        fader.fade(board[at]);
        const bool isBomb = board[at].token.isBomb();
        // A bomb adds what its blast took and nothing for itself: one that hits four boxes adds 4.
        deletion.count += isBomb ? blast(board, at) : 1;
        deletion.bombWentOff = deletion.bombWentOff || isBomb;
    }
    return deletion;
}

void deleteAll(Board& board, const GDragBoxParams& params) {
    Fader fader(params.deleteDelay);
    for (GDragBoxCell& cell : board)
        fader.fade(cell);
}

Census takeCensus(const Board& board, int runLength) {
    Census census;
    std::array<int, Token::kNoColour + 1> counts{};
    const auto count = [&](Token token) {
        counts[token.colour] += token.formsRuns() ? 1 : 0;
        census.cleared = census.cleared && !token.formsRuns();
        census.hasBomb = census.hasBomb || token.isBomb();
    };
    const Transit& transit = board.transit;
    // Boxes in transit are not the token of a cell, so they are added from the transit here and
    // below. Left out, their colour could seem too short for a run.
    if (transit.awaitsPick && transit.from == kNowhere)
        count(transit.traveller);
    for (const GDragBoxCell& cell : board) {
        count(cell.token);
        if (cell.state == State::Arrival || cell.state == State::SpentTeleport)
            count(cell.state == State::Arrival ? transit.traveller : transit.remainder);
    }
    census.hasRun = std::ranges::any_of(counts, [&](int boxes) { return boxes > 0 && boxes >= runLength; });
    // Too few plain boxes are no reason to give up.
    counts[Token::kNoColour] = 0;
    // A colour with no boxes left is no obstacle, hence the test against 0. With a run length of
    // 3, counts of 4 and 2 give both hasRun and stuck.
    census.stuck = std::ranges::any_of(counts, [&](int boxes) { return boxes > 0 && boxes < runLength; });
    return census;
}

} // namespace tessarine::viewer::dragbox
