#include "tests/support/viewer/SceneRig.h"

#include <benchmark/benchmark.h>

namespace tessarine::test {
namespace {

std::string movingMachines(std::int64_t count) {
    std::string objects;
    for (std::int64_t id = 1; id <= count; ++id) {
        objects += R"(<obj id=")" + std::to_string(id) + R"(" type="machine" x="5" y="7" w="32" h="32">
            <st id="out"><move dx="300" dy="200" al="0.5" tm="1000000000" go="out"/></st></obj>)";
    }
    return objects;
}

/// One tick of machines that each run a move. The goal for 10,000 is under 1 ms.
void machineTick(benchmark::State& state) {
    SceneRig rig(movingMachines(state.range(0)));
    for (auto _ : state)
        rig.game().update(GameRig::kFrameMs);
}
BENCHMARK(machineTick)->Arg(1'000)->Arg(10'000)->Unit(benchmark::kMillisecond);

/// From the project file to the first frame, with closing the last run. Ten times the objects may cost twelve times.
void gameLoad(benchmark::State& state) {
    SceneRig rig(movingMachines(state.range(0)));
    rig.log.on = false;
    for (auto _ : state)
        rig.start();
}
BENCHMARK(gameLoad)->Arg(1'000)->Arg(10'000)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace tessarine::test
