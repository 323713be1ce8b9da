#include "tests/support/viewer/SceneRig.h"
#include "viewer/games/puzzles/isomap/IsoGraph.h"

#include <benchmark/benchmark.h>

namespace tessarine::test {
namespace {

using viewer::formatText;

/// With 2,000 candidates it is to take 30 ms. The argument is the number of different texts.
void listStart(benchmark::State& state) {
    std::string objects = R"(<obj id="1" type="hidlst" table="2" num="40" undist="1" same_txt="1"/>
        <obj id="2" type="table" w="800" h="100" cols="40" cShw="4"/>)";
    viewer::Random random;
    for (int i = 0; i < 2000; ++i)
        objects += formatText(R"(<obj id="%d" type="hidobj" lst="1" txt="thing %d" x="%d" y="%d"/>)", 10 + i,
                              static_cast<int>(i % state.range(0)), random.below(4000), random.below(3000));
    SceneRig rig(objects);
    rig.log.on = false;
    for (auto _ : state)
        rig.object(1).start();
}
BENCHMARK(listStart)->Arg(100)->Arg(2000)->Unit(benchmark::kMillisecond);

/// A square of nodes whose opposite sides are joined, each with an edge to its four neighbours.
std::string roads(int side) {
    constexpr int kSpacing = 100;
    std::string text;
    viewer::Random random;
    for (int node = 0; node < side * side; ++node) {
        const int column = node % side;
        const int row = node / side;
        text += formatText(R"(<node x="%d" y="%d"/>)", column * kSpacing, row * kSpacing);
        for (const auto& [across, down] : {std::pair{1, 0}, {side - 1, 0}, {0, 1}, {0, side - 1}})
            text += formatText(R"(<edge n1="%d" n2="%d" weight="%d"/>)", node,
                               (row + down) % side * side + (column + across) % side, 1 + random.below(9));
    }
    return text;
}

/// To the farthest of 10,000 nodes with 40,000 edges it is to take 3 ms.
void findPath(benchmark::State& state) {
    viewer::GData map;
    if (!map.loadFromString("<obj>" + roads(100) + "</obj>"))
        return state.SkipWithError("the map does not load");
    const viewer::isomap::IsoGraph graph(map);
    for (auto _ : state)
        benchmark::DoNotOptimize(graph.findPath(0, 5050, {}));
}
BENCHMARK(findPath)->Unit(benchmark::kMillisecond);

/// 200 movers that walk, and look out for each other and for partners, are to take 2 ms.
void moverTick(benchmark::State& state) {
    constexpr int kMovers = 200;
    std::string movers;
    for (int i = 0; i < kMovers; ++i)
        movers += formatText(
            R"(<obj id="%d" type="isomover" start="%d" finish="%d" vel_max="1" stopradius="30" res0="1"><act mtype="5"/></obj>)",
            10 + i, 2 * i, (2 * i + 210) % 400);
    SceneRig rig(R"(<obj id="1" type="isomap">)" + roads(20) + movers + "</obj>");
    for (int i = 0; i < kMovers; ++i)
        rig.object(10 + i).state("move");
    for (auto _ : state)
        rig.object(1).timer(16);
}
BENCHMARK(moverTick)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace tessarine::test
