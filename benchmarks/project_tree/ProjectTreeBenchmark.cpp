// Selecting, editing, adding, deleting and undoing one object are each to take under 50 ms at 50,000 objects, and not
// to grow with the project. Each is measured with the tree, the property panel and the scene view shown and repainted.

#include "levelcomposer/properties/ObjectEditorDialogs.h"
#include "levelcomposer/properties/ProjectPropertyBrowser.h"
#include "levelcomposer/sceneview/SceneView.h"
#include "levelcomposer/tree/ProjectPanelHost.h"
#include "levelcomposer/tree/TreeActions.h"
#include "tests/support/tree/TreeRig.h"

#include <QApplication>
#include <QHBoxLayout>
#include <benchmark/benchmark.h>

namespace tessarine::level {
namespace {

constexpr int kObjectsPerScreen = 500;
constexpr int kObjectsPerScene = 100;

struct Host : ProjectPanelHost {
    using ProjectPanelHost::ProjectPanelHost;
    void saveProject() override {}
    void runViewer() override {}
    void runAssetComposer(int) override {}
    void runTextComposer(int) override {}
    void updateResources() override {}
    void updateTexts() override {}
    void sendUpdateAlwaysOneFlag(const QString&) override {}
    QString importHiddenConfig() override { return {}; }
};

struct Editor : test::TreeRig {
    explicit Editor(int objects) : TreeRig("Ann", Types::Shipped) {
        path = createProject();
        generate({objects / kObjectsPerScreen, objects / kObjectsPerScene, objects});
        if (!storage.saveProject() || !storage.openProject(path))
            qFatal("The generated project does not open");
        host.connectPanels({tree, panel, editors, scene});
        auto* row = new QHBoxLayout(&window);
        for (QWidget* widget : std::initializer_list<QWidget*>{&tree, &scene, &panel})
            row->addWidget(widget);
        window.resize(1280, 800);
        window.show();
    }

    /// In the last scene, which any search reaches last.
    SceneObject& object(int row) { return *layout().getScenes().last()->child(0)->child(row); }

    QString path;
    QWidget window;
    ProjectTreeView tree{commands};
    TreeActions actions{commands, tree};
    Host host{project};
    LoadedResources resources{storage.resources()};
    PanelContext context{document, settings.editor, resources, host};
    ObjectEditorDialogs editors{context, &window};
    ProjectPropertyBrowser panel{context, editors};
    SceneView scene{context, editors};
};

using Step = void (*)(Editor&);

/// Only `measured` is timed; `before` and `after` leave the project as it was.
void measure(benchmark::State& state, Step before, Step measured, Step after) {
    Editor editor(static_cast<int>(state.range(0)));
    const auto play = [&](Step step) {
        step(editor);
        QApplication::processEvents();
    };
    for (auto _ : state) {
        state.PauseTiming();
        play(before);
        state.ResumeTiming();
        play(measured);
        state.PauseTiming();
        play(after);
        state.ResumeTiming();
    }
}

void nothing(Editor&) {}

void select(Editor& editor) {
    editor.project.select(&editor.object(3));
}

void selectOther(Editor& editor) {
    editor.project.select(&editor.object(0));
}

void edit(Editor& editor) {
    editor.object(3).changeProperty("x", "123");
}

void add(Editor& editor) {
    editor.commands.run(TreeCommand::NewSceneObjectAfterItem);
}

void remove(Editor& editor) {
    editor.prompts.answers = {Answer::Yes};
    editor.commands.run(TreeCommand::Delete);
}

void selectAndRemove(Editor& editor) {
    select(editor);
    remove(editor);
}

void undo(Editor& editor) {
    if (!editor.project.undo())
        qFatal("Nothing to undo");
}

void open(Editor& editor) {
    if (!editor.storage.openProject(editor.path))
        qFatal("The generated project does not open");
}

void sizes(benchmark::internal::Benchmark* run) {
    run->Arg(5'000)->Arg(50'000)->Unit(benchmark::kMillisecond);
}

BENCHMARK_CAPTURE(measure, Open, nothing, open, nothing)->Apply(sizes)->Iterations(2);
BENCHMARK_CAPTURE(measure, Select, selectOther, select, nothing)->Apply(sizes)->Iterations(30);
BENCHMARK_CAPTURE(measure, Edit, select, edit, undo)->Apply(sizes)->Iterations(30);
BENCHMARK_CAPTURE(measure, Add, select, add, undo)->Apply(sizes)->Iterations(30);
BENCHMARK_CAPTURE(measure, Delete, select, remove, undo)->Apply(sizes)->Iterations(30);
BENCHMARK_CAPTURE(measure, Undo, selectAndRemove, undo, nothing)->Apply(sizes)->Iterations(30);

} // namespace
} // namespace tessarine::level
