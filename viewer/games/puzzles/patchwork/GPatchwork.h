#pragma once

#include "viewer/games/common/KnownLevel.h"
#include "viewer/games/puzzles/patchwork/MixArea.h"
#include "viewer/games/puzzles/patchwork/Tray.h"
#include "viewer/games/puzzles/patchwork/hints/GHint.h"
#include "viewer/games/puzzles/patchwork/portion/Handling.h"
#include "viewer/widgets/table/lists/GTableList.h"

#include <deque>

namespace tessarine::viewer::patchwork {

/// A picture that is cut into portions and mixed, on the screen or into a table, for the player to put together.
class GPatchwork : public GTableList {
public:
    static constexpr ClassInfo kClass{"GPatchwork", "patchwork", TypeCode{35}};
    enum class State {
        Begin,
        Init,
        Mix,
        MixAndFly,
        FlyToTable,
        FlyToScreen,
        FlyHome,
        InsertInTable,
        OnScreen,
        Playing,
        Hint1,
        Hint2,
        TurningOver,
        End,
        ShowPortion,
        HidePortion
    };
    enum class Depth { Top, Bottom };

    using GTableList::GTableList;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void onScreenVisit() override;
    void start() override;
    void getResources(ResourceLists& lists) override;
    void timer(float dt) override;
    void draw(IGRender& render) override;
    bool mouseDn(const PointerEvent& event) override;
    bool mouseMv(const PointerEvent& event) override { return followPress(&GObject::mouseMv, event); }
    bool mouseUp(const PointerEvent& event) override { return followPress(&GObject::mouseUp, event); }
    bool doubleTouch(const PointerEvent& event) override;
    void sayToAll(Broadcast message) override;

    // For its portions and hints

    [[nodiscard]] const PatchworkSettings& settings() const { return m_settings; }
    [[nodiscard]] Portions portions() const;
    [[nodiscard]] Tray& tray() { return m_tray; }
    [[nodiscard]] Handling& handling() { return m_handling; }
    [[nodiscard]] const MixArea& area() const { return m_area; }
    [[nodiscard]] bool isHinting() const { return m_hint != nullptr; }
    [[nodiscard]] bool isOver() const { return is(State::End) || is(State::TurningOver); }

    /// Begins or ends the game when all portions have come to the same state.
    void checkPortions();
    /// Puts a portion's group above or below all others.
    void raise(Portion& portion, Depth depth);
    /// Applies the groups "chg" and "nst" with this ending, for a piece.
    void fire(const std::string& event, GObject* sender);
    /// These two take the name of a parameter.
    void playSound(std::string_view key) const;
    void startEffect(std::string_view key, GVec2f offset);
    void countMove();
    void startDrag();
    void endDrag();

protected:
    void readParams() override;
    bool needsReset() const override { return false; }
    bool isPlayedOut() const override {
        return is(State::Begin) || is(State::Init) || isOver() || m_picture.hasChanged();
    }
    int enterNamedState(std::string_view name, GObject* sender) override;
    void enterState(int code) override;
    void onDestroy() override { freeResources(); }

private:
    /// What follows a press on the picture is the patchwork's, and a held portion hears of it anywhere.
    bool followPress(InputHandler handler, const PointerEvent& event);
    [[nodiscard]] bool isCut() const { return !is(State::Begin) || !m_portions.empty(); }
    [[nodiscard]] bool usesTable() const { return m_settings.place == PatchworkSettings::Place::Table; }
    /// To where the mix has put them.
    [[nodiscard]] bool isFlying() const { return is(State::FlyToTable) || is(State::FlyToScreen); }
    [[nodiscard]] Portions portionsIn(Portion::State wanted) const;
    void freeResources();
    void stopHint();
    void startHint(State kind);
    void cutAnew();
    void prepare();
    void mix(bool flying);
    void launch(State flight, Portion::State from, Portion::State to);
    void deal(State where);
    void beginGame();
    void resetCounter() const;
    void resetDisplays();
    void endGame();
    void saveTime(std::int64_t milliseconds) const;
    void showPortion(bool shown) const;

    PatchworkSettings m_settings{params()};
    /// What a script that lies before the patchwork in the tree has asked for.
    std::string m_firstState;
    std::vector<Handle<Portion>> m_portions;
    KnownLevel m_picture{*this, {"iType", "res", "resT", "resBack", "overtAxis", "rotAng", "place", "mvType"}};
    Tray m_tray{m_settings};
    Handling m_handling{*this};
    MixArea m_area{*this};
    /// Shared with the call into it, whose scripts may end it.
    std::shared_ptr<GHint> m_hint;
    /// The player may have paid for each.
    std::deque<State> m_laterHints;
    /// In this visit, at the start of which the clock begins anew by itself.
    bool m_hasUsedClock = false;
    /// The milliseconds since a portion last moved, while a drag is under way.
    std::optional<float> m_dragTime;

    // The finished picture
    GClip m_back{clip};
    Side m_face = Side::Front;
    GVec2f m_faceScale{1, 1};
    TurnOver m_turn;
};

} // namespace tessarine::viewer::patchwork
