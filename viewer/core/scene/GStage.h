#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer {

/// A scene: a layer of objects around its own middle, which the player may drag and zoom where it is larger than the
/// window.
class GStage : public GObject {
public:
    static constexpr ClassInfo kClass{"GStage", "stg", TypeCode::Stage};
    enum class State { Begin, Open, Run, Drag, Focus };

    /// A position and a scale of the stage.
    struct View {
        GVec2f position;
        GVec2f scale{1, 1};
    };

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    bool init() override;
    void timer(float dt) override;
    void draw(IGRender& render) override;
    bool mouseDn(const PointerEvent& event) override;
    bool mouseWheelUp(const PointerEvent& event) override;
    bool mouseWheelDn(const PointerEvent& event) override;
    bool capturedMove(GVec2f screenPoint) override;
    bool capturedRelease(GVec2f screenPoint) override;
    /// A stage hides nothing below it from the pointer.
    bool hitTest(GVec2f) override { return false; }
    void setScaleX(float value) override;
    void setScaleY(float value) override;
    /// The copy is attached, initialised and started. The two then stand side by side at half scale.
    GObject* clone(CloneIds* ids = nullptr) override;

    /// As the parameters place it; "min_scale" and "max_scale" are multiples of this scale.
    [[nodiscard]] const View& homeView() const { return m_home; }
    [[nodiscard]] float baseScaleX() const { return m_home.scale.x; }
    /// 0 keeps the player from dragging. It is shared with the linked stage.
    [[nodiscard]] int dragMode() const { return m_dragMode; }
    void setDragMode(int mode);
    [[nodiscard]] float recoveryTime() const { return getParamFloat("tmRecovery"); }
    /// The stage that follows this one's moves.
    [[nodiscard]] GStage* linkedStage() const;
    /// For a clone: the object that one of its objects was copied from.
    [[nodiscard]] GObject* sourceOf(const GObject& copy) const;
    /// Where the stage would stand with an object on its focus point; nothing when it stands there already.
    [[nodiscard]] std::optional<GVec2f> focusPosition(const GObject& object);
    /// Moves the stage, and the linked one, as far toward a position as it can scroll.
    void scrollTo(GVec2f wanted);

protected:
    void enterState(int code) override;

private:
    [[nodiscard]] GRectf visibleArea();
    [[nodiscard]] GRectf area() const { return {-w / 2, -h / 2, w, h}; }
    [[nodiscard]] GVec2f withinLimits(GVec2f wanted);
    bool zoom(const PointerEvent& event, float factor);

    View m_home;
    int m_dragMode = 0;
    GVec2f m_pressPoint;
    /// Where the stage stood when a drag or a focus began, and where a focus ends.
    GVec2f m_origin;
    GVec2f m_goal;
    CloneIds m_sourceIds;
};

} // namespace tessarine::viewer
