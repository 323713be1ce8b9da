#pragma once

#include "viewer/core/GObject.h"
#include "viewer/media/render/RenderTypes.h"
#include "viewer/widgets/effects/Effect.h"

namespace tessarine::viewer {

/// Recolours what its owner draws, but for a circle of light that the player drags or messages move.
class AmbientWithLight final : public Effect {
public:
    /// Told to the linked object after a drag: the light's x and y as parts of the screen.
    static constexpr Message kLightMoved{17};
    /// Carries the x and y that the light is to move to.
    static constexpr Message kSetGoal{26};
    /// Carries how far, from 0 to 1, the light has come toward its goal.
    static constexpr Message kMoveTowardGoal{27};

    AmbientWithLight(GEffect& owner, GDataPtr definition);

    Kind getKind() const override { return Kind::AmbientWithLight; }
    void state(EffectState next) override;
    bool isIdle() const override { return !isRunning(); }
    /// Only from its circle, since the scene may be larger than the window.
    bool isDraggedFrom(GVec2f point) const override;
    void timer(float dt) override;
    void touch(Touch phase, GVec2f point) override;
    void preDraw(IGRender& render) override;
    void postDraw(IGRender& render) override;
    void say(Message message, std::span<const float> data) override;

private:
    /// The equations of red, green and blue.
    using ColourMatrix = std::array<IGRenderEffectAmbientWithLight::Equation, 3>;

    [[nodiscard]] bool isRunning() const { return m_state == EffectState::LightRun && m_shader; }
    [[nodiscard]] bool readColours();
    [[nodiscard]] bool readMatrix(ColourMatrix& matrix, std::string_view suffix) const;
    void readLight();
    [[nodiscard]] float rootScale() const;
    /// Also puts the light back on its configured place.
    void updateRenderEffect();

    ColourMatrix m_start{};
    ColourMatrix m_target{};
    ColourMatrix m_current{};
    float m_transitionTime = 0;
    float m_elapsed = 0;
    // In the layout's pixels, so that the light keeps its place in a window of another size.
    GVec2f m_home;
    GVec2f m_light;
    GVec2f m_moveStart;
    GVec2f m_goal;
    float m_radius = 0;
    float m_border = 0;
    /// In the window's.
    GVec2f m_dragOffset;
    Handle<GObject> m_linked;
    bool m_ready = false;
    /// What the renderer is given; there between "awl_beg" and "awl_end".
    std::optional<IGRenderEffectAmbientWithLight> m_shader;
};

} // namespace tessarine::viewer
