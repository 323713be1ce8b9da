#pragma once

#include "viewer/games/common/PauseAsker.h"
#include "viewer/games/tapthebubble/PopEffects.h"

namespace tessarine::viewer {

class GProgress;

/// A timed game of tapping bubbles that drift through the object's box.
class GTapTheBubble : public GObject {
public:
    static constexpr ClassInfo kClass{"GTapTheBubble", "tapthebubble", TypeCode{77}};
    /// Those from `Paused` on have no name.
    enum class State { Pause, Resume, Clear, Restart, Paused, Playing, Finished };

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void onScreenVisit() override;
    /// Starts no children.
    void start() override {}
    void getResources(ResourceLists& lists) override;
    void timer(float dt) override;
    void draw(IGRender& render) override;
    bool mouseDn(const PointerEvent& event) override;
    bool mouseUp(const PointerEvent& event) override { return passToChildren(&GObject::mouseUp, event); }
    bool mouseMv(const PointerEvent& event) override { return passToChildren(&GObject::mouseMv, event); }

    [[nodiscard]] const std::vector<tapbubble::Bubble>& bubbles() const { return m_rules.field.bubbles; }

protected:
    void readParams() override;
    void reset() override;
    bool needsReset() const override;
    bool isPlayedOut() const override { return m_finished; }
    void enterState(int code) override;

private:
    void configure();
    void restartGame();
    template <typename Change>
    void endFeverAfter(Change change);
    bool passToChildren(InputHandler handler, const PointerEvent& event);
    void report(const tapbubble::Outcome& outcome);
    void updateCounters();

    tapbubble::BubbleSettings m_settings{params()};
    tapbubble::BubbleRules m_rules{m_settings, engine().random};
    /// There from the first `init` on.
    std::optional<tapbubble::PopEffects> m_effects;
    Handle<GProgress> m_meter;
    Handle<GCounter> m_timeCounter;
    Handle<GCounter> m_scoreCounter;
    /// Also before the first round: there is nothing to resume.
    bool m_finished = true;
    PauseAsker m_pauseAsker{*this};
};

} // namespace tessarine::viewer
