/*
 * Plays match-three boards through the eyes of a player who asks the board's own search for moves,
 * under settings drawn from a seed. Each round builds a fresh board and then alternates between
 * waiting for rest and making a move, an order the moves depend on because they start from a
 * resting board. Wins and losses are read from two tally objects beside the game. One test checks
 * that a board reports its end at most once, the other that undoing restores both position and
 * score.
 */
#include "tests/support/viewer/SceneRig.h"
#include "tests/viewer/games/every/Levels.h"
#include "tests/viewer/games/every/Long.h"
#include "tests/viewer/games/every/Settings.h"
#include "tests/viewer/games/match3/BoardText.h"
#include "viewer/games/match3/board/GBoard.h"

#include <gmock/gmock.h>

#include <iostream>

namespace tessarine::viewer {
namespace {

using namespace test;
using namespace testing;
using match3::GBoard;

/// A board with random settings in the hands of someone who sees every move.
class PlayedBoard : public SceneRig {
public:
    // The one seed feeds the player's dice and the engine's random numbers, so the seed printed
    // with a failure brings the same round back.
    PlayedBoard(const Level& level, std::uint32_t seed) : m_dice(seed) {
        log.on = false;
        for (const auto& [name, text] : level.files)
            project.write(name, text);
        addImages(media);
        // Seeded before load, so that whatever the engine draws while loading follows from the
        // seed too.
        engine().random.seed(seed);
        const OtherSettings other = withRandomSettings(level.objects, m_dice);
        settings = other.changes;
        load(tally(Level::kWon) + tally(Level::kLost) + other.objects);
    }

    /// Time passes until the player can move. False if that takes too long.
    [[nodiscard]] bool awaitTurn() {
        constexpr int kLongestWaitMs = 60'000;
        constexpr int kFrame = 50;
        // At most 60'000 / 50 = 1200 updates. A game that has ended counts as a turn as well, so
        // callers still have to look at ends() before they move.
        for (int waited = 0; waited < kLongestWaitMs; waited += kFrame) {
            if (board().is(GBoard::State::Select) || ends() > 0 || board().is(GBoard::State::Close))
                return true;
            game().update(kFrame);
        }
        return false;
    }
    void move() {
        const auto& grid = board().board().grid;
        // The search starts at a random cell and wraps round, so the player doesn't favour the top
        // of the grid: with 64 cells and a start at 60 it tries 60 to 63, then 0 to 59.
        const int first = m_dice.below(grid.size());
        for (int i = 0; i < grid.size(); ++i) {
            if (board().search().findMatchFrom((first + i) % grid.size()))
                break;
        }
        // Holds what the search above came upon. An empty chain means there is nothing to play,
        // and the board is left untouched.
        const match3::Chain chain = board().search().move();
        if (chain.empty())
            return;
        const auto at = [&](int cell) { return board().cellOnScreen(cell); };
        press(at(chain.front()).x, at(chain.front()).y);
        // Passes through the cells in the order of the chain, as a path drawn with the finger
        // would.
        for (const int cell : chain)
            dragTo(at(cell).x, at(cell).y);
        release(at(chain.back()).x, at(chain.back()).y);
        // Waits for the board to leave Select, or else the next awaitTurn() would take the rest
        // before this move for the rest after it. It gives up after 30 updates, since a move may
        // leave the state as it is.
        for (int time = 0; time < 3000 && board().is(GBoard::State::Select) && ends() == 0; time += 100)
            game().update(100);
    }
    /// A jewel board without a move is about to end, or gives the player a bomb to lay down.
    void placeBomb() {
        // Any plain cell that holds a token will do, so the first is taken. Without one, only time
        // passes.
        const auto free = board().board().grid.where(
            [](const match3::Cell& cell) { return cell.kind == match3::CellKind::Plain && cell.token.exists(); });
        if (!free.empty())
            click(board().cellOnScreen(free.front()).x, board().cellOnScreen(free.front()).y);
        game().update(100);
    }
    // Object 1 has to be the board in each level that the suites below name.
    GBoard& board() { return object<GBoard>(1); }
    int wins() { return static_cast<int>(object(Level::kWon).x); }
    int losses() { return static_cast<int>(object(Level::kLost).x); }
    int ends() { return wins() + losses(); }

    // What was changed for this round, shown with the seed when an assertion fails.
    std::string settings;

private:
    // Apart from the engine's random numbers, so the player's choices don't shift what the game
    // draws.
    Random m_dice;
};

using EveryBoard = TestWithParam<const char*>;

TEST_P(EveryBoard, TellsItsEndOnceWhateverItsSettings) {
    // Dereferenced unchecked, so each name given to the suite must exist in levels().
    const Level& level = *std::ranges::find(levels(), std::string_view(GetParam()), &Level::name);
    // Ten rounds by default: 1000 / 100.
    const int rounds = longForm("TESSARINE_GAMES_STEPS", 1000) / 100;
    int wins = 0;
    int losses = 0;
    // Compared with != and not <, so the number of rounds stays right even if seed + rounds wraps
    // past the largest 32-bit number.
    for (std::uint32_t seed = firstSeed(), last = seed + rounds; seed != last; ++seed) {
        PlayedBoard game(level, seed);
        SCOPED_TRACE(formatText("seed %u\n", seed) + game.settings);
        constexpr int kMostMoves = 150;
        for (int move = 0; move < kMostMoves && game.ends() == 0; ++move) {
            ASSERT_TRUE(game.awaitTurn()) << "the board finds no rest after move " << move;
            // The wait also returns for an ended game, which needs no move. Otherwise a board
            // without one gets its chance to end or to take a bomb, and must come to rest again.
            if (game.ends() == 0 && !game.board().search().hasMoves()) {
                game.placeBomb();
                ASSERT_TRUE(game.awaitTurn());
            }
            ASSERT_TRUE(game.ends() > 0 || game.board().search().hasMoves()) << "stuck after move " << move;
            game.move();
        }
        // Long enough for a battle to run out of time.
        for (int time = 0; time < 90'000; time += 100)
            game.game().update(100);
        // Not exactly one, since a game may still be undecided after 150 moves.
        ASSERT_LE(game.ends(), 1);
        wins += game.wins();
        losses += game.losses();
    }
    std::cout << wins << " won, " << losses << " lost, of " << rounds << '\n';
}

using UndoingBoard = TestWithParam<const char*>;

TEST_P(UndoingBoard, TakesExactlyTheLastMoveBack) {
    const Level& level = *std::ranges::find(levels(), std::string_view(GetParam()), &Level::name);
    const int rounds = longForm("TESSARINE_GAMES_STEPS", 1000) / 100;
    int undone = 0;
    for (std::uint32_t seed = firstSeed(), last = seed + rounds; seed != last; ++seed) {
        PlayedBoard game(level, seed);
        SCOPED_TRACE(formatText("seed %u\n", seed) + game.settings);
        // The score belongs to the position, so an undo that restores the cells but keeps the
        // points fails.
        const auto position = [&] { return numbersOf(game.board().board()) + ' ' + game.board().getParam("score"); };
        // The wait comes before the look at ends(), because the game may end while it settles.
        for (int move = 0; move < 20 && game.awaitTurn() && game.ends() == 0; ++move) {
            // With few colours some are left to lie, and go after the undo.
            const match3::Board& board = game.board().board();
            if (board.rules.cascades && !match3::Matcher(board).matchedCells().empty())
                break;
            const std::string before = position();
            game.move();
            ASSERT_TRUE(game.awaitTurn());
            // A move that changed nothing leaves nothing to take back, and one that reached the
            // goal is not undone here.
            if (position() == before || game.board().hasReachedGoal())
                continue;
            game.board().state("undo");
            ASSERT_TRUE(game.awaitTurn());
            ASSERT_EQ(position(), before) << "move " << move;
            ++undone;
            // Moves on from the restored position, which shows that it is playable and gives the
            // next pass a new start: from A to B, back to A, then on to C.
            game.move();
        }
    }
    std::cout << undone << " undone\n";
}

// The parameter becomes part of the test's name, so it may hold only letters, digits and
// underscores.
INSTANTIATE_TEST_SUITE_P(Games, UndoingBoard, Values("collapse", "match10"),
                         [](const auto& each) { return std::string(each.param); });

INSTANTIATE_TEST_SUITE_P(Games, EveryBoard, Values("jewels", "collapse", "match", "match10", "battle", "turns"),
                         [](const auto& each) { return std::string(each.param); });

} // namespace
} // namespace tessarine::viewer
