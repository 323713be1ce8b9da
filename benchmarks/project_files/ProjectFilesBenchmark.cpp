// Opening and saving a large project, beside a bare copy of its files through Qt's XML reader and writer.
// The first argument is the number of objects, the second the save mode.

#include "tests/support/project/TestEditor.h"

#include <QDirIterator>
#include <QXmlStreamReader>
#include <benchmark/benchmark.h>

#include <sys/resource.h>

namespace tessarine::level {
namespace {

constexpr int kObjectsInAScene = 100;
constexpr int kScenesOnAScreen = 5;

struct GeneratedProject : test::TestEditor {
    explicit GeneratedProject(const benchmark::State& state) : path(createProject()) {
        const int objects = static_cast<int>(state.range(0));
        const int scenes = objects / kObjectsInAScene;
        generate({scenes / kScenesOnAScreen, scenes, objects});
        const auto mode = static_cast<SaveMode>(state.range(1));
        require(storage.saveProject(path, mode));
        storage.closeProject();
    }

    void require(bool done) const {
        if (!done)
            qFatal("%s", qUtf8Printable(prompts.texts().join('\n')));
    }
    void open() { require(storage.openProject(path, {.forExportProgram = true})); }

    QString path;
};

void bareXmlCopy(benchmark::State& state) {
    const GeneratedProject project(state);
    for ([[maybe_unused]] auto round : state) {
        for (QDirIterator files(project.folder / "Game", {"*.ridova", "*.xml", "*.screen", "*.scene", "*.vova"},
                                QDir::Files, QDirIterator::Subdirectories);
             files.hasNext();) {
            QFile source(files.next());
            QFile copy(project.folder / "copy");
            project.require(source.open(QIODevice::ReadOnly) && copy.open(QIODevice::WriteOnly));
            QXmlStreamReader reader(&source);
            QXmlStreamWriter writer(&copy);
            while (reader.readNext() != QXmlStreamReader::Invalid)
                writer.writeCurrentToken(reader);
        }
    }
}

void openAndSave(benchmark::State& state) {
    GeneratedProject project(state);
    for ([[maybe_unused]] auto round : state) {
        project.open();
        for (Scene* scene : project.layout().getScenes())
            scene->setX(scene->getX() + 1);
        project.require(project.storage.saveProject());
        state.PauseTiming();
        project.storage.closeProject();
        state.ResumeTiming();
    }
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    state.counters["peak_MiB"] = static_cast<double>(usage.ru_maxrss) / 1024;
}

void saveAfterOneEdit(benchmark::State& state) {
    GeneratedProject project(state);
    project.open();
    SceneObject& object = *project.layout().getScenes().first()->child(0);
    for ([[maybe_unused]] auto round : state) {
        object.setX(object.getX() + 1);
        project.require(project.storage.saveProject());
    }
}

BENCHMARK(bareXmlCopy)->ArgsProduct({{50'000}, {0, 3}})->Unit(benchmark::kMillisecond)->Iterations(3)->UseRealTime();
BENCHMARK(openAndSave)
    ->ArgsProduct({{5'000, 50'000}, {0, 3}})
    ->Unit(benchmark::kMillisecond)
    ->Iterations(3)
    ->UseRealTime();
BENCHMARK(saveAfterOneEdit)->Args({50'000, 3})->Unit(benchmark::kMillisecond)->Iterations(3)->UseRealTime();

} // namespace
} // namespace tessarine::level
