#pragma once

#include "viewer/core/GObject.h"

#include <set>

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

    void start() override;
    void timer(float dt) override;
    void draw(IGRender& render) override;
    bool mouseDn(const PointerEvent& event) override;
    bool mouseUp(const PointerEvent& event) override;
    bool mouseOver(const PointerEvent& event) override;
    bool mouseOverTick(const PointerEvent& event) override;
    bool doubleTouch(const PointerEvent& event) override;
    bool tap(const PointerEvent& event) override;
    bool mouseWheelUp(const PointerEvent& event) override;
    bool mouseWheelDn(const PointerEvent& event) override;
    bool capturedMove(GVec2f screenPoint) override;
    bool capturedRelease(GVec2f screenPoint) override;
    /// A stage hides nothing below it from the pointer.
    bool hitTest(GVec2f) override { return false; }
    void setScaleX(float value) override;
    void setScaleY(float value) override;
    void sayToAll(Broadcast message) override;
    /// The copy is attached, initialised and started. The two then stand side by side, each whole in its half of what
    /// can be seen, and move and zoom together.
    GObject* clone(CloneIds* ids = nullptr) override;
    /// Has the whole view again, once the copy has gone.
    void standAlone();

    /// As the parameters or its side place it; "min_scale" and "max_scale" are multiples of this scale.
    [[nodiscard]] const View& homeView() const { return m_home; }
    [[nodiscard]] float baseScaleX() const { return m_designed.scale.x; }
    /// 0 keeps the player from dragging.
    [[nodiscard]] int dragMode() const { return m_holders.empty() ? m_dragMode : 0; }
    /// While anyone holds it, the player can drag neither this stage nor the linked one. A holder is any address that
    /// tells it from the others.
    void hold(const void* holder);
    void release(const void* holder);
    [[nodiscard]] float recoveryTime() const { return getParamFloat("tmRecovery"); }
    /// The stage that follows this one's moves.
    [[nodiscard]] GStage* linkedStage() const;
    /// For a clone: the object that one of its objects was copied from.
    [[nodiscard]] GObject* sourceOf(const GObject& copy) const;
    /// Where the stage would stand with an object on its focus point; nothing when it stands there already.
    [[nodiscard]] std::optional<GVec2f> focusPosition(const GObject& object);
    /// Moves the stage, and the linked one, as far toward a position as it can scroll.
    void scrollTo(GVec2f wanted);
    /// Brings a stage that the player can move back within its limits, which change with the window.
    void keepWithinLimits();

protected:
    void readParams() override { m_dragMode = getParamInt("drag"); }
    void reset() override;
    /// The player has dragged and zoomed it.
    bool needsReset() const override { return false; }
    void enterState(int code) override;

private:
    /// The part of the view that it has.
    enum class Side { Whole, Left, Right };

    [[nodiscard]] GRectf visibleArea();
    [[nodiscard]] GRectf area() const { return {-w / 2, -h / 2, w, h}; }
    /// Whether a point lies on the other one of two stages side by side, into which this one has been zoomed.
    [[nodiscard]] bool isCutOff(GVec2f point);
    /// Whether it is larger than the view. If not, drags are for what lies in it.
    [[nodiscard]] bool scrolls();
    /// An axis that does not scroll gives `rest`.
    [[nodiscard]] GVec2f withinLimits(GVec2f wanted, GVec2f rest);
    /// Takes the linked stage along.
    void moveTo(GVec2f place);
    void stand(Side side);
    [[nodiscard]] float zoomWithinLimits(float zoom) const;
    bool zoom(const PointerEvent& event, float factor);

    View m_home;
    /// The home of a stage that has the whole view.
    View m_designed;
    Side m_side = Side::Whole;
    /// The other one of two that stand side by side.
    Handle<GStage> m_twin;
    int m_dragMode = 0;
    std::set<const void*> m_holders;
    GVec2f m_pressPoint;
    /// Where the stage stood when a drag or a focus began, and where a focus ends.
    GVec2f m_origin;
    GVec2f m_goal;
    CloneIds m_sourceIds;
};

} // namespace tessarine::viewer
