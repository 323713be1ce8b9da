#pragma once

#include "viewer/core/services/ISearch.h"
#include "viewer/games/common/KnownLevel.h"
#include "viewer/games/common/PauseAsker.h"
#include "viewer/games/hiddenobject/list/GameTime.h"
#include "viewer/games/hiddenobject/list/HitTestScan.h"
#include "viewer/games/hiddenobject/list/ListDisplays.h"
#include "viewer/games/hiddenobject/list/ListEffects.h"
#include "viewer/games/hiddenobject/list/ListResults.h"
#include "viewer/games/hiddenobject/list/Roster.h"
#include "viewer/games/hiddenobject/list/SecondPicture.h"
#include "viewer/games/hiddenobject/rules/ClickJudge.h"
#include "viewer/widgets/table/lists/GTableList.h"

namespace tessarine::viewer {

class GEffect;
class GHiddenHint;

namespace hidden {
class GHiddenAnomalyManager;
}

/// Runs one hidden-object game: chooses what is to be found, names it in a table, and scores finds and misses.
class GHiddenList : public GTableList, public ISearch {
public:
    static constexpr ClassInfo kClass{"GHiddenList", "hidlst", TypeCode{13}};
    /// `Inert` has no name: the player has had all the sessions.
    enum class State {
        Beg,
        Open,
        Run,
        Pause,
        PauseTimer,
        ResumeTimer,
        Blocked,
        Invert,
        PutBack,
        Wait,
        Close,
        Init,
        End,
        Inert
    };

    using GTableList::GTableList;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void onScreenVisit() override;
    void start() override;
    void getResources(ResourceLists& lists) override;
    void timer(float dt) override;
    void drawDebugMarks(IGRender& render) override;
    // The list only watches the pointer, and takes no event.
    bool mouseDn(const PointerEvent& event) override;
    bool mouseMv(const PointerEvent& event) override;
    bool mouseUp(const PointerEvent& event) override { return !m_settings.takesTaps && noteClick(event); }
    bool tap(const PointerEvent& event) override { return m_settings.takesTaps && noteClick(event); }
    bool doubleTouch(const PointerEvent& event) override;
    int say(GObject* from, Message message, int value) override;
    void sayToAll(Broadcast message) override;
    bool canName(const std::set<int>& objects, int kind) const override;

    [[nodiscard]] const hidden::ListSettings& settings() const { return m_settings; }
    [[nodiscard]] const hidden::Roster& roster() const { return m_roster; }
    [[nodiscard]] const hidden::Score& score() const { return m_scorer.score(); }
    [[nodiscard]] hidden::GameTime& time() { return m_time; }
    [[nodiscard]] hidden::HitTestScan& scan() { return m_scan; }
    /// The outcome has been told.
    [[nodiscard]] bool isDecided() const;
    [[nodiscard]] bool acceptsFinds() const { return !is(State::Pause) && !is(State::Inert) && !isDecided(); }
    /// Both may be null. The effect is the one around the objects, whose light some hints lead.
    [[nodiscard]] GHiddenHint* hint() const;
    [[nodiscard]] GEffect* overlayEffect() const;
    /// False when there is none to stop.
    bool stopAnomaly();

protected:
    void readParams() override;
    void reset() override;
    bool needsReset() const override { return false; }
    bool isPlayedOut() const override;
    void enterState(int code) override;
    void onDestroy() override { clearScene(); }

private:
    void beginGame();
    [[nodiscard]] bool reportSharedTable();
    void resetGame();
    void dealObjects();
    void startAnomalies();
    void clearScene();

    bool noteClick(const PointerEvent& event);
    /// A press that has found something for one search of the room is no miss for the others.
    void noteHit();
    void onFind(GHiddenObject& object);
    void countFind(const GHiddenObject& object);
    void aimFlight(GHiddenObject& object);
    void onHintUsed(int actionType);
    void handleMiss();
    void announceChange();

    void run(float dt);
    void advanceClock(float dt);
    [[nodiscard]] bool isWon() const { return m_found >= m_needed; }
    /// The state, or the one that a pause has interrupted.
    [[nodiscard]] State phase() const { return is(State::Pause) ? m_pausedIn : getState<State>(); }
    /// Goes on to "wait" if the game is won or its time is up.
    bool endIfOver();
    void interrupt(State deed);
    void finish();
    void countSession() const;
    void close();

    hidden::ListSettings m_settings;
    hidden::ListCells m_cells{*this, m_settings};
    hidden::Roster m_roster{*this, m_settings, m_cells};
    hidden::GameTime m_time{*this, m_settings};
    hidden::ListResults m_results{*this, m_settings};
    hidden::ListDisplays m_displays{*this};
    hidden::ListEffects m_effects{*this};
    hidden::Scorer m_scorer;
    hidden::ClickJudge m_clicks;
    hidden::SecondPicture m_secondPicture;
    hidden::HitTestScan m_scan;
    /// Shared, since it may set off the scripts that start the next game.
    std::shared_ptr<hidden::GHiddenAnomalyManager> m_anomaly;
    bool m_isDisturbed = false;
    Handle<GEffect> m_overlay;
    std::optional<int> m_session;
    int m_found = 0;
    int m_needed = 0;
    /// The table takes this many frames to settle after a cell has gone.
    int m_framesUntilChange = 0;
    bool m_missPending = false;
    State m_pausedIn = State::Run;
    float m_pausedAt = 0;
    PauseAsker m_pauseAsker{*this};
    KnownLevel m_level{*this, {"kit", "kind", "num"}};
    /// The state "init" came while the screen was not shown.
    bool m_isAskedToBegin = false;
};

} // namespace tessarine::viewer
