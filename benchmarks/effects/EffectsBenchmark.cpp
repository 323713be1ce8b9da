#include "tests/support/media/RecordingFonts.h"
#include "tests/support/media/TestFiles.h"
#include "tests/support/viewer/SceneRig.h"
#include "viewer/media/render/IdleRenderDevice.h"
#include "viewer/widgets/effects/smoke/SmokeSolver.h"
#include "viewer/widgets/motion/flyer/GFlyer.h"

#include <benchmark/benchmark.h>

namespace tessarine::viewer {
namespace {

/// Updating and batching 10,000 live particles. The goal is under 1 ms.
void particles(benchmark::State& state) {
    test::RecordingHost host;
    test::ManualGameClock clock;
    IdleRenderDevice device;
    IGRender render(device);
    render.init(800, 600);
    const GameConfig config;
    GRes resources;
    IGResImg images(resources, render, config);
    test::RecordingFonts fonts(render);
    Engine engine(host, clock, config, resources, images, fonts);

    const auto element = std::make_shared<GData>();
    (void)element->loadFromString(R"(<obj x="400" y="300" num="10000" tot="-1" nms="0.0001" fy="2" fc="1"/>)");
    element->setValueInt("res", images.addImage(test::filledBitmap(8, 8, kWhite), 4, 4));
    GFlyer& flyer = engine.create<GFlyer>(element);
    flyer.init();
    flyer.timer(16);
    for (auto _ : state) {
        flyer.timer(16);
        render.startFrame();
        flyer.draw(render);
        render.endFrame();
    }
    state.counters["quads"] = render.statistics().lastQuads;
}
BENCHMARK(particles)->Unit(benchmark::kMillisecond);

/// One step of the default grid, all of it in motion, with one emitter. The goal is under 2 ms.
void smokeStep(benchmark::State& state) {
    SmokeSolver solver;
    const auto step = [&] {
        solver.emit({35, 60});
        solver.step(0.016F);
    };
    for (int i = 0; i < 100; ++i)
        step();
    for (auto _ : state)
        step();
}
BENCHMARK(smokeStep)->Unit(benchmark::kMillisecond);

/// One stroke on a square image of that side. It must cost the same on each.
void eraserStroke(benchmark::State& state) {
    const int side = static_cast<int>(state.range(0));
    test::SceneRig rig;
    rig.media.addImage(1, side, side, {.px = side / 2, .py = side / 2});
    rig.load(R"(<obj id="1" type="eraser" res="1" x="400" y="300"/>)");
    for (auto _ : state)
        rig.click(400, 300);
}
BENCHMARK(eraserStroke)->Arg(128)->Arg(2048)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace tessarine::viewer
