#pragma once

#include "viewer/base/GData.h"
#include "viewer/base/Math.h"
#include "viewer/widgets/effects/smoke/FluidGrid.h"

#include <cstdint>

namespace tessarine::viewer {

/// The size of a smoke grid and how its fluid behaves. A strength of 0 leaves its step out.
struct SmokeSettings {
    /// Takes a * x * x + b * x + c from a value x every second, down to 0.
    struct Friction {
        float a = 0;
        float b = 0;
        float c = 0;

        [[nodiscard]] bool isSet() const { return a != 0 || b != 0 || c != 0; }
        [[nodiscard]] float applied(float x, float dt) const;
    };

    /// From a "smoke" element.
    [[nodiscard]] static SmokeSettings read(const GData& element);

    int width = 70;
    int height = 70;
    int diffusionIterations = 1;
    float velocityDiffusion = 0;
    float pressureDiffusion = 0;
    float heatDiffusion = 0;
    float inkDiffusion = 0;
    Friction velocityFriction;
    Friction heatFriction{0.5F, 0.2F, 0.01F};
    float vorticity = 0;
    float pressureAcceleration = 2;
    /// How ink and heat push downward.
    float inkForce = 0;
    float heatForce = -0.1F;
    /// For a grid that is 100 cells wide.
    float inkAdvection = 150;
    float velocityAdvection = 150;
    float pressureAdvection = 150;
    float heatAdvection = 150;
};

/// Simulates smoke on a grid: ink that is seen, heat that lifts it, and the flow and pressure of the air.
class SmokeSolver {
public:
    struct Cell {
        int x = 0;
        int y = 0;
    };

    explicit SmokeSolver(const SmokeSettings& settings = {});

    void step(float seconds);
    /// Both brushes sweep from the last pressed point, so the first call after a release leaves no trace.
    void stir(Cell point, bool pressed) { drag(point, pressed, Brush::Smoke); }
    void clear(Cell point, bool pressed) { drag(point, pressed, Brush::Clear); }
    void emit(Cell point);

    [[nodiscard]] const FluidGrid& grid() const { return m_grid; }
    [[nodiscard]] const FluidGrid::Field& ink() const { return m_ink; }
    [[nodiscard]] const FluidGrid::Field& pressure() const { return m_pressure; }
    [[nodiscard]] const FluidGrid::Flow& flow() const { return m_flow; }
    /// How opaque the smoke is at a cell.
    [[nodiscard]] std::uint8_t alphaAt(int x, int y) const;

private:
    enum class Brush { Smoke, Clear };

    void diffuse(float dt);
    void applyForces(float dt);
    void advect(float dt);
    [[nodiscard]] Cell limited(Cell point) const;
    void drag(Cell point, bool pressed, Brush brush);
    void sweep(Cell from, Cell to, Brush brush);
    void stamp(GVec2f centre, Brush brush, float times);

    SmokeSettings m_settings;
    FluidGrid m_grid;
    FluidGrid::Flow m_flow;
    FluidGrid::Field m_pressure;
    FluidGrid::Field m_ink;
    FluidGrid::Field m_heat;
    Cell m_last;
    bool m_hasLast = false;
};

} // namespace tessarine::viewer
