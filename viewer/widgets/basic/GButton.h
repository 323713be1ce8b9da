#pragma once

#include "viewer/core/GObject.h"
#include "viewer/widgets/basic/Fade.h"

namespace tessarine::viewer {

/// A clickable image, or a plain labelled box without one, that runs a list of actions.
class GButton : public GObject {
public:
    static constexpr ClassInfo kClass{"GButton", "button", TypeCode::Button};
    enum class State { Beg, Open, Up, Down, Over, Close, End, Disable, Pause };

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    bool init() override;
    void getResources(ResourceLists& lists) override;
    void timer(float dt) override;
    void draw(IGRender& render) override;
    bool mouseDn(const PointerEvent& event) override;
    bool mouseUp(const PointerEvent& event) override;
    bool mouseMv(const PointerEvent& event) override;
    bool mouseOver(const PointerEvent& event) override;
    bool tap(const PointerEvent& event) override;
    void onPressLost() override;
    void onHoverLost() override;

    /// What a click does.
    void run();
    [[nodiscard]] int runCount() const { return m_runCount; }

    /// Shown by the look without an image.
    std::string text;

protected:
    void enterState(int code) override;

private:
    [[nodiscard]] bool listens() const;
    bool isHit(GVec2f point);
    void showLook(const GClip& look, GVec2f scale);
    void enterUp(State previous);
    void drawDefaultLook(IGRender& render) const;

    GClip m_normal = clip;
    GClip m_down = clip;
    GClip m_over = clip;
    GClip m_disabled = clip;
    GVec2f m_baseScale{1, 1};
    float m_downScale = 1;
    float m_overScale = 1;
    Fade m_fade;
    float m_disabledAlpha = 1;
    float m_tmPause = 0;
    float m_repeatPeriod = 0;
    float m_repeatSum = 0;
    int m_runCount = 0;
    bool m_scales = false;
    bool m_overlay = false;
    bool m_runsOnTap = false;
};

} // namespace tessarine::viewer
