#include "tests/support/viewer/SceneRig.h"
#include "viewer/widgets/table/GTable.h"

#include <benchmark/benchmark.h>

namespace tessarine::test {
namespace {

constexpr const char* kTable = R"(<obj id="1" type="table" w="800" h="600" rShw="30" vel="1000000000"/>)";

void fill(SceneRig& rig, std::int64_t rows) {
    auto& table = rig.object<viewer::GTable>(1);
    table.createTable(1, static_cast<int>(rows));
    for (int row = 0; row < rows; ++row)
        table.addTextCell("A line of the log, number " + std::to_string(row));
    table.state(viewer::GTable::State::Last);
    rig.step();
}

/// Up to the first frame. It is to be linear, with 100,000 rows in under a second.
void tableFill(benchmark::State& state) {
    SceneRig rig(kTable);
    for (auto _ : state)
        fill(rig, state.range(0));
}
BENCHMARK(tableFill)->Arg(10'000)->Arg(100'000)->Unit(benchmark::kMillisecond);

/// A frame with 30 rows in view is to cost the same, however many there are.
void tableFrame(benchmark::State& state) {
    SceneRig rig(kTable);
    fill(rig, state.range(0));
    for (auto _ : state)
        rig.step();
}
BENCHMARK(tableFrame)->Arg(100)->Arg(100'000)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace tessarine::test
