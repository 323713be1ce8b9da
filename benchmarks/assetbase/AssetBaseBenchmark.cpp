/*
 * Times the opening and saving of a project whose base holds many images, and the adding of 1,000
 * sprite files to it. The large base is made by cloning one image's XML node, the sprites by
 * writing one encoded picture under many names. Both are prepared before the timed loops begin.
 * Plain decoding and encoding of the same sprites serves as the yardstick for adding them.
 */
#include "tests/support/assets/AssetProject.h"

#include <QBuffer>
#include <benchmark/benchmark.h>

#include <random>

namespace tessarine::assets {
namespace {

constexpr int kAddedImages = 1'000;

/// Gives the base that many images, all in one folder and out of order. Neither opening nor saving reads their files.
void fillBase(test::AssetProject& rig, int count) {
    const XmlElement& pattern = rig.base().addFolder("ui")->addImage(rig.picture("a.png"))->node();
    // The fixed seed gives the same names in the same order on every run, so results can be
    // compared.
    std::mt19937 random(1);
    // Counting starts at 1 because the pattern itself is the first image.
    for (int index = 1; index < count; ++index) {
        XmlElement& image = pattern.parent()->append(pattern.clone());
        const QString name = "image_" + QString::number(random());
        // A clone carries the pattern's id, so it needs a new one.
        image.setAttribute("id", rig.base().nextId());
        image.setAttribute("nm", name);
        image.setAttribute("src", name + ".png");
    }
    rig.reopen();
}

/// Sprites of 128 x 128 pixels with a transparent margin, so that each is cropped and written anew.
QStringList writeSprites(const test::AssetProject& rig) {
    constexpr int kSide = 128;
    constexpr int kMargin = 2;
    QImage sprite(kSide, kSide, QImage::Format_ARGB32);
    sprite.fill(Qt::transparent);
    std::mt19937 random(1);
    // The loops leave a border of 2 transparent pixels around 124 x 124 opaque ones. The random
    // blue part keeps the PNG from shrinking to almost nothing.
    for (int y = kMargin; y < kSide - kMargin; ++y) {
        for (int x = kMargin; x < kSide - kMargin; ++x)
            sprite.setPixel(x, y, qRgb(x, y, static_cast<int>(random() % 16)));
    }
    QBuffer encoded;
    sprite.save(&encoded, "png");
    QStringList files;
    for (int index = 0; index < kAddedImages; ++index)
        files << rig.artFile(QString("sprite_%1.png").arg(index), encoded.data());
    return files;
}

void openProject(benchmark::State& state) {
    test::AssetProject rig;
    fillBase(rig, static_cast<int>(state.range(0)));
    // The rig's own project is closed first, so that it is not open beside those that the loop
    // opens.
    rig.project.reset();
    for (auto _ : state) {
        TProject project(rig.context);
        benchmark::DoNotOptimize(project.open(rig.folder / "project"));
    }
}

void saveBase(benchmark::State& state) {
    test::AssetProject rig;
    fillBase(rig, static_cast<int>(state.range(0)));
    for (auto _ : state)
        rig.project->saveBases();
}

void addImages(benchmark::State& state) {
    test::AssetProject rig;
    const QStringList files = writeSprites(rig);
    // Each round adds to a new folder, named 1, 2, 3 and so on; the base therefore grows by 1,000
    // images per round.
    int run = 0;
    for (auto _ : state)
        rig.adder.addImages(*rig.base().addFolder(QString::number(++run)), files);
}

/// What `addImages` is measured against.
void decodeAndEncodeImages(benchmark::State& state) {
    const test::AssetProject rig;
    const QStringList files = writeSprites(rig);
    for (auto _ : state) {
        for (const QString& file : files) {
            QBuffer encoded;
            // The result stays in memory, so no writing of files is included.
            QImage(file).save(&encoded, "png");
        }
    }
}

BENCHMARK(openProject)->Arg(1'000)->Arg(10'000)->Unit(benchmark::kMillisecond);
BENCHMARK(saveBase)->Arg(1'000)->Arg(10'000)->Unit(benchmark::kMillisecond);
BENCHMARK(addImages)->Unit(benchmark::kMillisecond);
BENCHMARK(decodeAndEncodeImages)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace tessarine::assets
