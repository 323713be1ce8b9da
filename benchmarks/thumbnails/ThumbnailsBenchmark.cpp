#include "assetcomposer/views/viewer/TImageViewer.h"
#include "tests/support/assets/AssetProject.h"

#include <benchmark/benchmark.h>

namespace tessarine::assets {
namespace {

/// From choosing a folder to its first painting, which must not wait for any thumbnail.
void showFolder(benchmark::State& state) {
    test::AssetProject assets;
    const QString picture = assets.picture("any.png", {256, 256});
    for (int number = 0; number < state.range(0); ++number)
        assets.base().addImage({picture, QString("%1.png").arg(number)});
    TImageViewerScrollArea area;
    area.resize(1000, 800);
    area.show();

    for ([[maybe_unused]] auto _ : state) {
        area.viewer().ShowDirectory(assets.base());
        benchmark::DoNotOptimize(area.grab());
    }
}
BENCHMARK(showFolder)->Arg(100)->Arg(1000)->Iterations(50)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace tessarine::assets
