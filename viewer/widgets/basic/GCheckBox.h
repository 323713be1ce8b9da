#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer {

/// A switch with six looks: off and on, each plain, pressed and hovered.
class GCheckBox : public GObject {
public:
    static constexpr ClassInfo kClass{"GCheckBox", "checkbox", TypeCode::CheckBox};
    enum class State { Off, OffDown, OffOver, On, OnDown, OnOver, End };

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;
    /// "on" and "off" are its value, whatever it looks like under the pointer.
    bool isState(std::string_view name) const override { return name == (m_on ? "on" : "off"); }

    void getResources(ResourceLists& lists) override;
    void draw(IGRender& render) override;
    bool mouseDn(const PointerEvent& event) override;
    bool mouseUp(const PointerEvent& event) override;
    bool mouseMv(const PointerEvent& event) override;
    bool mouseOver(const PointerEvent& event) override;
    void onPressLost() override { leave(); }
    void onHoverLost() override { leave(); }

    [[nodiscard]] bool isOn() const { return m_on; }
    /// Flips the value, fires its groups and tells the parent. The look stays; entering a state changes that.
    void toggle();

    std::string text;

protected:
    void readParams() override;
    void reset() override;
    /// One with conditions asks them each time.
    bool needsReset() const override { return isGiven("state") || (params().findChild("onIf") && !isFrozen()); }
    void enterState(int code) override;

private:
    static constexpr std::size_t kLookCount = 6;

    /// Lets `react` see whether the box is hit, then hands the event to every child.
    /// By its present look or by the usual one, which a pressed one may not cover.
    bool isHit(GVec2f point);
    bool handle(InputHandler handler, const PointerEvent& event, void (GCheckBox::*react)(bool hit));
    void pressed(bool hit);
    void released(bool hit);
    void moved(bool hit);
    void leave();
    [[nodiscard]] bool looksOn() const { return getState<State>() >= State::On; }
    void drawDefaultLook(IGRender& render) const;

    /// By state.
    std::vector<GClip> m_looks{kLookCount, clip};
    bool m_on = false;
};

} // namespace tessarine::viewer
