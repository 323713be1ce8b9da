/*
 * Advances a smoke simulation and lets brushes write into it. A step diffuses the fields, applies
 * the forces and then carries the fields along the flow, each part working on what the one before
 * left. Brushes go through sweep(), which turns a stroke into stamps that add to the flow and, for
 * smoke, to ink and heat. Ink alone decides what is seen, through alphaAt(); heat and pressure act
 * by way of the flow.
 */
#include "viewer/widgets/effects/smoke/SmokeSolver.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

/// Beyond these a step would stall the game.
constexpr int kLongestSide = 512;
constexpr int kMostDiffusionIterations = 64;
// Leaves 4 iterations for the largest grid, 512 by 512. A grid of 100 by 100 would be allowed 104,
// so there the limit of 64 decides.
constexpr int kMostDiffusedCells = 4 * kLongestSide * kLongestSide;

constexpr float kReferenceWidth = 100;
constexpr float kSweepStep = 0.025F;
// With the step of 0.025, 41 stamps include both ends of a stroke: the last one is at 40 * 0.025 =
// 1.
constexpr int kSweepStamps = 41;
constexpr float kSampleAmount = 0.0000625F;

/// A point of the round brush, and the push that it gives.
struct BrushSample {
    GVec2f offset;
    float push;
};

// Samples a disc with a radius of one cell. The push is strongest near the centre and fades toward
// the rim; it is negative, which means upward. At a distance of 0.5 it is 0.5 * -0.6 * 0.0000625 =
// -0.00001875.
std::vector<BrushSample> makeBrush() {
    constexpr float kSpacing = 0.05F;
    constexpr float kPush = -0.6F;
    std::vector<BrushSample> samples;
    for (float a = -1; a < 1; a += kSpacing) {
        for (float b = -1; b < 1; b += kSpacing) {
            if (const float distance = GVec2f{a, b}.length(); distance < 1)
                samples.push_back({{a, b}, (1 - (distance == 0 ? kSpacing : distance)) * kPush * kSampleAmount});
        }
    }
    return samples;
}

void addScaled(FluidGrid::Field& field, const FluidGrid::Field& other, float factor) {
    for (std::size_t cell = 0; cell < field.size(); ++cell)
        field[cell] += factor * other[cell];
}

} // namespace

float SmokeSettings::Friction::applied(float x, float dt) const {
    return std::max(x - dt * (a * x * x + b * x + c), 0.0F);
}

SmokeSettings SmokeSettings::read(const GData& element) {
    SmokeSettings s;
    for (const auto& [key, side] : {std::pair{"w", &s.width}, {"h", &s.height}}) {
        // A size below 2 leaves the default, because FluidGrid needs at least 2 cells a side.
        if (const int given = element.getInt(key); given >= 2)
            *side = std::min(given, kLongestSide);
    }
    // Must follow the sizes, since the number of cells limits the iterations.
    s.diffusionIterations = std::min({element.getInt("di", s.diffusionIterations), kMostDiffusionIterations,
                                      kMostDiffusedCells / (s.width * s.height)});
    const std::pair<const char*, float*> numbers[]{{"vd", &s.velocityDiffusion},
                                                   {"pd", &s.pressureDiffusion},
                                                   {"hd", &s.heatDiffusion},
                                                   {"id", &s.inkDiffusion},
                                                   {"vfa", &s.velocityFriction.a},
                                                   {"vfb", &s.velocityFriction.b},
                                                   {"vfc", &s.velocityFriction.c},
                                                   {"hfa", &s.heatFriction.a},
                                                   {"hfb", &s.heatFriction.b},
                                                   {"hfc", &s.heatFriction.c},
                                                   {"vort", &s.vorticity},
                                                   {"pacc", &s.pressureAcceleration},
                                                   {"ih", &s.inkForce},
                                                   {"hf", &s.heatForce},
                                                   {"ia", &s.inkAdvection},
                                                   {"va", &s.velocityAdvection},
                                                   {"padv", &s.pressureAdvection},
                                                   {"ha", &s.heatAdvection}};
    for (const auto& [key, value] : numbers)
        *value = element.getFloat(key, *value);
    return s;
}

// The grid comes before the fields that it makes. Pressure starts at 1 everywhere, and such an
// even field pushes nothing.
SmokeSolver::SmokeSolver(const SmokeSettings& settings)
    : m_settings(settings), m_grid(settings.width, settings.height), m_flow{m_grid.makeField(), m_grid.makeField()},
      m_pressure(m_grid.makeField(1)), m_ink(m_grid.makeField()), m_heat(m_grid.makeField()) {}

void SmokeSolver::step(float seconds) {
    diffuse(seconds);
    applyForces(seconds);
    advect(seconds);
}

void SmokeSolver::diffuse(float dt) {
    const std::pair<FluidGrid::Field*, float> fields[]{{&m_flow.u, m_settings.velocityDiffusion},
                                                       {&m_flow.v, m_settings.velocityDiffusion},
                                                       {&m_pressure, m_settings.pressureDiffusion},
                                                       {&m_heat, m_settings.heatDiffusion},
                                                       {&m_ink, m_settings.inkDiffusion}};
    const int iterations = m_settings.diffusionIterations;
    for (const auto& [field, strength] : fields) {
        // The strength is divided among the iterations, which keeps the rate of each low: 1 over 4
        // iterations with dt = 0.02 gives 0.005. With 0 iterations the body, and so the division,
        // is not reached.
        for (int i = 0; i < iterations && strength != 0; ++i)
            m_grid.diffuse(*field, dt * (strength / static_cast<float>(iterations)));
    }
}

void SmokeSolver::applyForces(float dt) {
    if (m_settings.inkForce != 0)
        addScaled(m_flow.v, m_ink, dt * m_settings.inkForce);
    if (m_settings.heatForce != 0) {
        addScaled(m_flow.v, m_heat, dt * m_settings.heatForce);
        // Heat acts through its force alone, so without that force it is neither cooled here nor
        // carried in advect().
        if (m_settings.heatFriction.isSet()) {
            for (float& heat : m_heat)
                heat = m_settings.heatFriction.applied(heat, dt);
        }
    }
    if (m_settings.vorticity != 0)
        m_grid.vorticity(m_flow, dt * m_settings.vorticity);
    if (m_settings.pressureAcceleration != 0)
        m_grid.pressureAccel(m_flow, m_pressure, dt * m_settings.pressureAcceleration);
    if (!m_settings.velocityFriction.isSet())
        return;
    // Comes last, so that it also brakes what the forces of this step added.
    for (std::size_t cell = 0; cell < m_flow.u.size(); ++cell) {
        const float speed = GVec2f{m_flow.u[cell], m_flow.v[cell]}.length();
        // Friction works on the length, and both components shrink alike, so the direction stays.
        // If (3, 4) slows from 5 to 4, the factor 0.8 gives (2.4, 3.2). A cell at rest avoids the
        // division.
        const float kept = speed > 0 ? m_settings.velocityFriction.applied(speed, dt) / speed : 0;
        m_flow.u[cell] *= kept;
        m_flow.v[cell] *= kept;
    }
}

void SmokeSolver::advect(float dt) {
    // Makes the reach grow with the grid, so that a flow crosses the same share of it: at a width
    // of 200 it covers twice as many cells as at 100.
    const float scale = static_cast<float>(m_grid.width()) / kReferenceWidth;
    const auto reach = [&](float strength) { return dt * (strength * scale); };
    m_grid.advect(m_ink, m_flow, reach(m_settings.inkAdvection));
    if (m_settings.heatForce != 0)
        m_grid.advect(m_heat, m_flow, reach(m_settings.heatAdvection));
    // Ink and heat have used the flow from before this call; pressure follows the flow that it
    // leaves.
    m_grid.advectFlow(m_flow, reach(m_settings.velocityAdvection));
    m_grid.advect(m_pressure, m_flow, reach(m_settings.pressureAdvection));
}

// Keeps strokes on the grid. With a side of 100, -5 becomes 1 and 120 becomes 98, while 99 stays.
SmokeSolver::Cell SmokeSolver::limited(Cell point) const {
    const auto limit = [](int value, int side) { return value > side - 1 ? side - 2 : std::max(value, 1); };
    return {limit(point.x, m_grid.width()), limit(point.y, m_grid.height())};
}

void SmokeSolver::drag(Cell point, bool pressed, Brush brush) {
    // The first press just records its place, and the next call draws from there. A release
    // forgets it, so separate strokes are not joined.
    if (pressed && m_hasLast)
        sweep(m_last, limited(point), brush);
    if (pressed)
        m_last = limited(point);
    m_hasLast = pressed;
}

void SmokeSolver::emit(Cell point) {
    m_last = point;
    // A point within the limits is its own target and is stamped in place. From one outside, a
    // stroke leads inward, and addBilinear() drops what falls off the grid.
    sweep(point, limited(point), Brush::Smoke);
}

void SmokeSolver::sweep(Cell from, Cell to, Brush brush) {
    const GVec2f start{static_cast<float>(from.x), static_cast<float>(from.y)};
    const GVec2f way = GVec2f{static_cast<float>(to.x), static_cast<float>(to.y)} - start;
    if (way == GVec2f()) {
        // Without movement one stamp of 41 times the strength gives the same total as a full
        // stroke, with far fewer writes.
        stamp(start, brush, kSweepStamps);
        return;
    }
    for (int i = 0; i < kSweepStamps; ++i)
        stamp(start + way * (static_cast<float>(i) * kSweepStep), brush, 1);
}

void SmokeSolver::stamp(GVec2f centre, Brush brush, float times) {
    constexpr float kInkPerWidth = 0.1F;
    constexpr float kSpreadPerWidth = 0.001F;
    // Built once and shared by all solvers, since the samples do not depend on the grid.
    static const std::vector<BrushSample> kSamples = makeBrush();
    const auto width = static_cast<float>(m_grid.width());
    const float amount = times * width * kInkPerWidth * kSampleAmount;
    for (const BrushSample& sample : kSamples) {
        const GVec2f pushed = centre + sample.offset;
        m_grid.addBilinear(m_flow.v, pushed.x, pushed.y, times * sample.push);
        // Clearing removes no ink. It adds an equal push to the left and upward, which drives the
        // smoke away.
        if (brush == Brush::Clear) {
            m_grid.addBilinear(m_flow.u, pushed.x, pushed.y, times * sample.push);
            continue;
        }
        // Ink lands much closer to the centre than the push: at a width of 100 the offsets shrink
        // to a tenth.
        const GVec2f inked = centre + sample.offset * (width * kSpreadPerWidth);
        m_grid.addBilinear(m_ink, inked.x, inked.y, amount);
        m_grid.addBilinear(m_heat, inked.x, inked.y, amount);
    }
}

std::uint8_t SmokeSolver::alphaAt(int x, int y) const {
    constexpr float kAlphaPerInk = 100;
    constexpr int kOpaque = 255;
    // Clamped before the cast, which would otherwise wrap around. Ink of 1.5 gives 150, about 2.55
    // or more is opaque, and negative ink is clear.
    return static_cast<std::uint8_t>(std::clamp(truncateToInt(kAlphaPerInk * m_ink[m_grid.index(x, y)]), 0, kOpaque));
}

} // namespace tessarine::viewer
