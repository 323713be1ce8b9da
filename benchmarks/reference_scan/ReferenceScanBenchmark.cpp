// A project-wide reference scan is to take under 200 ms at 50,000 objects, and to grow no faster than the project.

#include "project/model/scans/ReferenceReports.h"
#include "tests/support/model/ModelRig.h"

#include <benchmark/benchmark.h>

namespace tessarine::level {
namespace {

constexpr int kScenesPerScreen = 5;
constexpr int kObjectsPerScene = 100;
constexpr int kImages = 5'000;

/// On the shipped catalogue. Every fifth object is a machine with a script.
struct LargeProject : test::ModelRig {
    explicit LargeProject(qint64 objects) {
        context.setHistory(nullptr);
        if (!sets.loadSets(prompts) || !sets.getObjectTypeInfo("machine"))
            qFatal("The shipped catalogue has no machine");
        for (qint64 scenes = 0; scenes < objects / kObjectsPerScene; ++scenes) {
            if (scenes % kScenesPerScreen == 0)
                screen = &addScreen(context.createID());
            fill(addScene(*screen, context.createID()));
        }
    }

    void fill(Scene& parent) {
        for (int count = 0; count < kObjectsPerScene; ++count) {
            const int id = context.createID();
            const Property image{"res", QString::number(id % kImages)};
            const bool scripted = count % 5 == 0;
            SceneObject& object = addObject(parent, id, scripted ? "machine" : "image", {image});
            for (int states = 0; scripted && states < 3; ++states) {
                object.addState().setAddedProperties(
                    SpecialBlock{"init", {image}}.toPairs() +
                    SpecialBlock{"set", {Property{"obj", "2"}, Property{"st", "next"}}}.toPairs());
            }
        }
    }
};

void ResourcesByPack(benchmark::State& state) {
    const LargeProject project(state.range(0));
    for (auto _ : state) {
        ResIds ids;
        PackIdMap packs;
        for (const Scene* scene : project.layout->getScenes())
            getResIdsByPack(*scene, ids, packs);
        state.counters["images"] = ids.images.list().size();
    }
}

void UsesOfAnObject(benchmark::State& state) {
    const LargeProject project(state.range(0));
    for (auto _ : state) {
        const auto lines = findReferences(*project.layout, UsageKind::Object, {2}, SharedScenes::EveryScreen);
        state.counters["lines"] = lines.value(2).size();
    }
}

void SynchroniseALayout(benchmark::State& state) {
    LargeProject project(state.range(0));
    project.addLayout("M");
    project.document.syncLayouts();
    for (auto _ : state)
        project.document.syncLayouts();
}

BENCHMARK(ResourcesByPack)->Arg(5'000)->Arg(50'000)->Unit(benchmark::kMillisecond);
BENCHMARK(UsesOfAnObject)->Arg(5'000)->Arg(50'000)->Unit(benchmark::kMillisecond);
BENCHMARK(SynchroniseALayout)->Arg(5'000)->Arg(50'000)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace tessarine::level
