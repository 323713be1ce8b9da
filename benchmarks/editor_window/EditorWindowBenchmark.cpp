// What a user waits for in LevelComposer's window, painting included. The argument is the number of objects.

#include "project/model/items/Scene.h"
#include "tests/support/window/WindowRig.h"

#include <QCoreApplication>
#include <benchmark/benchmark.h>

namespace tessarine::level {

namespace {

constexpr int kObjectsPerScene = 100;
constexpr int kObjectsPerScreen = 500;

struct LargeProject : test::WindowRig {
    // The project is created while path is initialised, so it exists before the body fills it.
    explicit LargeProject(int objects) : path(createProject()) {
        generate({objects / kObjectsPerScreen, objects / kObjectsPerScene, objects});
        // Only after this does the file at path hold the generated objects, which openProject
        // reads again later.
        saveAndOpen();
        window.resize(1280, 800);
        window.show();
        // The first painting happens here and stays out of the measurement.
        QCoreApplication::processEvents();
    }

    QString path;
};

void openProject(benchmark::State& state) {
    const LargeProject rig(static_cast<int>(state.range(0)));
    for ([[maybe_unused]] auto round : state) {
        state.PauseTiming();
        rig.bench().session.closeProject();
        state.ResumeTiming();
        if (!rig.bench().session.openProject(rig.path))
            state.SkipWithError("The project did not open.");
        // Handling the waiting events inside the timed part makes the painting count.
        QCoreApplication::processEvents();
    }
}

/// One round is three steps, each of them shown.
void selectEditAndUndo(benchmark::State& state) {
    const LargeProject rig(static_cast<int>(state.range(0)));
    Project& project = rig.bench().project;
    QVector<SceneObject*> objects;
    rig.layout().getScenes().last()->collectObjects(objects);
    int next = 0;
    for ([[maybe_unused]] auto round : state) {
        // The index runs from 1 to the last and starts over, leaving out 0: with 101 objects it
        // takes 1 to 100. The scene must hold at least two objects, or the remainder would divide
        // by zero.
        SceneObject* object = objects[1 + next++ % (objects.size() - 1)];
        project.select(object);
        QCoreApplication::processEvents();
        object->changeProperty("x", "-1");
        QCoreApplication::processEvents();
        // Undoing the edit lets the next round start from the same project.
        project.undo();
        QCoreApplication::processEvents();
    }
}

// Real time also counts the waiting, which processor time would leave out.
BENCHMARK(openProject)->Arg(50'000)->Iterations(3)->UseRealTime()->Unit(benchmark::kMillisecond);
BENCHMARK(selectEditAndUndo)->Arg(5'000)->Arg(50'000)->Iterations(30)->UseRealTime()->Unit(benchmark::kMillisecond);

} // namespace

} // namespace tessarine::level
