// A full export, beside the bare work that it cannot avoid: decoding the sprites and encoding the pages on one core.
// The argument is the number of sprites; forty share a screen.

#include "tests/support/exporting/AssetStage.h"

#include "common/desktop/Memory.h"
#include "common/formats/xml/XmlText.h"
#include "export/pipeline/ExportRun.h"

#include <QBuffer>
#include <QDirIterator>
#include <benchmark/benchmark.h>

#include <sys/resource.h>

namespace tessarine::exporting {
namespace {

constexpr int kSpritesOnAScreen = 40;

struct SpriteProject : test::TestEditor {
    explicit SpriteProject(int sprites) : TestEditor(Types::Sample) {
        // As the Export program does.
        keepFreedMemory(64);
        createProject();
        addSystemImage();
        settings.editor.exportHelperPath = folder / "cache";
        level::ProjectResources& resources = storage.resources();
        // The base is edited as one tree in memory and written once, after the loop. Until the
        // reload at the end, the storage knows none of the new ids, though the scene objects
        // already refer to them.
        const auto base = *readXmlFile(resources.resourceBaseFile());
        int id = resources.base.maxIntId;
        level::Scene* scene = nullptr;
        for (int i = 0; i < sprites; ++i) {
            level::ImageResourceInfo image;
            image.name = QString("sprite%1").arg(++id);
            image.src = image.name + ".png";
            // The steps 37 and 53 share no factor with 160, so each side takes every length from
            // 32 to 191 and the pair repeats only after 160 sprites. Sprite 5 is 32 + 185 % 160 =
            // 57 wide and 32 + 265 % 160 = 137 high.
            image.cw = 32 + i * 37 % 160;
            image.ch = 32 + i * 53 % 160;
            sources << resources.filePath(image.fileName());
            require(test::patternPicture({image.cw, image.ch}, i).save(sources.last()));
            image.writeXml(base->ensureChild("images"), id, id);
            // Sprites 0, 40, 80 and so on open a new screen, so 2,000 sprites make 50. Sprite 0
            // does so too, which is why the scene is set before its first use.
            if (i % kSpritesOnAScreen == 0)
                scene = &addScene(addScreen("screen"), "scene");
            addObject(*scene, "image", image.name).setPropertyValueSilently("res", QString::number(id));
        }
        base->setAttribute("max_int_id", id);
        require(writeFile(resources.resourceBaseFile(), toXml(*base)).ok());
        require(resources.loadResourceBase(prompts, level::ProjectResources::Reload::Always));
    }

    // qFatal ends the program, so no time is reported for a project that is only half built or
    // exported. The collected prompts and message boxes tell the reason.
    void require(bool done) const {
        if (!done)
            qFatal("Not done: %s", qUtf8Printable((prompts.texts() + host.boxes.texts()).join('\n')));
    }

    /// Gives the folder of the pages.
    QString exportAll(ExportSettings settings = {}) {
        clock.sleep(1000);
        host.boxes.answers = {Answer::Ignore};
        // The settings are a copy. Root and layouts are overwritten here, while the texture
        // options of exportAsBc3 pass through unchanged.
        settings.exportRoot = folder / "out";
        settings.checkedLayoutNames = QStringList{layout().getName()};
        ExportRun run(storage, host, settings, RunKind::Program);
        require(run.exportProject());
        return run.exportFolder() + "common/imgs";
    }

    QStringList sources;
    test::RecordingExportHost host;
};

// One export before the loop supplies the pages.
void decodeAndEncode(benchmark::State& state) {
    SpriteProject project(static_cast<int>(state.range(0)));
    const QString pages = project.exportAll();
    for ([[maybe_unused]] auto round : state) {
        for (const QString& source : project.sources)
            project.require(!QImage(source).isNull());
        for (QDirIterator files(pages, {"*.png"}, QDir::Files); files.hasNext();) {
            // Reading a page back is no part of the bare work, so only its encoding into memory is
            // timed.
            state.PauseTiming();
            const QImage page(files.next());
            state.ResumeTiming();
            QBuffer encoded;
            project.require(page.save(&encoded, "png"));
        }
    }
}

void fullExport(benchmark::State& state) {
    SpriteProject project(static_cast<int>(state.range(0)));
    for ([[maybe_unused]] auto round : state)
        project.exportAll();
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    // Linux gives ru_maxrss in KiB. It is the peak of the whole process and never falls, so it
    // also covers the setup and whatever ran earlier.
    state.counters["peak_MiB"] = static_cast<double>(usage.ru_maxrss) / 1024;
}

/// The textures for Linux, by the encoder that ships.
void exportAsBc3(benchmark::State& state) {
    SpriteProject project(static_cast<int>(state.range(0)));
    for ([[maybe_unused]] auto round : state) {
        project.exportAll({.platformTypeId = platform::kLinux,
                           .textureQuality = kMediumQuality,
                           .textureOptimization = kOptimizeForSpeed,
                           .convertToPvr = true});
    }
}

BENCHMARK(decodeAndEncode)
    ->Arg(2'000)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(1)
    ->MeasureProcessCPUTime()
    ->UseRealTime();
// The CPU time is that of all threads, so its ratio to the real time shows how many cores were
// kept busy.
BENCHMARK(fullExport)
    ->Arg(200)
    ->Arg(2'000)
    ->Arg(20'000)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(1)
    ->MeasureProcessCPUTime()
    ->UseRealTime();
BENCHMARK(exportAsBc3)->Arg(2'000)->Unit(benchmark::kMillisecond)->Iterations(1)->UseRealTime();

} // namespace
} // namespace tessarine::exporting
