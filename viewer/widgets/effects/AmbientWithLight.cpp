/*
 * Brackets its owner's drawing with a renderer effect made of three colour equations and a circle
 * of light. LightBegin creates m_shader and LightEnd drops it; LightBegin and LightUpdate both
 * finish in LightRun. While that state and the shader are both there, timer() blends the colours,
 * touch() and say() move m_light, and preDraw() turns the stored layout values into window values
 * for the renderer.
 */
#include "viewer/widgets/effects/AmbientWithLight.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/core/scene/GStage.h"
#include "viewer/media/render/IGRender.h"
#include "viewer/widgets/effects/GEffect.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

constexpr float kDefaultRadius = 100;
constexpr float kDefaultBorder = 10;

} // namespace

AmbientWithLight::AmbientWithLight(GEffect& owner, GDataPtr definition) : Effect(owner, std::move(definition)) {
    // A row with too few numbers leaves this false for good, and LightBegin then creates no
    // shader.
    m_ready = readColours();
}

// The suffix "0" asks for r0, g0 and b0, an empty one for r, g and b. A channel without an
// attribute keeps its identity row and so its own colour. Surplus numbers are ignored; too few end
// the reading at that row.
bool AmbientWithLight::readMatrix(ColourMatrix& matrix, std::string_view suffix) const {
    constexpr std::string_view kChannels = "rgb";
    for (std::size_t row = 0; row < matrix.size(); ++row) {
        matrix[row] = {};
        matrix[row][row] = 1;
        if (const std::string* text = m_definition->findAttr(kChannels[row] + std::string(suffix))) {
            const std::vector<float> numbers = parseFloatList(*text);
            if (numbers.size() < matrix[row].size())
                return false;
            std::copy_n(numbers.begin(), matrix[row].size(), matrix[row].begin());
        }
    }
    return true;
}

bool AmbientWithLight::readColours() {
    if (!readMatrix(m_start, "0") || !readMatrix(m_target, ""))
        return false;
    m_transitionTime = static_cast<float>(m_definition->getInt("tm"));
    // Without a transition time the target holds from the start, because timer() then has nothing
    // to blend.
    m_current = m_transitionTime != 0 ? m_start : m_target;
    return true;
}

float AmbientWithLight::rootScale() const {
    return std::min(m_owner.getRoot().sx(), m_owner.getRoot().sy());
}

void AmbientWithLight::readLight() {
    const auto coordinate = [this](std::string_view key, float rootSide) {
        // Zero or a negative number means the middle: in a root 800 wide, an lx of 0 gives 400.
        const float given = m_definition->getFloat(key);
        return given > 0 ? given : rootSide / 2;
    };
    m_home = {coordinate("lx", m_owner.getRoot().w), coordinate("ly", m_owner.getRoot().h)};
    m_radius = m_definition->getFloat("lr", kDefaultRadius);
    m_border = m_definition->getFloat("lb", kDefaultBorder);
    m_dragOffset = {};
    m_linked = m_owner.getObject(m_definition->getInt("lnkobj", kNoId));
}

// LightUpdate rereads the place, sizes and link but keeps the colours and the elapsed time.
void AmbientWithLight::state(EffectState next) {
    m_state = next;
    if (next == EffectState::LightEnd)
        m_shader.reset();
    if (next != EffectState::LightBegin && next != EffectState::LightUpdate)
        return;
    if (next == EffectState::LightBegin) {
        m_elapsed = 0;
        if (m_ready && readColours())
            m_shader.emplace();
    }
    readLight();
    updateRenderEffect();
    m_state = EffectState::LightRun;
}

// Assigning the whole structure also resets the place and sizes in it, which preDraw() fills in
// again.
void AmbientWithLight::updateRenderEffect() {
    if (!m_shader)
        return;
    logMessage("\nGEffect::AmbientWithLight::updateRenderEffect() x[%.2f], y[%.2f], radius[%.2f], "
               "radiusFromGData[%.2f], border[%.2f]",
               m_home.x, m_home.y, m_shader->lightRadius, m_definition->getFloat("lr", kDefaultRadius), m_border);
    m_light = m_home;
    *m_shader = {m_current[0], m_current[1], m_current[2]};
}

void AmbientWithLight::timer(float dt) {
    if (!isRunning() || m_elapsed >= m_transitionTime)
        return;
    // At 490 of 500, a step of 20 gives 510 / 500, cut to 1, so the blend ends exactly on the
    // target. A time of 0 has already returned above and never divides.
    const float progress = std::min((m_elapsed += dt) / m_transitionTime, 1.0F);
    for (std::size_t row = 0; row < m_current.size(); ++row) {
        std::ranges::transform(m_start[row], m_target[row], m_current[row].begin(),
                               [progress](float from, float to) { return std::lerp(from, to, progress); });
    }
    updateRenderEffect();
}

bool AmbientWithLight::isDraggedFrom(GVec2f point) const {
    return isRunning() && (m_owner.localToScreen(point) - m_shader->light).length() <= m_shader->lightRadius;
}

void AmbientWithLight::touch(Touch phase, GVec2f point) {
    if (!isRunning())
        return;
    const GVec2f onScreen = m_owner.localToScreen(point);
    const GVec2f screen = m_owner.engine().windowSize;
    GVec2f light = m_owner.getRoot().localToScreen(m_light);
    if (phase == Touch::Move) {
        const GVec2f wanted = onScreen - m_dragOffset;
        light = {std::clamp(wanted.x, 0.0F, screen.x), std::clamp(wanted.y, 0.0F, screen.y)};
        m_light = m_owner.getRoot().screenToLocal(light);
    }
    // Taken anew after clamping, so the light follows at once when the pointer turns back: held at
    // 0 with the pointer at -30, the offset becomes -30, and a move to -20 puts the light at 10.
    m_dragOffset = phase == Touch::Release ? GVec2f() : onScreen - light;
    if (auto* listener = m_linked ? m_linked->as<IDataListener>() : nullptr; listener && phase == Touch::Move)
        listener->sayData(&m_owner, kLightMoved, std::array{light.x / screen.x, light.y / screen.y});
}

void AmbientWithLight::say(Message message, std::span<const float> data) {
    if (!isRunning())
        return;
    if (message == kSetGoal && data.size() >= 2) {
        m_goal = m_owner.getRoot().screenToLocal({data[0], data[1]});
        m_moveStart = m_light;
    } else if (message == kMoveTowardGoal && !data.empty()) {
        // Measured from the stored start, so repeated messages do not add up: from 100 to 300,
        // 0.25 gives 150.
        m_light = m_moveStart + (m_goal - m_moveStart) * data[0];
    }
}

void AmbientWithLight::preDraw(IGRender& render) {
    if (!isRunning())
        return;
    const auto* stage = m_owner.getStage().as<GStage>();
    const float zoom = stage ? std::abs(stage->sx() / stage->baseScaleX()) : 1;
    m_shader->light = m_owner.getRoot().localToScreen(m_light);
    // The circle grows with the stage's zoom while its border follows the root's scale alone: at
    // root scale 0.5 and zoom 2, a radius of 100 stays 100 and a border of 10 becomes 5.
    m_shader->lightRadius = m_radius * rootScale() * zoom;
    m_shader->lightBorder = m_border * rootScale();
    render.beginEffect(*m_shader);
}

// Closes what preDraw() opened, so both must see the same running state.
void AmbientWithLight::postDraw(IGRender& render) {
    if (isRunning())
        render.endEffect();
}

} // namespace tessarine::viewer
