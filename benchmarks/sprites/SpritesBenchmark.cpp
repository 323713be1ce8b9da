// 10,000 turning 32 x 32 alpha sprites from one atlas at 1024 x 768.
// Goals: a frame as fast as bare OpenGL; batching alone under 1.5 ms, without allocations.

#include "benchmarks/main/CountedAllocations.h"
#include "benchmarks/sprites/BareSprites.h"
#include "tests/support/opengl/OffscreenGl.h"
#include "viewer/base/Random.h"
#include "viewer/media/GameConfig.h"
#include "viewer/media/images/IGResImg.h"
#include "viewer/media/render/IdleRenderDevice.h"
#include "viewer/media/render/StillFrames.h"
#include "viewer/media/resources/GRes.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

#include <SDL.h>

namespace tessarine::viewer {
namespace {

constexpr int kWidth = 1024;
constexpr int kHeight = 768;
constexpr int kSprites = 10'000;

Bitmap spritePixels() {
    return test::filledBitmap(32, 32, {200, 120, 40, 160});
}

class Swarm {
public:
    explicit Swarm(IGRender& render) : m_render(render) {
        render.init(kWidth, kHeight);
        Random random;
        for (int i = 0; i < kSprites; ++i)
            m_sprites.push_back({{random.unit() * kWidth, random.unit() * kHeight}, random.unit() * 360});
    }

    void frame() {
        m_render.startFrame();
        for (auto& [position, angle] : m_sprites) {
            m_render.pushMatrix();
            m_render.translate(position.x, position.y);
            m_render.rotate(angle = angle >= 360 ? 1 : angle + 1);
            m_images.draw(m_clip, 0, m_render);
            m_render.popMatrix();
        }
        m_render.endFrame();
    }

private:
    IGRender& m_render;
    GRes m_res;
    IGResImg m_images{m_res, m_render, GameConfig()};
    int m_clip = m_images.addImage(spritePixels(), 16, 16);
    std::vector<std::pair<GVec2f, float>> m_sprites;
};

void updateAndBatching(benchmark::State& state) {
    IdleRenderDevice device;
    StillFrames frames(device);
    IGRender render(frames);
    Swarm swarm(render);
    // Two frames are kept, each as long as it has to be.
    for (int i = 0; i < 3; ++i)
        swarm.frame();
    std::size_t allocated = 0;
    for (auto _ : state) {
        const std::size_t before = allocations;
        swarm.frame();
        allocated += allocations - before;
    }
    state.counters["allocations"] = static_cast<double>(allocated);
}

/// The two take turns, so that a busy machine slows both alike.
void frameAgainstBareOpenGl(benchmark::State& state) {
    test::isolateProcess();
    test::OffscreenGl gl(kWidth, kHeight);
    SDL_Window* const window = SDL_GL_GetCurrentWindow();
    const SDL_GLContext context = SDL_GL_GetCurrentContext();
    Swarm swarm(gl.render);
    BareSprites bareSprites(kWidth, kHeight, kSprites);

    using Seconds = std::chrono::duration<double>;
    const auto timeOf = [](auto& sprites) {
        const auto start = std::chrono::steady_clock::now();
        sprites.frame();
        // A window that is on no screen does not wait for its pixels.
        glFinish();
        return Seconds(std::chrono::steady_clock::now() - start).count();
    };
    std::vector<double> ours;
    std::vector<double> bare;
    for (auto _ : state) {
        bareSprites.makeCurrent();
        bare.push_back(timeOf(bareSprites));
        SDL_GL_MakeCurrent(window, context);
        ours.push_back(timeOf(swarm));
        state.SetIterationTime(ours.back());
    }
    const auto median = [](std::vector<double>& times) {
        std::ranges::nth_element(times, times.begin() + std::ssize(times) / 2);
        return times[times.size() / 2];
    };
    state.counters["times_bare"] = median(ours) / median(bare);
}

/// As a game shows them, with no wait for the pixels. `love benchmarks/sprites/love` prints the same figure for LÖVE.
void framesInARow(benchmark::State& state) {
    test::isolateProcess();
    test::OffscreenGl gl(kWidth, kHeight);
    Swarm swarm(gl.render);
    for (auto _ : state) {
        swarm.frame();
        SDL_GL_SwapWindow(SDL_GL_GetCurrentWindow());
    }
}

BENCHMARK(updateAndBatching)->Unit(benchmark::kMillisecond);
BENCHMARK(frameAgainstBareOpenGl)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(200);
BENCHMARK(framesInARow)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(300);

} // namespace
} // namespace tessarine::viewer
