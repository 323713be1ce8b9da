#include "viewer/games/puzzles/digitz/NewDigits.h"
#include "viewer/games/puzzles/patchwork/cutting/Stencil.h"
#include "viewer/games/puzzles/pipes/PipeBoard.h"

#include <benchmark/benchmark.h>

namespace tessarine::viewer {
namespace {

/// 2048 x 1536 pixels into 300 portions, with seams and an overlap of 8, contours and shadows: 0.5 s.
void cutPatchwork(benchmark::State& state) {
    constexpr int kSeam = 8;
    const Bitmap picture(2048, 1536);
    Bitmap pattern = picture;
    for (int y = 0; y < pattern.height; ++y) {
        for (int x = 0; x < pattern.width; ++x)
            pattern.pixel(x, y)[Bitmap::kAlpha] = x % 103 < kSeam || y % 103 < kSeam ? 255 : 0;
    }
    for (auto _ : state) {
        const patchwork::FragmentMap map = *patchwork::findFragments(pattern);
        for (int fragment = 0; fragment < std::ssize(map.fragments); ++fragment) {
            const patchwork::Stencil stencil(map, fragment);
            benchmark::DoNotOptimize(stencil.front(picture, kSeam));
            benchmark::DoNotOptimize(stencil.contour(picture));
            benchmark::DoNotOptimize(stencil.shadow(128));
        }
        state.counters["portions"] = static_cast<double>(map.fragments.size());
    }
}
BENCHMARK(cutPatchwork)->Unit(benchmark::kMillisecond);

/// One pipe that winds through 100 x 100 pieces: 5 ms.
void relightPipes(benchmark::State& state) {
    constexpr int kSide = 100;
    pipes::PipeBoard board;
    board.cols = board.rows = kSide;
    for (int row = 0; row < kSide; ++row) {
        const bool rightward = row % 2 == 0;
        const auto add = [&](pipes::Kind kind, float angle) { board.nodes.push_back({kind, angle}); };
        add(pipes::Kind::Corner, rightward ? 270 : 0);
        for (int col = 2; col < kSide; ++col)
            add(pipes::Kind::Straight, 90);
        add(pipes::Kind::Corner, rightward ? 90 : 180);
    }
    board.enters = {{0, 0}};
    board.exits = {{kSide * (kSide - 1), 2}};
    for (auto _ : state) {
        if (!board.updateFlow())
            return state.SkipWithError("the flow does not arrive");
    }
}
BENCHMARK(relightPipes)->Unit(benchmark::kMillisecond);

/// Half of 64 x 64 cells: 20 ms.
void fillNumberGrid(benchmark::State& state) {
    Random random;
    for (auto _ : state) {
        digitz::NumberGrid grid(64, 64);
        digitz::addDigits(grid, grid.count() / 2, {.percentages = {40, 30, 30}}, random);
        state.counters["free"] = grid.countFree();
    }
}
BENCHMARK(fillNumberGrid)->Unit(benchmark::kMillisecond);

} // namespace

} // namespace tessarine::viewer
