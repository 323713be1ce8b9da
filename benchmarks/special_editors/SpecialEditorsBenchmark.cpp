// What a user waits for in the editors of large special objects, painting included.

#include "levelcomposer/editors/stat/ObjectStatTreeWidget.h"
#include "levelcomposer/editors/tasks/ObjectTaskorganizerPageWidget.h"
#include "levelcomposer/exchange/TaskExchange.h"
#include "project/objects/ObjectIsomap.h"
#include "tests/support/editors/EditorsRig.h"

#include <QCoreApplication>
#include <QTableView>
#include <benchmark/benchmark.h>

namespace tessarine::level {
namespace {

QString text(int number) {
    return QString::number(number);
}

SpecialData::Blocks makeBlocks(const SpecialData& data, const QString& kind, int count, const QString& nestedKind,
                               int nested, const std::function<void(SpecialBlock&, int)>& fill) {
    SpecialData::Blocks blocks(count, data.createBlock({}, kind));
    const SpecialBlock child = data.createBlock({{kind}}, nestedKind);
    for (int index = 0; index < count; ++index) {
        blocks[index].children.assign(nested, child);
        fill(blocks[index], index);
    }
    return blocks;
}

SpecialData::Blocks tasks(const SpecialData& data, int count, int firstId) {
    return makeBlocks(data, "task", count, "subt1", 1, [&](SpecialBlock& task, int index) {
        task.pairs.setValue(kEditorNameKey, "t" + text(index));
        task.pairs.setValue("id", text(firstId + index));
        task.pairs.setValue("folder", text(1000 + index % 100));
    });
}

void fillMap(SpecialData& data, int size) {
    QList<GraphNode> nodes;
    QList<GraphEdgeInfo> edges;
    QList<CrossroadInfo> crossroads;
    for (int node = 0; node < size; ++node) {
        nodes.append({"n" + text(node), static_cast<float>(node), 0});
        for (int step = 1; step <= 4; ++step)
            edges.append({node, (node + step) % size, 0, 1, "0,0,5,5,10,10"});
        if (node % 10 == 0)
            crossroads.append({node, "1,2," + text(node)});
    }
    ObjectIsomap(data).setGraph(nodes, edges);
    ObjectIsomap(data).setCrossroads(crossroads);
}

/// The editor of one object, open on data whose size is the benchmark's argument.
struct LargeEditor : test::EditorsRig {
    LargeEditor(const QString& type, benchmark::State& benchmarkState) : state(benchmarkState) {
        createSample({type});
        SpecialData& data = dataOf(type);
        const auto size = static_cast<int>(state.range(0));
        const auto nameEvent = [](SpecialBlock& event, int index) {
            event.pairs.setValue("name", "e" + text(index));
            event.pairs.setValue("folder", text(1 + index / 1000));
        };
        const auto name = [](SpecialBlock& block, int index) {
            block.pairs.setValue(kEditorNameKey, "b" + text(index));
        };
        if (type == "economics")
            data.setBlocks(makeBlocks(data, "loc_hid", size, "level", 10, name));
        else if (type == "taskorganizer")
            data.setBlocks(tasks(data, size, 0));
        else if (type == "stat")
            data.setBlocks(makeBlocks(data, "event", size, "param", 5, nameEvent));
        else
            fillMap(data, size);
        openEditor(type);
    }

    /// Times `step` and the painting after it, but not `prepare`.
    void measure(const std::function<void(int round)>& step, const std::function<void(int round)>& prepare = {}) {
        int round = 0;
        for ([[maybe_unused]] auto each : state) {
            state.PauseTiming();
            if (prepare)
                prepare(round);
            QCoreApplication::processEvents();
            state.ResumeTiming();
            step(round++);
            QCoreApplication::processEvents();
        }
    }

    benchmark::State& state;
};

void open(benchmark::State& state, const char* type) {
    LargeEditor rig(type, state);
    rig.measure([&](int) { rig.bench().objectEditors.openObjectEditor(rig.object(type)); },
                [&](int) { rig.dialog->close(); });
}

void economicsSelect(benchmark::State& state) {
    LargeEditor rig("economics", state);
    rig.measure([&](int round) { rig.list(1).setCurrentIndex(rig.list(1).model()->index(100 + round, 0)); });
}

void economicsEdit(benchmark::State& state) {
    LargeEditor rig("economics", state);
    test::selectRow(rig.list(1), "b" + text(static_cast<int>(state.range(0)) - 1));
    ExtendedPropertyBrowser& browser = rig.browser(1);
    rig.measure([&](int round) { browser.commitValue(*browser.findRow("n"), text(round + 1)); });
}

void economicsButton(benchmark::State& state, const char* button) {
    LargeEditor rig("economics", state);
    rig.measure([&](int) { rig.press(button); },
                [&](int round) {
                    rig.prompts.answers = {Answer::Yes};
                    test::selectRow(rig.list(1), "b" + text(round));
                });
    state.counters["levels"] = static_cast<double>(rig.dataOf("economics").blocks().size());
}

void economicsMove(benchmark::State& state) {
    LargeEditor rig("economics", state);
    rig.measure([&](int) { test::dragCurrentRow(rig.list(1), "b1000"); },
                [&](int round) { test::selectRow(rig.list(1), "b" + text(round)); });
}

void taskAdd(benchmark::State& state) {
    LargeEditor rig("taskorganizer", state);
    rig.measure([&](int) { rig.add(1); });
}

void taskDrop(benchmark::State& state) {
    LargeEditor rig("taskorganizer", state);
    rig.measure([&](int) { test::dragCurrentRow(rig.list(1), "1000"); },
                [&](int round) { test::selectRow(rig.list(1), "t" + text(round + 1)); });
}

void taskImport(benchmark::State& state) {
    LargeEditor rig("taskorganizer", state);
    SpecialData& data = rig.dataOf("taskorganizer");
    const auto size = static_cast<int>(state.range(0));
    exportTask(rig.bench().storage, data, tasks(data, size, size), rig.folder.path());
    rig.measure([&](int) { test::chooseFromMenu(rig.widget<ObjectTaskorganizerPageWidget>(), "import tasks"); },
                [&](int) {
                    data.setBlocks(tasks(data, size, 0));
                    rig.files.answers << rig.folder / "item.expobj";
                    test::selectRow(rig.list(1), "root");
                });
    state.counters["tasks"] = static_cast<double>(data.blocks().size());
}

void statRename(benchmark::State& state) {
    LargeEditor rig("stat", state);
    auto& tree = rig.widget<QTreeView>("projectTreeView");
    test::selectRow(tree, "e500");
    rig.measure([&](int round) { test::typeInCell(tree, tree.currentIndex(), "renamed" + text(round)); });
}

void statPaste(benchmark::State& state) {
    LargeEditor rig("stat", state);
    auto& tree = rig.widget<QTreeView>("projectTreeView");
    auto& page = rig.widget<ObjectStatTreeWidget>();
    test::selectRow(tree, "e500");
    test::chooseFromMenu(page, "Copy Item");
    rig.measure([&](int) { test::chooseFromMenu(page, "Paste Item"); }, [&](int) { test::selectRow(tree, "1"); });
    state.counters["events"] = static_cast<double>(rig.dataOf("stat").blocks().size());
}

void deleteANode(LargeEditor& rig) {
    rig.showTab("Nodes");
    auto& table = rig.widget<QTableView>();
    table.setCurrentIndex(table.model()->index(5, 0));
    rig.press("deletePushButton");
}

void mapDeleteNode(benchmark::State& state) {
    LargeEditor rig("isomap", state);
    rig.measure([&](int) { deleteANode(rig); });
}

void mapClose(benchmark::State& state) {
    LargeEditor rig("isomap", state);
    rig.measure([&](int) { rig.dialog->close(); },
                [&](int) {
                    rig.openEditor("isomap");
                    deleteANode(rig);
                });
}

void fewRounds(benchmark::internal::Benchmark* each) {
    each->Iterations(5)->Unit(benchmark::kMillisecond);
}

BENCHMARK_CAPTURE(open, economics, "economics")->Arg(2'000)->Apply(fewRounds);
BENCHMARK(economicsSelect)->Arg(2'000)->Apply(fewRounds);
BENCHMARK(economicsEdit)->Arg(200)->Arg(2'000)->Apply(fewRounds);
BENCHMARK_CAPTURE(economicsButton, add, "addLevel1PushButton")->Arg(2'000)->Apply(fewRounds);
BENCHMARK_CAPTURE(economicsButton, delete, "deleteLevel1PushButton")->Arg(2'000)->Apply(fewRounds);
BENCHMARK(economicsMove)->Arg(2'000)->Apply(fewRounds);
BENCHMARK_CAPTURE(open, tasks, "taskorganizer")->Arg(5'000)->Apply(fewRounds);
BENCHMARK(taskAdd)->Arg(5'000)->Apply(fewRounds);
BENCHMARK(taskDrop)->Arg(5'000)->Apply(fewRounds);
BENCHMARK(taskImport)->Arg(5'000)->Apply(fewRounds);
BENCHMARK_CAPTURE(open, stat, "stat")->Arg(10'000)->Apply(fewRounds);
BENCHMARK(statRename)->Arg(10'000)->Apply(fewRounds);
BENCHMARK(statPaste)->Arg(10'000)->Apply(fewRounds);
BENCHMARK_CAPTURE(open, map, "isomap")->Arg(5'000)->Apply(fewRounds);
BENCHMARK(mapDeleteNode)->Arg(5'000)->Apply(fewRounds);
BENCHMARK(mapClose)->Arg(5'000)->Apply(fewRounds);

} // namespace
} // namespace tessarine::level
