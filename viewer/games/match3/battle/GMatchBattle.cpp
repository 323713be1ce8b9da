/*
 * Runs a fight over a board game. Messages from the game become score, shields, healing and
 * damage, the end of a turn brings the enemy's strike or uses up a turn, and the timer moves the
 * healing or the clock on. A defeat found at the end of a turn waits for the next tick, so that
 * the game can still report a win. An end is first concluded, which saves it, and then told
 * through a group of objects. The fight rests until "resume" or a bonus lets it go on.
 */
#include "viewer/games/match3/battle/GMatchBattle.h"

#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/core/options/SaveSoon.h"
#include "viewer/core/services/IEconomy.h"

namespace tessarine::viewer {

using namespace match3;

namespace {

/// A parameter with its default.
struct Key {
    const char* name;
    int fallback;
};
constexpr Key kSeconds{"bltime", 60};
constexpr Key kTurns{"strturns", 50};
// Counts turns in a battle by turns, and seconds in one by time.
constexpr Key kWarningPoint{"lo_trigger", 1};
constexpr Key kSmallDamage{"vdmg1", 100};
constexpr Key kGreatDamage{"vdmg2", 200};
constexpr Key kBombs{"vbomb", 2};
constexpr Key kCrosses{"vcross", 2};
// Already in milliseconds, as it is added to the countdown as it stands. "bltime" and "vtime" are
// in seconds.
constexpr Key kRegenerationDelay{"vpause", 5000};
constexpr Key kMoreTurns{"vturns", 5};
constexpr Key kMoreSeconds{"vtime", 5};

int valueOf(const GObject& battle, Key key) {
    return battle.getParamInt(key.name, key.fallback);
}

int millisecondsOf(const GObject& battle, Key seconds) {
    // Widened before the multiplication, since an int product would overflow from 2,147,484
    // seconds on.
    return saturated(std::int64_t{valueOf(battle, seconds)} * kMillisecondsPerSecond);
}

} // namespace

StateNames GMatchBattle::stateNames() const {
    // The rows follow the order of `State`. `enterState` relies on that order too: whatever comes
    // after `Resume`, except `Clear`, counts as a bonus. The names matter as well, since the ids
    // of items and buttons are made from what follows "bonus".
    static constexpr StateName kStates[] = {
        {State::Pause, "pause", "Stops the battle"},
        {State::Resume, "resume", "Goes on after a pause"},
        {State::FullHealing, "bonus100hp", "Heals the player fully"},
        {State::SomeHealing, "bonus30hp", "Heals the player by 30 percent"},
        {State::Skip, "bonusskip", "Skips the enemy's next strike, or takes a move back"},
        {State::SmallDamage, "bonusdmg1", "Strikes the enemy a little"},
        {State::GreatDamage, "bonusdmg2", "Strikes the enemy hard"},
        {State::Bomb, "bonusbomb", "Throws bombs onto the board"},
        {State::Colour, "bonuscolor", "Removes the commonest colour"},
        {State::DelayRegeneration, "bonuspause", "Delays the enemy's healing"},
        {State::Shuffle, "bonusshuffle", "Mixes the board"},
        {State::Cross, "bonuscross", "Clears crosses of tokens"},
        {State::Clear, "clear", "Forgets the enemy's faster healing"},
        {State::MoreTurns, "bonusturns", "Gives more turns"},
        {State::MoreTime, "bonustime", "Gives more time"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

// Not in `start`: a script that starts earlier may have resumed the battle by then.
void GMatchBattle::onScreenVisit() {
    m_awaitsStart = m_isVisitBeginning = true;
    if (begins()) {
        recordState(State::Pause);
        m_isRunning = true;
        m_isStarted = false;
    } else if (!m_isRunning && !m_isStarted && m_pauseAsker.isGone()) {
        // Undoes a pause that was asked for, once its asker is gone. An end is not undone here if
        // the fight had been started, because `rest` leaves `m_isStarted` as it is.
        recordState(State::Resume);
        m_isRunning = m_isStarted = true;
    }
}

void GMatchBattle::readParams() {
    m_spoils = Spoils(params());
    m_regeneration = Regeneration::read(params());
    // Has to follow the line above, since it may replace the period that was just read with a
    // stored one.
    loadPeriod();
    // Only the strike is taken over. The gauges belong to the running fight and would be refilled
    // by the rest.
    m_duel.strike = Duel::read(params()).strike;
}

// With an unchanged "eregen" the countdown goes on from where it was.
void GMatchBattle::goOn() {
    if (isAnotherGiven({"eregen"}))
        m_untilRegeneration = m_regeneration.period;
}

bool GMatchBattle::needsReset() const {
    // After the end of a kept battle, `start` has the next visit fight another.
    return m_isOver ? !m_awaitsStart : isAnotherGiven({"pshields", "php", "eshields", "ehp", "begehp", "fight"});
}

void GMatchBattle::reset() {
    m_untilRegeneration = m_regeneration.period;
    m_duel = Duel::read(params());
    // The exchange comes first in the condition, so the end is forgotten even when "fight" is
    // given.
    const bool wasOver = std::exchange(m_isOver, false) || isGiven("fight");
    m_hasMoved = m_isEnemyDown = false;
    if (!m_awaitsStart)
        fightAnew(wasOver);
    // Its game begins first, and may take up a saved one.
    m_awaitsStart |= isGiven("fight");
}

/// The fighters begin anew, and after the end or for the next monster also the time and the turns.
void GMatchBattle::fightAnew(bool wasOver) {
    // `startFight` clears this flag although the board is still the same. `followBoard` would then
    // take an old ending for a new one and conclude it again.
    const bool hasBoardEnded = m_hasBoardEnded;
    if (wasOver)
        startFight();
    m_hasBoardEnded = hasBoardEnded;
    introduceFighters();
    // A jewel board has played to its end, or is about to.
    if (Board* game = wasOver ? board() : nullptr)
        game->cancelFinish();
}

void GMatchBattle::sayToAll(Broadcast message) {
    // What a script sets from now on counts for the next visit.
    m_awaitsStart |= message == Broadcast::Leave;
    GObject::sayToAll(message);
}

void GMatchBattle::start() {
    GObject::start();
    m_awaitsStart = m_isVisitBeginning = false;
    // A kept game that begins anew has a fight of its own.
    const GObject* game = getParamObject("match");
    if (begins() || (game && game->isFrozen() && game->begins()))
        startFight();
    // Has to come after `startFight`, which would overwrite the restored time, turns and score,
    // and before the displays are filled from them.
    applyLimit();
    introduceFighters();
    refresh();
}

// Sets the values but shows none of them, so both callers go on to `introduceFighters`.
void GMatchBattle::startFight() {
    m_player.follow(engine());
    m_duel = Duel::read(params());
    m_mode = static_cast<Mode>(getParamInt("mode"));
    // Comes before the countdown is set, which takes over the period found here.
    loadPeriod();
    m_untilRegeneration = m_regeneration.period;
    m_timeLeft = m_battleTime = millisecondsOf(*this, kSeconds);
    m_turns.value = m_turns.most = valueOf(*this, kTurns);
    m_elapsed = 0;
    setScore(m_scoreOfTurns = 0);
    m_hasWarned = m_hasMoved = m_isEnemyDown = m_isOver = m_hasBoardEnded = false;
    m_defeat.reset();
    setParamInt("game_turns", 0);
}

// A limit that arrives before `start` is kept for it, since `startFight` would overwrite the
// values. A later one applies at once.
void GMatchBattle::restoreLimit(const SavedLimit& limit) {
    m_restoredLimit = limit;
    if (m_awaitsStart)
        return;
    applyLimit();
    introduceFighters();
}

void GMatchBattle::applyLimit() {
    // Taking the value out makes it count only once. What is left means turns or milliseconds
    // depending on the mode, and is ignored in a battle for hit points. Score and turn count come
    // back in every mode, but only if at least one turn had been played.
    const std::optional<SavedLimit> saved = std::exchange(m_restoredLimit, std::nullopt);
    if (!saved)
        return;
    if (m_mode == Mode::Turns)
        m_turns.value = saved->left;
    else if (m_mode == Mode::Time)
        m_timeLeft = saved->left;
    if (saved->turns > 0) {
        setScore(m_scoreOfTurns = saved->score);
        setParamInt("game_turns", saved->turns);
    }
}

void GMatchBattle::introduceFighters() {
    const auto introduce = [this](Panel panel, Gauge gauge) {
        m_displays.show(panel, gauge);
        m_displays.showMost(panel, gauge.most);
    };
    // The counter still shows that of the last battle.
    setObjectValue(getParamObject("objscore"), m_score);
    introduce(Panel::PlayerShields, m_duel.player.shields);
    introduce(Panel::PlayerHitPoints, m_duel.player.hitPoints);
    introduce(Panel::EnemyShields, m_duel.enemy.shields);
    if (m_mode == Mode::HitPoints) {
        introduce(Panel::Enemy, m_duel.enemy.hitPoints);
    } else if (m_mode == Mode::Turns) {
        introduce(Panel::Enemy, m_turns);
    } else if (m_mode == Mode::Time) {
        showTime();
        m_displays.showMost(Panel::Enemy, m_battleTime);
    }
}

void GMatchBattle::enterState(int code) {
    const auto entered = static_cast<State>(code);
    // A bonus was given for the fight of its day.
    if (entered > State::Resume && engine().telling.isAgain)
        return;
    const bool isBonus = entered > State::Resume && entered != State::Clear;
    if (isBonus && m_isVisitBeginning)
        return m_earlyBonuses.push_back(code);
    // Nor does one act on a game that has ended, or cost its item.
    if (isBonus && m_wasGameDecided && isGameDecided())
        return;
    if (entered == State::Pause) {
        // `rest` clears `m_isRunning` too. With both flags down, a game that releases its clock
        // cannot end this pause.
        m_isStarted = false;
        m_pauseAsker.follow();
        return rest();
    }
    // Only "resume" ends a pause, unless a bonus brings back a fight that had ended.
    const bool staysPaused = entered != State::Resume && is(State::Pause) && !m_isOver && canGoOn();
    // Recorded before `act`, which finds the item through the name of the current state.
    recordState(code);
    if (!staysPaused)
        m_isRunning = m_isStarted = true;
    act(entered);
    // The bonus may itself have led to another state, which is then left alone. Otherwise the
    // pause returns, and the hints that `refresh` has let go are stopped again.
    if (staysPaused && is(entered)) {
        recordState(State::Pause);
        setHintsStopped(true);
    }
}

void GMatchBattle::rest() {
    m_isRunning = false;
    recordState(State::Pause);
    setHintsStopped(true);
}

void GMatchBattle::act(State entered) {
    // Read before the bonus acts, since that can change the state. A strike that fells the enemy
    // ends in "pause", from which no item could be found.
    const std::string_view name = getStateName();
    switch (entered) {
    case State::Resume:
        // An enemy at zero is beaten, and one at its most has healed completely. Either way the
        // fight is decided, and `rest` puts the pause back in place of the "resume" just recorded.
        if (m_mode == Mode::HitPoints && (m_duel.enemy.hitPoints.isEmpty() || m_duel.enemy.hitPoints.isFull())) {
            // What the player has bought meanwhile may still hurt a healed enemy.
            m_items.refreshButtons();
            return rest();
        }
        break;
    case State::Clear:
        // `storePeriod` needs the options to exist. The period read anew from the parameters
        // replaces the one that earlier wins and losses have led to.
        if (engine().options())
            storePeriod(m_regeneration.period = Regeneration::read(params()).period);
        return;
    case State::MoreTurns:
    case State::MoreTime:
        // This pays with `use` by itself, so `take` must not follow.
        prolong(entered);
        break;
    default:
        if (applyBonus(entered))
            m_items.take(name);
    }
    if (canGoOn()) {
        m_isOver = false;
        // The last bombs of a lost game may hurt a healed enemy too. The clock that they held is then released, which
        // is no reason to play on.
        if (Board* game = entered != State::Resume ? board() : nullptr) {
            game->judgeLossAgain();
            game->cancelFinish();
        }
    }
    refresh();
}

void GMatchBattle::prolong(State bonus) {
    // They would be lost on a game that is won, and on a battle that goes by something else.
    if (m_duel.enemy.hitPoints.isEmpty() || m_mode != (bonus == State::MoreTurns ? Mode::Turns : Mode::Time))
        return;
    if (bonus == State::MoreTurns) {
        addPoints(m_turns.value, valueOf(*this, kMoreTurns));
        // With 48 of 50 turns left, 5 more make 53, and the display then gets 53 as its most too.
        m_displays.show(Panel::Enemy, turnsWith(m_turns.value));
    } else {
        m_timeLeft += millisecondsOf(*this, kMoreSeconds);
        // The warning may come again when the longer time runs low.
        m_hasWarned = false;
    }
    m_items.use(getStateName());
}

bool GMatchBattle::applyBonus(State bonus) {
    constexpr std::int64_t kSomePercent = 30;
    const int mostHitPoints = m_duel.player.hitPoints.most;
    // Taken before the healing. Afterwards a fully healed player would look as if there had been
    // nothing to heal, and the item would cost nothing.
    const bool isHurt = !m_duel.player.hitPoints.isFull();
    Board* game = board();
    // Skipping touches the board only where it takes back a move. Elsewhere it concerns the
    // enemy's strike and needs no board.
    const bool changesBoard = bonus == State::Bomb || bonus == State::Colour || bonus == State::Shuffle ||
                              bonus == State::Cross || (bonus == State::Skip && boardIs(Board::Kind::Collapse));
    if ((m_isOver && !bringsBack(bonus)) ||
        (changesBoard && (!game || game->isOver() || game->kind() == Board::Kind::Numbers)))
        return false;
    // Any other bonus sets nothing off before the player's next move.
    m_isHelped |= m_mode == Mode::Turns && (bonus == State::Colour || bonus == State::Shuffle ||
                                            (bonus == State::Bomb && boardIs(Board::Kind::Collapse)));
    // Bombs and crosses pass this to the board, which pays for the item by calling it. The name is
    // captured now because the state may be another by then, and the handle makes the call do
    // nothing once the battle is gone.
    const auto payLater = [battle = Handle<GMatchBattle>(this), name = getStateName()] {
        if (!battle)
            return;
        battle->m_items.take(name);
        battle->m_items.refreshButtons();
    };
    switch (bonus) {
    case State::FullHealing:
        healPlayer(mostHitPoints);
        return isHurt;
    case State::SomeHealing:
        // Multiplied before it is divided: 1000 hit points give 300, and 55 give 16. The 64-bit
        // constant keeps the product from overflowing.
        healPlayer(static_cast<int>(mostHitPoints * kSomePercent / 100));
        return isHurt;
    case State::Skip:
        if (boardIs(Board::Kind::Collapse))
            return game->takeBackMove();
        // The exchange returns the old value, so a second skip before the next strike reports
        // false and costs no item.
        return m_mode == Mode::HitPoints && m_duel.strike > 0 && !std::exchange(m_duel.skipsStrike, true);
    case State::SmallDamage:
    case State::GreatDamage:
        if (m_duel.enemy.hitPoints.isEmpty())
            return false;
        damageEnemy(valueOf(*this, bonus == State::SmallDamage ? kSmallDamage : kGreatDamage));
        return true;
    case State::Bomb:
        return game->useBombs(valueOf(*this, kBombs), payLater);
    case State::Colour:
        game->removeMostCommon();
        return true;
    case State::DelayRegeneration:
        // A negative period means that the enemy does not heal, so there is nothing to delay.
        if (m_mode != Mode::HitPoints || m_regeneration.period < 0)
            return false;
        m_untilRegeneration += valueOf(*this, kRegenerationDelay);
        return true;
    case State::Shuffle:
        game->reshuffle();
        return true;
    case State::Cross:
        return game->useCrosses(valueOf(*this, kCrosses), payLater);
    default:
        return false;
    }
}

// A player at zero needs healing first. Otherwise the fight was lost to an enemy that has healed,
// and only damage opens it again.
bool GMatchBattle::bringsBack(State bonus) const {
    if (m_mode != Mode::HitPoints || m_duel.enemy.hitPoints.isEmpty())
        return false;
    return m_duel.player.hitPoints.isEmpty() ? bonus == State::FullHealing || bonus == State::SomeHealing
                                             : bonus == State::SmallDamage || bonus == State::GreatDamage;
}

bool GMatchBattle::isGameDecided() const {
    const auto* game = getParamObject<IFoughtGame>("match");
    return game && game->isDecided();
}

bool GMatchBattle::canGoOn() const {
    const Gauge& enemy = m_duel.enemy.hitPoints;
    if (enemy.isEmpty())
        return false;
    // A full enemy counts as an end here, which is why a fight starts with it below its most, by
    // default at 500 of 1000.
    if (m_mode == Mode::HitPoints)
        return !enemy.isFull() && !m_duel.player.hitPoints.isEmpty();
    return m_mode == Mode::Time ? m_timeLeft > 0 : !m_turns.isEmpty();
}

void GMatchBattle::refresh() {
    setHintsStopped(false);
    m_items.refreshButtons();
}

void GMatchBattle::setHintsStopped(bool stopped) const {
    if (Board* game = board())
        game->setHintsStopped(stopped);
}

void GMatchBattle::sendWantedRows() {
    constexpr float kUsualPointsPerRow = 300;
    // At 300 points a row, an enemy with 500 hit points left asks for 1 row, as the fraction is
    // dropped. The check for a positive value below guards the division.
    const float pointsPerRow = getParamFloat("rows_coef", kUsualPointsPerRow);
    GObject* game = getParamObject("match");
    // A battle would take the message for a win.
    if (game && !game->as<IBattle>() && pointsPerRow > 0 && !boardIs(Board::Kind::Jewel) &&
        !boardIs(Board::Kind::Collapse))
        game->say(this, battle::kWantedRows, truncateToInt(m_duel.enemy.hitPoints.value / double{pointsPerRow}));
}

int GMatchBattle::say(GObject* from, Message message, int value) {
    // The points of the move that has felled the enemy still count.
    if (m_isOver && !m_isEnemyDown)
        return 0;
    if (message == battle::kRemoval) {
        const auto* game = from ? from->as<IFoughtGame>() : nullptr;
        // Once set, this holds until the turn ends. Removals that a bonus has caused leave it as
        // it was, so they use up no turn.
        m_hasMoved = m_hasMoved || (!m_isHelped && (value == 0 || !from || (game && game->removesByMoves())));
        onRemoval(battle::removalKind(value), battle::removalCount(value));
    } else if (message == battle::kTurnEnded) {
        onTurnEnded();
    } else if (message == battle::kWon) {
        onGameWon();
    } else if (message == battle::kLost && !m_isEnemyDown) {
        onGameLost();
    } else if (message == battle::kHoldClock) {
        // Unlike a pause that was asked for, this leaves `m_isRunning` and `m_isStarted` alone.
        // The release below looks at them to see whether it may resume.
        setHintsStopped(true);
        recordState(State::Pause);
    } else if (message == battle::kReleaseClock && (value == 1 ? m_isRunning : m_isStarted)) {
        state(State::Resume);
    }
    return 0;
}

void GMatchBattle::setScore(int score) {
    m_score = score;
    setParamInt("mode_score", score);
}

void GMatchBattle::onRemoval(int number, int count) {
    const Spoils::Gain gain = m_spoils.of(number, count);
    setScore(saturated(std::int64_t{m_score} + gain.points));
    // Whoever has heard of the end may have chosen the next player.
    if (!m_isOver || !m_player.hasChanged(engine()))
        m_displays.showScore(m_score);
    // The turn itself is used up only when it ends, but the display runs ahead: with 50 left it
    // shows 49 as soon as a move has removed something. The lower bound keeps it from going below
    // 0.
    if (m_mode == Mode::Turns && m_hasMoved)
        m_displays.showTurn(turnsWith(std::max(m_turns.value, 1) - 1));
    else if (m_mode == Mode::HitPoints)
        applyGain(gain);
}

void GMatchBattle::applyGain(const Spoils::Gain& gain) {
    switch (gain.use) {
    case Spoils::Use::Shields:
        m_duel.player.shields.add(gain.points);
        return m_displays.show(Panel::PlayerShields, m_duel.player.shields);
    case Spoils::Use::Healing:
        return healPlayer(gain.points);
    case Spoils::Use::Dodge:
        // Gathered until the next strike, which they weaken: 30 points turn a strike of 100 into
        // 70.
        return addPoints(m_duel.dodge, gain.points);
    case Spoils::Use::Coins:
        // Without an economy the damage is left out as well.
        if (auto* economy = getParamObject<IEconomy>("economics")) {
            economy->addRes1(gain.points, true);
            economy->state(IEconomy::kStateUpdate);
            damageEnemy(gain.damage);
        }
        break;
    case Spoils::Use::Damage:
        return damageEnemy(gain.damage);
    case Spoils::Use::None:
        break;
    }
}

void GMatchBattle::healPlayer(int amount) {
    m_duel.player.hitPoints.add(amount);
    m_displays.show(Panel::PlayerHitPoints, m_duel.player.hitPoints);
}

void GMatchBattle::damageEnemy(int amount) {
    Fighter& enemy = m_duel.enemy;
    // The rest of a move still arrives after the enemy has fallen. This keeps the win from being
    // told twice.
    if (enemy.hitPoints.isEmpty())
        return;
    if (enemy.suffer(amount) == Fighter::Hit::Shields)
        return m_displays.show(Panel::EnemyShields, enemy.shields);
    // Setting the member lets `say` go on listening after the end, so that the remaining points of
    // this move count.
    const bool isDown = m_isEnemyDown = enemy.hitPoints.isEmpty();
    sendWantedRows();
    // In any other battle the time or the turns stand there.
    if (m_mode == Mode::HitPoints)
        m_displays.show(Panel::Enemy, enemy.hitPoints);
    if (!isDown)
        return;
    conclude(Outcome::Won);
    tellEnd("nst");
    // Comes after the group has fired, so the battle is left paused whatever the group has set off
    // by then.
    rest();
}

void GMatchBattle::onTurnEnded() {
    // Taken over only here, so during a turn `scoreOfTurns` still gives the score at the end of
    // the last one.
    m_scoreOfTurns = m_score;
    m_isHelped = false;
    if (!std::exchange(m_hasMoved, false))
        return;
    // Counted before the look at `m_isOver`, so the turn that has felled the enemy is included.
    setParamInt("game_turns", std::int64_t{getParamInt("game_turns")} + 1);
    if (m_isOver)
        return;
    if (m_mode == Mode::HitPoints)
        strikePlayer();
    else if (m_mode == Mode::Turns)
        countTurn();
}

void GMatchBattle::strikePlayer() {
    Fighter& player = m_duel.player;
    // The skip is used up even when the enemy is already down. A skipped strike never reaches
    // `takeStrike`, so the dodge points stay for the next one.
    if (std::exchange(m_duel.skipsStrike, false) || m_duel.enemy.hitPoints.isEmpty())
        return;
    if (player.suffer(m_duel.takeStrike()) == Fighter::Hit::Shields)
        return m_displays.show(Panel::PlayerShields, player.shields);
    m_displays.show(Panel::PlayerHitPoints, player.hitPoints);
    if (player.hitPoints.isEmpty())
        m_defeat = Outcome::Lost;
}

void GMatchBattle::countTurn() {
    m_turns.take(1);
    // A jewel board is asked to finish at once. For other boards the defeat waits for
    // `judgeDefeat`.
    if (m_turns.isEmpty() && boardIs(Board::Kind::Jewel))
        runOut(Outcome::Undecided, "nst_f");
    else if (m_turns.isEmpty())
        m_defeat = Outcome::Undecided;
    // Equality lets the warning fire as the count passes this point, by default with 1 turn left.
    // Turns gained later can bring it about again.
    if (m_turns.value == valueOf(*this, kWarningPoint))
        setStateObjects("nst_t");
    m_displays.showTurn(turnsWith(m_turns.value));
}

// Not at the end of the turn: a game tells of that before it looks whether it is won.
void GMatchBattle::judgeDefeat() {
    // Taken out in any case. If the board has ended meanwhile, the defeat is dropped and the
    // board's own ending counts.
    const std::optional<Outcome> defeat = std::exchange(m_defeat, std::nullopt);
    if (!defeat || m_hasBoardEnded || (board() && board()->isOver()))
        return;
    conclude(*defeat);
    // First, so that a script can go on with the battle. An enemy that healed meanwhile would tell of the loss again.
    rest();
    tellEnd("nst_f");
}

void GMatchBattle::followBoard() {
    const Ending ending = board() ? board()->ending() : Ending::None;
    // Updated before any return, so an ending is handled only on the tick that first sees it. The
    // flag falls again when the board no longer reports one.
    const bool hadEnded = std::exchange(m_hasBoardEnded, ending != Ending::None);
    if (hadEnded || m_isOver || (ending != Ending::UntoldWin && ending != Ending::UntoldLoss))
        return;
    const bool isWon = ending == Ending::UntoldWin;
    conclude(isWon ? Outcome::Won : Outcome::Lost);
    // An item may still change the board, and then the fight goes on with it.
    if (isWon)
        setStateObjects("nst");
    else
        board()->tellLossBy([this] { setStateObjects("nst_f"); });
}

void GMatchBattle::timer(float dt) {
    GObject::timer(dt);
    // The list is emptied before the loop, because a bonus that still comes too early is put back
    // into it by `enterState`.
    for (const int bonus : std::exchange(m_earlyBonuses, {}))
        state(bonus);
    // Goes first, since `judgeDefeat` looks at the flag that is set here.
    followBoard();
    judgeDefeat();
    m_wasGameDecided = isGameDecided();
    // It has nothing to show itself, and may lie beside the board's window.
    const GObject* game = getParamObject("match");
    const GObject* place = game ? game->parent() : parent();
    if (is(State::Pause) || m_isOver || m_hasBoardEnded || m_wasGameDecided || (place && !place->isInSight()))
        return;
    m_elapsed += dt;
    if (m_mode == Mode::HitPoints)
        regenerate(dt);
    else if (m_mode == Mode::Time && m_timeLeft > 0)
        countTime(dt);
}

void GMatchBattle::regenerate(float dt) {
    Gauge& hitPoints = m_duel.enemy.hitPoints;
    // The countdown is the last part of the condition, so it stands still while the enemy is full,
    // down or does not heal at all.
    if (m_regeneration.period < 0 || hitPoints.isFull() || hitPoints.isEmpty() || (m_untilRegeneration -= dt) > 0)
        return;
    // Asked before the healing is added, so the next wait depends on the hit points that the enemy
    // had until now.
    m_untilRegeneration = m_regeneration.nextWait(m_elapsed, hitPoints.value, hitPoints.most);
    hitPoints.add(m_regeneration.amount);
    const bool isHealed = hitPoints.isFull();
    sendWantedRows();
    m_displays.show(Panel::Enemy, hitPoints);
    if (isHealed)
        runOut(Outcome::Lost, "nst_r");
}

void GMatchBattle::countTime(float dt) {
    constexpr double kWarningLeadMs = 500;
    m_timeLeft = std::max(m_timeLeft - dt, 0.0);
    // With the default of 1 second, the warning comes once less than 1000 + 500 ms are left. The
    // flag is exchanged last, so it is not set before that point.
    if (m_timeLeft <= 0)
        runOut(Outcome::Undecided, "nst_f");
    else if (m_timeLeft < millisecondsOf(*this, kWarningPoint) + kWarningLeadMs && !std::exchange(m_hasWarned, true))
        setStateObjects("nst_t");
    showTime();
}

void GMatchBattle::showTime() const {
    // Time gained can exceed the original: 63 s left of 60 s are shown as 63 of 63.
    m_displays.showTime({timeLeftMs(), std::max(m_battleTime, timeLeftMs())});
}

void GMatchBattle::onGameWon() {
    // The last turn may have left a defeat waiting, and a win on the same turn overrules it.
    m_defeat.reset();
    constexpr float kUsualFactor = 2;
    setScore(truncateToInt(m_score * double{getParamFloat("score_mult", kUsualFactor)}));
    // The move that has cleared the board may have felled the enemy too.
    if (!m_isEnemyDown) {
        conclude(Outcome::Won);
        tellEnd("nst");
    }
    // At zero, `canGoOn` is false in every mode, so neither "resume" nor a bonus opens the won
    // fight again.
    m_duel.enemy.hitPoints.value = 0;
    rest();
}

void GMatchBattle::onGameLost() {
    conclude(Outcome::Lost);
    const bool isOwnBoard = boardIs(Board::Kind::Match) || boardIs(Board::Kind::Jewel);
    // A board that has played to its end cannot go on, so somebody has to hear of it.
    const bool tellsHealing = m_mode == Mode::HitPoints && (!isOwnBoard || params().findChild("nst_r"));
    tellEnd(tellsHealing ? "nst_r" : isOwnBoard ? "nst_f" : "nst_f1");
    // In a battle for hit points a full enemy marks the loss: "resume" then only rests again,
    // until damage brings the fight back.
    m_duel.enemy.hitPoints.value = m_duel.enemy.hitPoints.most;
    rest();
}

void GMatchBattle::runOut(Outcome outcome, std::string_view group) {
    conclude(outcome);
    if (boardIs(Board::Kind::Jewel))
        board()->requestFinish();
    else
        tellEnd(group);
}

void GMatchBattle::tellEnd(std::string_view group) {
    // Set before the group fires. If that lets the fight go on at once, the flag is cleared again,
    // and setting it afterwards would undo this.
    m_isOver = params().findChild(group) != nullptr;
    setStateObjects(group);
}

void GMatchBattle::conclude(Outcome outcome) {
    setHintsStopped(true);
    saveSoon(engine());
    GOptions* options = engine().options();
    if (!options)
        return;
    options->setInt("time_spent_match", truncateToInt(m_elapsed));
    // Running out of time or turns is neither a win nor a loss, and leaves the stored period as it
    // is.
    if (outcome != Outcome::Undecided)
        storePeriod(m_regeneration.periodAfter(outcome == Outcome::Won));
}

// For the id 7 this gives "matchbattle7regen". The same key with "of" at its end holds the
// "eregen" that the period belongs to.
std::string GMatchBattle::periodKey() const {
    return formatText("matchbattle%dregen", id());
}

void GMatchBattle::storePeriod(int period) {
    // Both callers have made sure that there are options.
    GOptions& options = *engine().options();
    options.setPlayerInt(periodKey(), period);
    options.setPlayerInt(periodKey() + "of", getParamInt("eregen", -1));
}

void GMatchBattle::loadPeriod() {
    const GOptions* options = engine().options();
    if (!options || !m_regeneration.adapts())
        return;
    const int designed = getParamInt("eregen", -1);
    // It comes from a monster that heals at another pace.
    const bool isAnothers = getParamInt("fight") > 0 && options->getPlayerInt(periodKey() + "of", designed) != designed;
    // If 4000 was stored for an "eregen" of 5000 and the next fight brings 3000, then 3000 is
    // used. With the same "eregen" the stored 4000 holds, and with nothing stored the parameter
    // does.
    m_regeneration.period = isAnothers ? designed : options->getPlayerInt(periodKey(), designed);
}

} // namespace tessarine::viewer
