#pragma once

#include "viewer/core/GObject.h"
#include "viewer/core/options/KnownPlayer.h"
#include "viewer/games/common/Battle.h"
#include "viewer/games/common/PauseAsker.h"
#include "viewer/games/match3/battle/BattleDisplays.h"
#include "viewer/games/match3/battle/BattleItems.h"
#include "viewer/games/match3/battle/IBattleBoard.h"
#include "viewer/games/match3/battle/Regeneration.h"
#include "viewer/games/match3/battle/Spoils.h"

namespace tessarine::viewer {

/// A fight over a game, for hit points or against the time or the turns. It hears the game as its listener, and draws
/// nothing itself.
class GMatchBattle final : public GObject, public IBattle {
public:
    static constexpr ClassInfo kClass{"GMatchBattle", "matchbattle", TypeCode{61}};
    enum class State {
        Pause,
        Resume,
        FullHealing,
        SomeHealing,
        Skip,
        SmallDamage,
        GreatDamage,
        Bomb,
        Colour,
        DelayRegeneration,
        Shuffle,
        Cross,
        Clear,
        MoreTurns,
        MoreTime,
    };

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void onScreenVisit() override;
    void start() override;
    void timer(float dt) override;
    int say(GObject* from, Message message, int value) override;
    void sayToAll(Broadcast message) override;

    Mode mode() const override { return m_mode; }
    int turnsLeft() const override { return m_turns.value; }
    int timeLeftMs() const override { return truncateToInt(m_timeLeft); }
    void restoreLimit(const SavedLimit& limit) override;
    int scoreOfTurns() const override { return m_scoreOfTurns; }
    bool isOver() const override { return m_isOver; }
    [[nodiscard]] const match3::Duel& duel() const { return m_duel; }

private:
    void readParams() override;
    void reset() override;
    void goOn() override;
    bool needsReset() const override;
    /// As its game does, it goes on until one of them has ended.
    bool isPlayedOut() const override { return m_isOver || m_hasBoardEnded || m_wasGameDecided; }

    using Board = match3::IBattleBoard;
    using Panel = match3::BattleDisplays::Panel;
    enum class Outcome { Won, Lost, Undecided };

    void startFight();
    void fightAnew(bool wasOver);
    void introduceFighters();
    void applyLimit();
    void enterState(int code) override;
    /// What "resume" and the bonuses do.
    void act(State entered);
    /// Stops the clock, as a pause or an end does.
    void rest();
    /// False when the bonus had nothing to act on, and costs no item.
    bool applyBonus(State bonus);
    /// Gives more turns or time.
    void prolong(State bonus);
    void refresh();

    /// Null when the game is none of the boards that take items.
    [[nodiscard]] Board* board() const { return getParamObject<Board>("match"); }
    [[nodiscard]] bool boardIs(Board::Kind kind) const { return board() && board()->kind() == kind; }
    void setHintsStopped(bool stopped) const;
    void sendWantedRows();

    void onRemoval(int number, int count);
    void applyGain(const match3::Spoils::Gain& gain);
    void onTurnEnded();
    void judgeDefeat();
    void strikePlayer();
    void countTurn();
    void healPlayer(int amount);
    void damageEnemy(int amount);
    void regenerate(float dt);
    void countTime(float dt);
    [[nodiscard]] match3::Gauge turnsWith(int left) const { return {left, std::max(m_turns.most, left)}; }
    void showTime() const;
    void setScore(int score);

    void onGameWon();
    void onGameLost();
    /// A jewel board plays to its end first; for any other game the group fires at once.
    void runOut(Outcome outcome, std::string_view group);
    void conclude(Outcome outcome);
    /// Fires the group of an outcome. With nobody to tell, the game goes on.
    void tellEnd(std::string_view group);
    /// Whether there is still something to fight with and against.
    [[nodiscard]] bool canGoOn() const;
    [[nodiscard]] bool isGameDecided() const;
    /// Of a lost fight.
    [[nodiscard]] bool bringsBack(State bonus) const;
    /// Rests with a board that has ended, and tells that end if the board does not.
    void followBoard();
    [[nodiscard]] std::string periodKey() const;
    void storePeriod(int period);
    void loadPeriod();

    match3::BattleDisplays m_displays{*this};
    match3::BattleItems m_items{*this};
    match3::Spoils m_spoils;
    match3::Duel m_duel;
    match3::Regeneration m_regeneration;
    Mode m_mode = Mode::HitPoints;
    match3::Gauge m_turns{50, 50};
    /// These four are in milliseconds.
    int m_battleTime = 60'000;
    double m_timeLeft = 60'000;
    double m_elapsed = 0;
    double m_untilRegeneration = -1;
    int m_score = 0;
    int m_scoreOfTurns = 0;
    /// Since the last turn ended. One without a move does not count.
    bool m_hasMoved = false;
    /// In a battle by turns: what vanishes until the board rests is a bonus's doing, and no move.
    bool m_isHelped = false;
    /// Not paused, though the clock may be held for a move.
    bool m_isRunning = true;
    /// Somebody has let the clock run since the visit at which the fight began, and since the last pause.
    bool m_isStarted = false;
    PauseAsker m_pauseAsker{*this};
    bool m_hasWarned = false;
    /// Who fights.
    KnownPlayer m_player;
    bool m_isEnemyDown = false;
    /// From the end that was told until an item or a script lets the fight go on.
    bool m_isOver = false;
    bool m_hasBoardEnded = false;
    /// As of the last tick, so that what a win sets off at once may still strike the enemy.
    bool m_wasGameDecided = false;
    /// This visit has yet to start it.
    bool m_awaitsStart = true;
    /// From the beginning of a visit until the battle starts.
    bool m_isVisitBeginning = false;
    /// Those that scripts ask for meanwhile. They wait for the first frame, since the start of the fight or of its game
    /// would undo them.
    std::vector<int> m_earlyBonuses;
    std::optional<SavedLimit> m_restoredLimit;
    /// The player is down or out of turns, but the same turn may still turn out to have won the game.
    std::optional<Outcome> m_defeat;
};

} // namespace tessarine::viewer
