// The asset stage of a full export, beside the least that it has to do: decode the sources and encode the pages.

#include "export/assets/state/ExportPaths.h"
#include "tests/support/exporting/AssetStage.h"

#include <QBuffer>

#include <benchmark/benchmark.h>

namespace tessarine {
namespace {

constexpr int kSpritesOnScreen = 40;

void addScreens(test::AssetStage& stage, int screens) {
    for (int screen = 0; screen < screens; ++screen) {
        QList<int> ids;
        for (int i = 0; i < kSpritesOnScreen; ++i)
            ids << stage.addImage(QString("s%1/%2.png").arg(screen).arg(i), {32 + i * 37 % 128, 32 + i * 59 % 128}, 1);
        stage.show(ids);
    }
}

void fullExport(benchmark::State& state) {
    test::AssetStage stage;
    addScreens(stage, static_cast<int>(state.range(0)) / kSpritesOnScreen);
    for (auto _ : state) {
        if (!stage.exportResources() || !stage.convertAndPack())
            state.SkipWithError(qPrintable(stage.problems()));
    }
}
BENCHMARK(fullExport)
    ->Arg(2'000)
    ->Arg(20'000)
    ->Iterations(1)
    ->MeasureProcessCPUTime()
    ->UseRealTime()
    ->Unit(benchmark::kMillisecond);

void decodeAndEncodeOnOneCore(benchmark::State& state) {
    test::AssetStage stage;
    addScreens(stage, static_cast<int>(state.range(0)) / kSpritesOnScreen);
    if (!stage.exportResources())
        return state.SkipWithError(qPrintable(stage.problems()));
    std::vector<QImage> pages;
    for (const exporting::ExportFile& file : stage.context->state.files.rows(exporting::FileKind::Texture))
        pages.emplace_back(exporting::packFilePath(stage.context->exportResourceDir, file));
    for (auto _ : state) {
        for (const level::ImageResourceInfo& image : std::as_const(stage.base.images))
            benchmark::DoNotOptimize(QImage(stage.context->resources.filePath(image.fileName())));
        for (const QImage& page : pages) {
            QBuffer encoded;
            page.save(&encoded, "png");
        }
    }
}
BENCHMARK(decodeAndEncodeOnOneCore)
    ->Arg(2'000)
    ->Iterations(1)
    ->MeasureProcessCPUTime()
    ->UseRealTime()
    ->Unit(benchmark::kMillisecond);

} // namespace
} // namespace tessarine
