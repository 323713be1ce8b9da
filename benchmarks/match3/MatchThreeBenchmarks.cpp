#include "tests/support/viewer/SceneRig.h"
#include "viewer/games/match3/board/GBoard.h"
#include "viewer/games/match3/rules/dealing/Refill.h"

#include <benchmark/benchmark.h>

namespace tessarine::viewer::match3 {
namespace {

Board squareBoard(const Variant& variant, int preset, int side) {
    GData params;
    params.setValueInt("rules", preset);
    Board board(variant);
    board.setRules(Rules::read(params, variant));
    board.layOut(Grid(side, side, {40, 40}));
    return board;
}

/// No two tokens of one number are near enough for a swap to line up three.
void dealDeadlock(Board& board) {
    for (Cell& cell : board.grid)
        cell.token.number = (cell.halfColumn / 2 + 2 * cell.row) % 6;
}

/// Goals: 0.2 ms for a side of 10, and at most 120 times that for one of 100.
void countMoves(benchmark::State& state) {
    Board board = squareBoard(kJewelVariant, 2, static_cast<int>(state.range(0)));
    dealDeadlock(board);
    MoveSearch search(board);
    for (auto _ : state)
        benchmark::DoNotOptimize(search.countMoves());
}
BENCHMARK(countMoves)->Arg(10)->Arg(100)->Unit(benchmark::kMicrosecond);

/// Four holes in a board without a move. In the hopeless case they lie far apart among numbers that are never dealt,
/// so that every combination fails. Goal: 16 ms.
void refillWithMove(benchmark::State& state, const Variant* variant, bool hopeless) {
    Board board = squareBoard(*variant, 2, 10);
    MoveSearch search(board);
    Random random;
    RandomNumbers numbers(board.rules, random);
    for (auto _ : state) {
        dealDeadlock(board);
        for (Cell& cell : board.grid)
            cell.token.number += hopeless ? 10 : 0;
        for (const int hole : hopeless ? std::array{22, 27, 72, 77} : std::array{3, 4, 5, 6})
            board.token(hole).vanish();
        Refill(board, search, numbers, random).fill(true);
        if (!hopeless && !search.hasMoves())
            state.SkipWithError("the refill has made no move");
    }
}
BENCHMARK_CAPTURE(refillWithMove, jewel, &kJewelVariant, false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(refillWithMove, collapse, &kCollapseVariant, false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(refillWithMove, match, &kMatchVariant, false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(refillWithMove, match10, &kMatchTenVariant, false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(refillWithMove, jewelHopeless, &kJewelVariant, true)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(refillWithMove, collapseHopeless, &kCollapseVariant, true)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(refillWithMove, matchHopeless, &kMatchVariant, true)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(refillWithMove, match10Hopeless, &kMatchTenVariant, true)->Unit(benchmark::kMillisecond);

/// Four fifths zeros; the rest are the two digits of the argument, placed at random until no chain makes ten.
/// Goal: 10 ms.
void noSumOfTen(benchmark::State& state) {
    Board board = squareBoard(kMatchTenVariant, 1, 10);
    MoveSearch search(board);
    Random random;
    std::vector<int> numbers(80, 0);
    numbers.resize(81, static_cast<int>(state.range(0)) / 10);
    numbers.resize(100, static_cast<int>(state.range(0)) % 10);
    do {
        random.shuffle(numbers);
        for (int cell = 0; cell < board.grid.size(); ++cell)
            board.token(cell).number = numbers[cell];
    } while (search.hasMoves() && !search.move().empty());
    for (auto _ : state) {
        if (search.hasMoves())
            state.SkipWithError("the search has run out of its allowance");
    }
}
BENCHMARK(noSumOfTen)->Arg(11)->Arg(21)->Arg(33)->Arg(31)->Arg(24)->Arg(88)->Unit(benchmark::kMillisecond);

/// A tick and its batching while 900 tokens with images fall. Goal: 0.5 ms, and no search.
void fallingTick(benchmark::State& state) {
    test::SceneRig rig;
    rig.media.addImage(1, 16, 16, {.frames = 1});
    std::string looks;
    for (int number = 0; number < 6; ++number)
        looks += R"(<tokens norm="1"/>)";
    rig.load(R"(<obj id="1" type="bejewelled" cols="30" rows="30" w="480" h="480" g="0" tmMov="1e12" override="1"
                numBomb="7">)" +
             looks + "</obj>");
    auto& board = rig.object<GBoard>(1);
    for (Cell& cell : board.board().grid)
        cell.token.position.y = cell.home.y - 8;
    board.state("move");
    rig.step();
    const std::int64_t searched = board.search().work();
    for (auto _ : state)
        rig.step();
    state.counters["searched"] = static_cast<double>(board.search().work() - searched);
    state.counters["drawn"] = static_cast<double>(rig.media.drawnImages().size());
}
BENCHMARK(fallingTick)->Unit(benchmark::kMicrosecond);

} // namespace

} // namespace tessarine::viewer::match3
