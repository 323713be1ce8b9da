// A drag should repaint a scene of 2,000 objects in under 16 ms with the render cache on.

#include "levelcomposer/properties/ProjectPropertyBrowser.h"
#include "levelcomposer/sceneview/RenderWidget.h"
#include "levelcomposer/sceneview/SceneView.h"
#include "tests/support/panels/PanelRig.h"

#include <QApplication>
#include <benchmark/benchmark.h>

namespace tessarine::level {
namespace {

constexpr int kObjects = 2000;

/// One step of the mouse, with the repaint of the view, its rulers and the property panel.
void dragAnObject(benchmark::State& state) {
    test::PanelRig rig;
    rig.options.drawGrid = true;
    rig.options.turboRender = state.range(0) != 0;
    for (int i = 0; i < kObjects; ++i)
        rig.addImage(*rig.scene, 10 + i, 50 + i * 37 % 920, 25 + i * 53 % 620, 5 + i % 2);
    SceneObject& dragged = *rig.scene->child(kObjects / 2);
    dragged.setY(740);

    SceneView view(rig.panels, rig.editors);
    ProjectPropertyBrowser panel(rig.panels, rig.editors);
    panel.setOwner(&dragged);
    view.resize(1280, 860);
    view.show();
    panel.show();
    RenderWidget& canvas = view.state().canvas;
    QApplication::processEvents();
    const QPoint start = canvas.viewMatrix().map(QPointF(dragged.getX(), dragged.getY())).toPoint();
    test::sendMouse(canvas, QEvent::MouseButtonPress, start);
    QApplication::processEvents();

    int step = 0;
    for ([[maybe_unused]] const auto iteration : state) {
        test::sendMouse(canvas, QEvent::MouseMove, start - QPoint(0, 4 + ++step % 400));
        QApplication::processEvents();
    }
    if (dragged.getY() >= 740)
        state.SkipWithError("The object was not dragged");
}

BENCHMARK(dragAnObject)->ArgName("cache")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace tessarine::level
