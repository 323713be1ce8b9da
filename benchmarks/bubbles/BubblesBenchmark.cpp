// Goals: a step of a full 16 x 17 field with a shot in flight and both pools full in 30 us, without allocations, and of
// 100 x 100 in 1.2 ms; on 100 x 100 cells of one colour the match, the drop, the push of a bottom row and the save in
// 2 ms each; a new colour in 0.5 ms with trial shots and 5 us without; the flattest aim in 0.5 ms.

#include "benchmarks/main/CountedAllocations.h"
#include "tests/support/viewer/SceneRig.h"
#include "viewer/core/options/OptionsStore.h"
#include "viewer/games/bubbles/rules/shots/ColorChoice.h"
#include "viewer/games/bubbles/second/GBS2Game.h"
#include "viewer/games/bubbles/storage/SavedGame.h"

#include <benchmark/benchmark.h>

namespace tessarine::viewer::bubbles {
namespace {

constexpr int kLarge = 100;

void step(benchmark::State& state) {
    const auto columns = static_cast<int>(state.range(0));
    const auto rows = static_cast<int>(state.range(1));
    test::SceneRig rig;
    rig.log.on = false;
    std::string cells;
    for (int cell = 0; cell < columns * rows; ++cell)
        cells += "0 ";
    // One row more, for the shot to land in.
    rig.project.write("levels.xml", formatText(R"(<a><level id="0" w="%d" h="%d"><field>%s</field></level></a>)",
                                               columns, rows + 1, cells.c_str()));
    const int gunY = 21 * rows + 2000;
    rig.load(formatText(R"(<obj id="1" type="bs2" levelFile="levels.xml" fby="%d"/>)", gunY));
    auto& game = rig.object<GBS2Game>(1);
    Board& board = game.play().board;
    while (!game.is(GBS2Game::State::Normal))
        game.timer(kStepMs);

    // So flat and so far below the field that it passes to and fro for thousands of steps.
    const GVec2f gun = board.gun.current.position;
    game.play().targets = {gun + GVec2f{4000, -1}};
    constexpr int kStepsOfAShot = 3000;
    int stepsLeft = 0;
    std::size_t allocated = 0;
    for (auto _ : state) {
        if (--stepsLeft < 0) {
            state.PauseTiming();
            board.gun.current.position = gun;
            game.state(GBS2Game::State::FBubMove);
            stepsLeft = kStepsOfAShot;
            state.ResumeTiming();
        }
        const std::size_t before = allocations;
        while (board.particles.spark(gun) || board.particles.fall({.state = GBSBubble::State::Fading, .color = 1})) {
        }
        game.timer(kStepMs);
        allocated += allocations - before;
    }
    if (!game.is(GBS2Game::State::FBubMove))
        state.SkipWithError("the shot has ended");
    state.counters["allocations"] = static_cast<double>(allocated);
}
BENCHMARK(step)->Args({16, 17})->Args({kLarge, kLarge})->Unit(benchmark::kMicrosecond);

struct FilledBoard {
    FilledBoard(int columns, int rows, int lines, int colors) : board(Generation::Second, 1, random) {
        board.reset({.columns = columns, .rows = rows}, {}, {});
        board.field.fillRandom(lines, colors);
    }

    Random random;
    Board board;
};

/// Times one operation on a fresh field of one colour.
void onLargeField(benchmark::State& state, void (*operation)(Board&)) {
    std::optional<FilledBoard> filled;
    for (auto _ : state) {
        state.PauseTiming();
        filled.emplace(kLarge, kLarge, kLarge, 1);
        state.ResumeTiming();
        operation(filled->board);
    }
}

void match(Board& board) {
    board.removals.removeMatch({kLarge - 1, 0});
}

void drop(Board& board) {
    board.removals.dropUnattached(true);
}

void dropAll(Board& board) {
    board.field.rules.anchorRow = -1;
    drop(board);
}

void pushBottomRow(Board& board) {
    board.field.appendRow();
}

void save(Board& board) {
    OptionsStore options;
    SavedGame::save(board, "level", options, "game");
}

/// Filling the field takes far longer than what is measured.
void fewRounds(benchmark::internal::Benchmark* each) {
    each->Iterations(50)->Unit(benchmark::kMillisecond);
}

BENCHMARK_CAPTURE(onLargeField, match, match)->Apply(fewRounds);
BENCHMARK_CAPTURE(onLargeField, dropNothing, drop)->Apply(fewRounds);
BENCHMARK_CAPTURE(onLargeField, dropAll, dropAll)->Apply(fewRounds);
BENCHMARK_CAPTURE(onLargeField, pushBottomRow, pushBottomRow)->Apply(fewRounds);
BENCHMARK_CAPTURE(onLargeField, save, save)->Apply(fewRounds);

/// 250 pixels below the bubbles of a half-filled field of the usual size.
constexpr GVec2f kGun{200, 8 * 21 + 13 + 250};

void getColor(benchmark::State& state) {
    FilledBoard filled(16, 17, 8, ColorSet::kHighest);
    ColorChoice choice(filled.board.field);
    for (auto _ : state)
        benchmark::DoNotOptimize(choice.getColor(kGun, {.gunK = static_cast<float>(state.range(0))}, 1));
}
BENCHMARK(getColor)->Arg(1)->Arg(0)->Unit(benchmark::kMicrosecond);

void flattestAim(benchmark::State& state) {
    FilledBoard filled(16, 17, 8, ColorSet::kHighest);
    GBSCursor& cursor = filled.board.cursor;
    cursor.init(kGun, {.extraSegments = -1});
    for (auto _ : state)
        cursor.rotate(-kStraightUp);
}
BENCHMARK(flattestAim)->Unit(benchmark::kMicrosecond);

} // namespace

} // namespace tessarine::viewer::bubbles
