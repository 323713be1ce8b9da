#pragma once

#include "viewer/core/GObject.h"
#include "viewer/games/puzzles/isomap/MoverActs.h"
#include "viewer/games/puzzles/isomap/MoverBody.h"
#include "viewer/games/puzzles/isomap/MoverPanel.h"
#include "viewer/games/puzzles/isomap/MoverPower.h"
#include "viewer/games/puzzles/isomap/MoverTraits.h"
#include "viewer/games/puzzles/isomap/MoverWalk.h"

namespace tessarine::viewer {

class GIsoMap;
class IItems;

/// A character that walks the roads of its parent map, and acts with those that it meets.
class GIsoMover : public GObject {
public:
    static constexpr ClassInfo kClass{"GIsoMover", "isomover", TypeCode{72}};
    enum class State {
        Idle,
        Move,
        MoveTo,
        MoveToSmooth,
        NextSpline,
        MovingSpline,
        ActingWait,
        Acting,
        BeingActed,
        Appear,
        Disappear,
        PrepareActing,
        StartActing,
        MoveToClicked,
        Fail,
        Pause,
        PauseWait,
        Healing,
        ChangePow
    };

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void start() override;
    void onScreenVisit() override;
    void getResources(ResourceLists& lists) override;
    void timer(float dt) override;
    void draw(IGRender& render) override;
    /// Only its picture turns, not what lies in it.
    GVec2f globalToLocal(GVec2f point) const override { return {(point.x - x) / sx(), (point.y - y) / sy()}; }
    bool mouseDn(const PointerEvent& event) override;
    int say(GObject* from, Message message, int item) override;
    void sayToAll(Broadcast message) override;

    /// The map tells of an edge that was opened or closed.
    void onRoadsChanged() { m_walk.onRoadsChanged(); }
    /// Searches again if the last search found nothing.
    void retryRoute();

    /// Both may be null.
    [[nodiscard]] GIsoMap* map() const;
    [[nodiscard]] IItems* items() const;
    [[nodiscard]] const isomap::MoverTraits& traits() const { return m_traits; }
    [[nodiscard]] const isomap::MoverRoute& route() const { return m_walk.route(); }
    [[nodiscard]] GIsoMover* blocker() const { return m_walk.blocker(); }
    [[nodiscard]] int edgesEntered() const { return m_walk.edgesEntered(); }
    [[nodiscard]] isomap::MoverPower& power() { return m_power; }
    [[nodiscard]] isomap::MoverBody& body() { return m_body; }
    [[nodiscard]] isomap::MoverPanel& panel() { return m_panel; }
    /// Walks, or goes on after a while. For one that only stands there nobody could wait.
    [[nodiscard]] bool isOnItsWay() const;
    [[nodiscard]] bool isInAct() const { return is(State::ActingWait) || is(State::Acting); }
    /// Fails of itself for want of power, or has done so.
    [[nodiscard]] bool isPowerless() const {
        return m_traits.failsWithoutPower && m_power.value() <= 0 && !is(State::Pause) && !is(State::Healing);
    }
    /// After a rest or a healing it would be held again, and by nobody.
    void forgetHold();
    /// Plays the sound that a parameter names.
    void playSound(std::string_view key) const;

    /// Another mover is at its deed with this one.
    bool engaged = false;

protected:
    void readParams() override;
    void reset() override;
    bool needsReset() const override { return false; }
    void enterState(int code) override;
    void onDestroy() override { m_acts.stopSound(); }

private:
    /// Whether an act that is under way goes on, at once or after a rest.
    [[nodiscard]] static bool keepsAct(State next);
    void runEntryAction(State previous);
    void moveSmoothly();
    /// To the next node, on the road that it was on.
    void walkOn();
    void beHeld(State previous);
    void showFailure();
    void pause();
    void heal();
    void askForItem(int item);
    /// Waits no longer for a choice once the items window is closed or serves somebody else.
    void noticeRefusal();
    /// A click ends its wait.
    [[nodiscard]] bool awaitsClick() const;
    [[nodiscard]] bool coversOneThatAwaitsIt(GVec2f inParent) const;
    void onClick();

    void runState(float dt);
    void fade(float change);
    void advanceHealing();
    void returnTo(std::optional<State>& remembered);
    [[nodiscard]] bool looksForActs() const;
    [[nodiscard]] bool isDrawn() const;
    [[nodiscard]] isomap::MoverPanel::Phase panelPhase() const;
    [[nodiscard]] bool hitTestPoint(GVec2f inParent);

    isomap::MoverTraits m_traits{*this};
    isomap::MoverWalk m_walk{*this};
    isomap::MoverPower m_power{*this};
    isomap::MoverActs m_acts{*this};
    isomap::MoverBody m_body{*this};
    isomap::MoverPanel m_panel{*this};
    std::optional<State> m_afterPause;
    std::optional<State> m_afterHealing;
    /// How long it had been on its edge when it was stopped there; nothing at a node.
    std::optional<float> m_savedProgress;
    int m_pauseTime = -1;
    /// The player has clicked a node while it rested or acted, and it goes there as soon as it is idle.
    bool m_isAwaited = false;
};

} // namespace tessarine::viewer
