// At 50,000 objects a find is to take under 100 ms, the full analysis under 2 s and a dependency graph under 200 ms.
// Ten times the objects is to cost at most twelve times the time.

#include "levelcomposer/analysis/AnalyserLog.h"
#include "levelcomposer/analysis/ProjectAnalysis.h"
#include "levelcomposer/analysis/RadialLayout.h"
#include "levelcomposer/tree/core/TreeSearch.h"
#include "project/model/special/SpecialBlock.h"
#include "tests/support/project/TestEditor.h"

#include <benchmark/benchmark.h>

namespace tessarine::level {
namespace {

// The two divisors turn 50,000 objects into 100 screens and 500 scenes, so the project grows in
// all three counts alike.
constexpr int kObjectsPerScreen = 500;
constexpr int kObjectsPerScene = 100;
// The button's index is added to it, which gives each button a missing id of its own.
constexpr int kUnusedId = 9'000'000;

/// Every button refers to three other buttons, and to an object that does not exist.
struct LargeProject : test::TestEditor {
    explicit LargeProject(const benchmark::State& state) : TestEditor(Types::Sample) {
        const int objects = static_cast<int>(state.range(0));
        createProject();
        generate({objects / kObjectsPerScreen, objects / kObjectsPerScene, objects});
        buttons = layout().objectsOfType("button");
        for (int index = 0; index < buttons.size(); ++index) {
            PropertyList blocks = reference(kUnusedId + index);
            // Button 0 names the buttons 1 to 3, button 1 names 4 to 6 and button 2 names 7 to 9,
            // so the references branch like a tree with three children per node. The remainder
            // leads the last buttons back to the first ones. Without buttons the loop is not
            // entered, and nothing is divided by zero.
            for (int other = 1; other <= 3; ++other)
                blocks += reference(buttons[(3 * index + other) % buttons.size()]->id());
            buttons[index]->setAddedProperties(blocks);
        }
        // The tree model receives the layout last, when the references are already in place.
        project.treeModel().setupLayout(&layout());
    }

    static PropertyList reference(int id) {
        return SpecialBlock{"nst", {Property{"obj", QString::number(id)}}}.toPairs();
    }

    QVector<SceneObject*> buttons;
    // It is built on the storage before the constructor's body creates and fills the project
    // there.
    Project project{storage};
    SilentProgress progress;
};

void FindAName(benchmark::State& state) {
    LargeProject large(state);
    ItemSearchCriteria search{.text = "zzz"};
    for (auto _ : state)
        benchmark::DoNotOptimize(findItem(large.project.treeModel(), search));
}

void FindAResource(benchmark::State& state) {
    LargeProject large(state);
    // The id searched for is the missing one that button 0 refers to; the other buttons carry
    // higher numbers.
    for (auto _ : state)
        benchmark::DoNotOptimize(findResource(large.project.treeModel(), {.text = QString::number(kUnusedId)}, {}));
}

void FullAnalysis(benchmark::State& state) {
    LargeProject large(state);
    ProjectAnalysis analysis(large.project, large.progress);
    for (auto _ : state) {
        analysis.run(AnalysisChecks::all());
        // The counter is overwritten in each round, so the report shows the number of lines after
        // the last one.
        state.counters["lines"] = analysis.infoLines().size();
    }
}

void InvalidObjectIds(benchmark::State& state) {
    LargeProject large(state);
    ProjectAnalysis analysis(large.project, large.progress);
    for (auto _ : state) {
        analysis.findInvalidIds(UsageKind::Object);
        state.counters["lines"] = analysis.infoLines().size();
    }
}

void CompareWithALog(benchmark::State& state) {
    LargeProject large(state);
    ProjectAnalysis analysis(large.project, large.progress);
    analysis.run(AnalysisChecks::all());
    // The replacement works on a copy, as it changes the list in place. It also hits longer names
    // such as object10 and object123, so many lines can differ from the current ones and the
    // alignment has more to do than pair equal lines.
    const QStringList log = QStringList(analysis.infoLines()).replaceInStrings("object1", "former");
    for (auto _ : state)
        state.counters["rows"] = alignWithLog(analysis.infoLines(), log).current.size();
}

void DependencyGraph(benchmark::State& state) {
    LargeProject large(state);
    SceneObject& root = *large.buttons.first();
    for (auto _ : state) {
        // Three references per button reach 3 + 9 + 27 + 81 + 243 = 363 others within five levels,
        // given enough buttons. Collecting, laying out and the search for referrers are timed
        // together.
        const Dependencies record = collectDependencies(root, objectsInTree(large.layout()), {.depth = 5});
        layoutRadially(*buildNodes(record, large.storage.resources()).root);
        benchmark::DoNotOptimize(findReferrers(large.layout(), root.id()));
    }
}

// The sizes are a factor of ten apart, which is what the goal for growth compares.
void bothSizes(benchmark::internal::Benchmark* run) {
    run->Arg(5'000)->Arg(50'000)->Unit(benchmark::kMillisecond);
}

BENCHMARK(FindAName)->Apply(bothSizes);
BENCHMARK(FindAResource)->Apply(bothSizes);
BENCHMARK(FullAnalysis)->Apply(bothSizes);
BENCHMARK(InvalidObjectIds)->Apply(bothSizes);
BENCHMARK(CompareWithALog)->Apply(bothSizes);
BENCHMARK(DependencyGraph)->Apply(bothSizes);

} // namespace
} // namespace tessarine::level
