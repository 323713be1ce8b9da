#pragma once

#include "viewer/core/GObject.h"
#include "viewer/widgets/basic/Fade.h"

namespace tessarine::viewer {

/// A clickable image, or a plain labelled box without one, that runs a list of actions.
class GButton : public GObject {
public:
    static constexpr ClassInfo kClass{"GButton", "button", TypeCode::Button};
    enum class State { Beg, Open, Up, Down, Over, Close, End, Disable, Pause };
    /// The images of the states.
    struct Looks {
        GClip normal;
        GClip down;
        GClip over;
        GClip disabled;
    };

    /// While it lives a button looks as in the state "up" or "disable", with no sound and no group fired. For a button
    /// that a table draws once in each row. It does nothing for a null button.
    class Disguise {
    public:
        Disguise(GButton* button, State shown);
        ~Disguise();
        Disguise(const Disguise&) = delete;
        Disguise& operator=(const Disguise&) = delete;

    private:
        struct Truth {
            GButton& button;
            GClip clip;
            GVec2f scale;
            float alpha;
            float stateTime;
            State state;
        };
        std::optional<Truth> m_truth;
    };

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void getResources(ResourceLists& lists) override;
    void timer(float dt) override;
    void draw(IGRender& render) override;
    bool mouseDn(const PointerEvent& event) override;
    bool mouseUp(const PointerEvent& event) override;
    bool mouseMv(const PointerEvent& event) override;
    bool mouseOver(const PointerEvent& event) override;
    bool tap(const PointerEvent& event) override;
    void onPressLost() override;
    void onHoverLost() override { onPressLost(); }

    /// What a click does.
    void run();
    [[nodiscard]] int runCount() const { return m_runCount; }

    [[nodiscard]] bool isHeldOrHovered() const { return is(State::Down) || is(State::Over); }
    /// By the player, and not only in looks.
    [[nodiscard]] bool isPressed() const;
    [[nodiscard]] const Looks& looks() const { return m_looks; }
    /// Shown at once, and until the next `init`.
    void setLooks(const Looks& looks);

    /// Shown by the look without an image.
    std::string text;

protected:
    void readParams() override;
    /// One that a script has disabled stays so, whatever is set.
    bool needsReset() const override { return GObject::needsReset() && (isGiven("state") || !is(State::Disable)); }
    void reset() override;
    void enterState(int code) override;

private:
    void hover();
    [[nodiscard]] bool listens() const;
    bool isHit(GVec2f point);
    void showLook(const GClip& look, GVec2f scale);
    /// The scale that the parameter asks for, or the usual one.
    [[nodiscard]] GVec2f scaleBy(std::string_view key) const;
    /// The opacity when it becomes ready or disabled.
    [[nodiscard]] float alphaIn(State shown, State previous) const;
    [[nodiscard]] float disabledAlpha() const;
    [[nodiscard]] bool dims() const { return disabledAlpha() != designedAlpha(); }
    [[nodiscard]] const GClip& lookOf(State state) const;
    void enterUp(State previous);
    void drawDefaultLook(IGRender& render) const;

    Looks m_looks{clip, clip, clip, clip};
    Fade m_fade;
    float m_tmPause = 0;
    float m_repeatPeriod = 0;
    float m_repeatSum = 0;
    int m_runCount = 0;
    /// The visit at which it has asked for a screen that is still to come, and that screen.
    std::pair<int, int> m_awaited{kNoId, kNoId};
    bool m_scales = false;
    bool m_overlay = false;
    bool m_runsOnTap = false;
};

} // namespace tessarine::viewer
