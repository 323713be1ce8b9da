/*
 * Feeds a smoke simulation from emitters and the pointer, and draws its cells as blended
 * rectangles. The touch commands given to state() change the tool and leave the running state
 * alone, so stirring and emitting can go on together. touch() just records the brush; timer()
 * applies it after the solver's step, and postDraw() reads the alpha that results.
 */
#include "viewer/widgets/effects/smoke/Smoke.h"

#include "viewer/core/Engine.h"
#include "viewer/media/render/IGRender.h"
#include "viewer/widgets/effects/GEffect.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

// In seconds. A frame of 50 ms advances the smoke by 20 ms, so a slow game slows the smoke instead
// of taking a large step.
constexpr float kLongestStep = 0.02F;
// The values are those of "tp". Other numbers survive the cast and are sorted out in
// reloadEmitters().
enum class EmitterRole { Clearing = 0, Emission = 1 };

} // namespace

Smoke::Smoke(GEffect& owner, GDataPtr definition)
    : Effect(owner, std::move(definition)), m_solver(SmokeSettings::read(*m_definition)),
      m_particle(owner.engine().images) {
    m_particle.setRes(m_definition->getInt("smPart", kNoId));
}

void Smoke::reloadEmitters() {
    m_emissionPoints.clear();
    m_clearingPoints.clear();
    for (const GDataPtr& element : m_owner.params().findGroup("emitter")) {
        const auto* emitter = m_owner.getObject<GEmitter>(element->getInt("objEmitter", kNoId));
        const auto role = static_cast<EmitterRole>(element->getInt("tp", static_cast<int>(EmitterRole::Emission)));
        if (emitter && (role == EmitterRole::Emission || role == EmitterRole::Clearing))
            emitter->collectPoints(role == EmitterRole::Emission ? m_emissionPoints : m_clearingPoints, &m_owner);
    }
}

void Smoke::state(EffectState next) {
    using enum EffectState;
    switch (next) {
    case SmokeRun:
        // Gathered on entry and not in each tick, so emission keeps to these positions until the
        // next reload.
        reloadEmitters();
        m_state = next;
        break;
    case SmokeClearRun:
        m_tool = Tool::None;
        m_state = next;
        break;
    case SmokeBegin:
    case SmokePause:
    case SmokeEnd:
        m_state = next;
        break;
    case SmokeClear:
        // A new solver drops ink, heat and flow at once and reads the settings again. The tool
        // stays as it was.
        m_solver = SmokeSolver(SmokeSettings::read(*m_definition));
        m_particle.setRes(m_definition->getInt("smPart", kNoId));
        [[fallthrough]];
    case Idle:
    case SmokeStop:
    case SmokeClearStop:
        m_state = Idle;
        break;
    case SmokeTouchRun:
        m_tool = Tool::Stir;
        break;
    case SmokeTouchStop:
        m_tool = Tool::None;
        break;
    case SmokeTouchClear:
        m_tool = Tool::Clear;
        break;
    default:
        break;
    }
}

// Scales from the owner's size to the grid: x = 130 in a width of 400 with 100 columns gives cell
// 32. A side of 0 gives cell 0. Points outside are not limited here.
SmokeSolver::Cell Smoke::cellAt(GVec2f point) const {
    const auto along = [](float position, float length, int cells) {
        return length != 0 ? truncateToInt(position / length * static_cast<float>(cells)) : 0;
    };
    return {along(point.x, m_owner.w, m_solver.grid().width()), along(point.y, m_owner.h, m_solver.grid().height())};
}

void Smoke::touch(Touch phase, GVec2f point) {
    m_brush = cellAt(point);
    m_pressed = phase != Touch::Release;
}

void Smoke::timer(float dt) {
    if (m_state == EffectState::SmokePause || m_state == EffectState::SmokeEnd)
        return;
    // Runs in `Idle` too, so smoke that is already there goes on drifting after a stop.
    m_solver.step(std::min(dt / kMillisecondsPerSecond, kLongestStep));
    if (m_state == EffectState::SmokeClearRun) {
        reloadEmitters();
        // Passed as a held brush, so the solver joins successive points with strokes.
        for (const GEmitterPoint& point : m_clearingPoints)
            m_solver.clear(cellAt(point.pos), true);
    }
    // Flips on each tick that gets this far, so the brush and the emitters each act on every
    // second one. The player's turn passes unused when no tool is chosen.
    m_playersTurn = !m_playersTurn;
    if (m_playersTurn && m_tool == Tool::Stir) {
        m_solver.stir(m_brush, m_pressed);
    } else if (m_playersTurn && m_tool == Tool::Clear) {
        m_solver.clear(m_brush, m_pressed);
    } else if (!m_playersTurn && m_state == EffectState::SmokeRun) {
        for (const GEmitterPoint& point : m_emissionPoints)
            m_solver.emit(cellAt(point.pos));
    }
}

// The transparent border makes the outer rectangles fade out through their corner colours.
IGColor Smoke::colourAt(int x, int y) const {
    const bool onBorder = x == 0 || y == 0 || x == m_solver.grid().width() - 1 || y == m_solver.grid().height() - 1;
    return kWhite.withAlpha(onBorder ? 0 : m_solver.alphaAt(x, y));
}

void Smoke::postDraw(IGRender& render) {
    if (m_state == EffectState::SmokeEnd)
        return;
    // Cells are the corners of the rectangles, so 100 columns of cells make 99 rectangles.
    const int columns = m_solver.grid().width() - 1;
    const int rows = m_solver.grid().height() - 1;
    const GVec2f size{m_owner.w / static_cast<float>(columns), m_owner.h / static_cast<float>(rows)};
    const GRectf frame{0, 0, m_particle.w(), m_particle.h()};
    for (int x = 0; x < columns; ++x) {
        for (int y = 0; y < rows; ++y) {
            // Clockwise from the top left.
            const CornerColors colours{colourAt(x, y), colourAt(x + 1, y), colourAt(x + 1, y + 1), colourAt(x, y + 1)};
            if (colours == CornerColors(kWhite.withAlpha(0)))
                continue;
            const GVec2f at{static_cast<float>(x) * size.x, static_cast<float>(y) * size.y};
            if (m_particle.hasImage()) {
                m_particle.colors = colours;
                m_particle.drawEx(render, frame, at);
            } else {
                render.drawColorRect(at.x, at.y, size.x, size.y, colours);
            }
        }
    }
    render.flush();
}

} // namespace tessarine::viewer
