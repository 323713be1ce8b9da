/*
 * Runs the bubble game as a state machine in fixed time steps. `timer` cuts the elapsed time into
 * steps; a step lets `work` and `workOnSwingingField` test whether the current state is done, and
 * `go` then records the next state and runs its entry in `enter`. Scripts come in through
 * `enterState` and `say`, the pointer through `handle`, which turns its position into field
 * coordinates. The rules and the board live in `m_play`, while `m_running` gates steps, input and
 * drawing. What is queued for the scenery goes out through `deliver` at the end of these entry
 * points.
 */
#include "viewer/games/bubbles/scene/GBubbleShooter.h"

#include "viewer/base/Log.h"
#include "viewer/core/DrawScope.h"
#include "viewer/core/Engine.h"
#include "viewer/games/bubbles/scene/BoardPainter.h"
#include "viewer/games/bubbles/storage/SavedGame.h"
#include "viewer/media/render/IGRender.h"

namespace tessarine::viewer::bubbles {
namespace {

// The test in `work` is strict and the state's clock is advanced before it, so the shot leaves in
// the sixth step: after five steps the clock equals this value, which is not yet enough.
constexpr int kShotPrepareMs = 5 * kStepMs;
/// The rest of a longer stall is dropped.
constexpr int kMostStepsAtOnce = 6;

} // namespace

GBubbleShooter::GBubbleShooter(Engine& engine, GDataPtr params, Generation generation)
    : GObject(engine, std::move(params)), m_play(*this, generation) {}

// The origin is cut to whole units and set for the first generation only. `draw` subtracts it and
// `handle` adds it, so both must use the same value or the aim would miss what is seen.
void GBubbleShooter::readParams() {
    m_play.settings = ShooterSettings(params(), m_field.generation());
    m_play.resources.load(params());
    if (!m_field.isSecond())
        m_scenery.origin = {std::trunc(clip.getDx()), std::trunc(clip.getDy())};
}

void GBubbleShooter::getResources(ResourceLists& lists) {
    GObject::getResources(lists);
    GBSRes::list(params(), lists);
}

// A start is left to `start`; here a pause ends only once its asker is gone.
void GBubbleShooter::onScreenVisit() {
    if (is(State::Pause) && !begins() && m_pauseAsker.isGone())
        resume();
}

void GBubbleShooter::start() {
    ensureInit().GObject::start();
    // The base's start may leave the object destroyed, and then no game may be set up in it.
    if (isDestroyed())
        return;
    // On a return the board stays as it is and just its displays are filled again. The flag lasts
    // until the first step, which begins anew if the game still waits in `CheckResult`.
    m_isBack = !begins();
    m_isBack ? showAgain() : beginAnew();
}

// `m_running` is set before `go`, because a level that fails to load clears it again through
// `stop`, and the check after `go` relies on that. The save comes after the new game, since it is
// laid over a field that must already have its size.
void GBubbleShooter::beginAnew() {
    stop();
    m_player.follow(engine());
    m_knownLevel.follow();
    m_running = true;
    go(params().has("levelFile") ? State::NewGameFromConfig : State::NewGame);
    if (!m_running)
        return;
    if (std::optional<SavedGame> saved = m_play.loadSavedGame(); saved && restore(*saved))
        go(State::RestoreGame);
    onStarted();
    m_scenery.deliver();
}

// The sizes are compared before anything is changed, so a save that does not fit leaves the new
// game whole.
bool GBubbleShooter::restore(SavedGame& saved) {
    if (saved.cells.size() != m_field.cells().size())
        return false;
    m_play.restore(saved);
    return true;
}

void GBubbleShooter::failToLoad(const std::string& reason) {
    logError("\n%s", reason.c_str());
    logWithConsole("\n%s::state(gsNewGameFromConfig): file not found", getClassName());
    stop();
}

// Leaves an empty field of no columns and no rows. The save is not touched, so a later start can
// take it up.
void GBubbleShooter::stop() {
    m_running = m_isBattleOver = false;
    m_unspentMs = 0;
    m_marker.release();
    m_scenery.clear();
    m_play.reset(0, 0, 1);
}

void GBubbleShooter::sayToAll(Broadcast message) {
    GObject::sayToAll(message);
    if (!UseWatch::isDue(message))
        return;
    // With another player in place nothing is written, or this game would land in his save.
    if (!m_player.hasChanged(engine())) {
        followBattle();
        saveUse();
        // A loss that "delegateLose" has left to a script counts when the player goes without an answer.
        if (playState() == State::CheckResult && (message == Broadcast::Leave || message == Broadcast::Close))
            m_play.forgetSave();
    }
    if (message != Broadcast::Leave)
        return;
    // A game that stays keeps `m_running` and its board, and gives up just the marker and the
    // scenery.
    if (!staysOnLeave())
        return stop();
    m_marker.release();
    m_scenery.clear();
}

// Before the first shot there is a use to save only between shots. While a shot is under way the
// board is not written, just the battle's limit.
void GBubbleShooter::saveUse() {
    const bool isBetweenShots = playState() == State::Normal;
    if (m_running && (isBetweenShots || m_board.record.shots > 0) && !m_player.hasChanged(engine()))
        m_play.saveUse(isBetweenShots);
}

void GBubbleShooter::followBattle() {
    const bool isBattleOver = m_running && m_play.battle.isOver();
    // Acts on a change only. When the battle ends, false turns to true and the save is forgotten;
    // when an item revives it, true turns to false and the save is written again. Steps in between
    // find both values equal and return.
    if (std::exchange(m_isBattleOver, isBattleOver) == isBattleOver)
        return;
    if (isBattleOver)
        m_play.forgetSave();
    else
        m_play.save(playState() == State::Normal);
}

void GBubbleShooter::showAgain() {
    m_scenery.show("stv", m_board.record.stepsLeft);
    m_scenery.showScore(m_board.record.score);
    m_scenery.deliver();
}

// Listens to the battle's own listener alone. The order is stored first; in `Normal` that state is
// asked for again, because orders are served as a turn begins. In other states it waits in
// `rowOrders`.
int GBubbleShooter::say(GObject* from, Message message, int value) {
    if (!m_running || message != battle::kWantedRows || !from || from != m_play.battle.listener())
        return 0;
    logMessage("\n%s::say SAY_INC %d", getClassName(), value);
    m_play.rowOrders.want(value);
    if (is(State::Normal))
        state(static_cast<int>(State::Normal));
    return 0;
}

void GBubbleShooter::enterState(int code) {
    const auto state = static_cast<State>(code);
    const bool isHelp =
        state == State::Hint || state == State::Swap || state == State::Rainbow || state == State::DeleteBottom;
    // It was given for the game of its day.
    if (isHelp && engine().telling.isAgain)
        return;
    // To play on with the field that has popped would be to win it.
    const bool wasOver = isOver();
    // Scripts show the aim after each shot, also after the last.
    if (wasOver && state == State::CursorOn)
        return;
    // `act` comes first and works even over an ended game, as its actions leave the state alone.
    // Another state is entered only while the game is undecided, and whatever still flies or moves
    // is broken off before that.
    if (!act(state) && m_running) {
        if (state == State::Pause) {
            pause();
        } else if (state == State::Resume) {
            resume();
        } else if (!wasOver) {
            m_play.interrupt();
            go(state);
        }
    }
    m_scenery.deliver();
}

// A second pause must not overwrite `m_pausedState` with `Pause`, or resuming would never leave
// it. `recordState` is used instead of `go` so that the state's clock and the published rows stay
// as they were.
void GBubbleShooter::pause() {
    if (!is(State::Pause))
        m_pausedState = getState<State>();
    m_hasPaused = true;
    m_pauseAsker.follow();
    recordState(State::Pause);
}

// Entering `Normal` again also serves row orders that came in during the pause.
void GBubbleShooter::resume() {
    if (!m_hasPaused) {
        m_scenery.clear();
        m_play.interrupt();
        go(State::NewGame);
    } else if (is(State::Pause)) {
        // Any other entry would launch or count the same shot twice.
        m_pausedState == State::Normal ? go(m_pausedState) : recordState(m_pausedState);
    }
}

// The state and its clock are set before `enter`, which may itself call `go`. `RestoreGame`, for
// one, passes straight on to `FieldAppear`, so after this call the current state need not be
// `state`.
void GBubbleShooter::go(State state) {
    recordState(state);
    m_stateMs = 0;
    // The rows are published before they move: those about to come count already, and the one
    // about to leave counts no more.
    m_play.publishRows(state == State::AddRow ? m_play.rowsToAdd : (state == State::RemoveRow ? -1 : 0));
    enter(state);
}

bool GBubbleShooter::act(State state) {
    switch (state) {
    case State::Hint:
    case State::Swap:
        // Without a running game the request is still reported as handled, so that it never
        // becomes a state.
        if (m_running) {
            state == State::Hint ? m_play.hint() : m_play.swapBubbles();
            m_play.save(playState() == State::Normal);
        }
        return true;
    case State::CursorOn:
    case State::CursorOff:
        m_play.switchCursor(state == State::CursorOn);
        return true;
    default:
        return false;
    }
}

void GBubbleShooter::enter(State state) {
    switch (state) {
    case State::Gover:
        // If the script names neither a win nor a loss, the game stays in `Gover`, where `work`
        // does nothing.
        return goIf(m_play.endOnRequest(), State::FieldPop);
    case State::NewGame:
        return newRandomGame();
    case State::NewGameFromConfig:
        return newLevelGame();
    case State::RestoreGame:
        return openGame();
    case State::FieldAppear:
        return m_play.letFieldAppear();
    case State::LoadGun:
        // A gun that is already loaded is not filled again. If it is still rising,
        // `workOnSwingingField` raises it further and then goes on to `Normal`.
        if (!m_board.gun.isLoaded())
            reload();
        return goIf(!m_board.gun.isRising(), State::Normal);
    case State::Normal:
        // From here on `hasChanged` compares with the player of this turn.
        m_player.follow(engine());
        return beginTurn();
    case State::FBubLanded:
        return land();
    case State::FieldRemoveDrop:
        return drop();
    case State::AddRow:
        return addRow();
    case State::PushColumns:
        return m_board.rows.planInsert(m_board.columnPushes);
    case State::RemoveRow:
        m_scenery.play("sndar");
        return m_board.rows.planShiftUp();
    case State::CheckResult:
        return checkResult();
    case State::FieldPop:
        // First, since the end that is now told may lead straight to the next level.
        m_play.forgetSave();
        m_play.switchCursor(false);
        return m_play.popField();
    case State::GameOver:
        status = kStatusFinished;
        return m_play.close();
    default:
        return;
    }
}

// During `FBubMove` and `ShotPrepare` the field does not wobble. `Gover` and `CheckResult` have no
// work of their own and are left from elsewhere.
void GBubbleShooter::work() {
    switch (getState<State>()) {
    case State::FBubMove:
        return goIf(!m_board.flight.step(), State::FBubLanded);
    case State::ShotPrepare:
        return goIf(m_stateMs > kShotPrepareMs, State::FBubMove);
    case State::GameOver:
        return m_board.particles.celebrate(m_play.won);
    case State::Gover:
    case State::CheckResult:
        return;
    default:
        m_field.wobble();
        return workOnSwingingField();
    }
}

void GBubbleShooter::workOnSwingingField() {
    switch (getState<State>()) {
    case State::FieldAppear:
        return goIf(m_field.isIdle(), State::LoadGun);
    case State::LoadGun:
        m_board.gun.rise();
        return goIf(!m_board.gun.isRising(), State::Normal);
    case State::Normal:
        // `runRowTimer` must come last, as it adds a step to the timer. Thus time out of sight or
        // after the battle's end brings no row nearer.
        return goIf(isInSight() && !m_play.battle.isOver() && m_play.runRowTimer(), State::AddRow);
    case State::FieldRemoveDrop:
        return runIf(!m_field.anyFalling(), &GBubbleShooter::afterDrop);
    case State::AddRow:
        return runIf(m_field.isIdle(), &GBubbleShooter::checkPests);
    case State::AddRowSettle:
        return goIf(m_field.isIdle(), State::PestCheck);
    case State::PestCheck:
        return runIf(!m_field.anyFalling(), &GBubbleShooter::checkPests);
    case State::FieldPop:
        return goIf(m_play.hasPopped(), State::GameOver);
    case State::Anim:
        return runIf(!m_play.isAnimating(), &GBubbleShooter::afterAnimation);
    default:
        return;
    }
}

void GBubbleShooter::openGame() {
    m_play.open();
    go(State::FieldAppear);
}

// The sign decides: -1 leads to `RemoveRow`, 2 to `AddRow` with two rows to come, and 0 stays in
// `Normal` to wait for a shot.
void GBubbleShooter::beginTurn() {
    const int order = m_play.beginTurn();
    goIf(order != 0, order < 0 ? State::RemoveRow : State::AddRow);
}

// With two rows to add, the first slide leaves 1 and enters `AddRow` again, the second leaves 0
// and goes to `AddRowSettle`. Column pushes come between a row and its countdown, so they do not
// use up a row.
void GBubbleShooter::afterSlide() {
    if (is(State::RemoveRow))
        go(State::PestCheck);
    else if (is(State::AddRow) && m_play.settings.pushesColumns && !m_board.columnPushes.empty())
        go(State::PushColumns);
    else
        go(--m_play.rowsToAdd > 0 ? State::AddRow : State::AddRowSettle);
}

void GBubbleShooter::checkPests() {
    // `wakePests` starts the animation as it answers, so it is asked only after a miss.
    go(m_play.shot.missed && m_play.wakePests() ? State::Anim : State::CheckResult);
}

void GBubbleShooter::dropLoose() {
    // An empty set counts as no colours before the drop, so the factor in
    // `Play::rewardVanishedColors` would be 1.
    m_play.colorsBefore = {};
    go(State::FieldRemoveDrop);
}

void GBubbleShooter::timer(float dt) {
    GObject::timer(dt);
    // A captured release that never reached `endPress` must not let a later one shoot.
    m_ownsRelease = false;
    if (m_use.isDue(dt))
        saveUse();
    m_unspentMs += dt;
    const int steps = truncateToInt(m_unspentMs / kStepMs);
    // The fraction is kept before the steps run, since a step may reset it through `stop`. Time
    // worth 9.4 steps runs six, drops three and carries 0.4 over; 3.4 runs three and carries 0.4.
    m_unspentMs = std::fmod(m_unspentMs, float{kStepMs});
    for (int done = 0; done < std::min(steps, kMostStepsAtOnce) && m_running; ++done)
        step();
}

void GBubbleShooter::step() {
    // Another player has a board of his own. Or there is a loss that "delegateLose" has left to a script, and that
    // nobody has answered to this day.
    if ((m_play.settings.saves && m_player.hasChanged(engine())) ||
        (std::exchange(m_isBack, false) && playState() == State::CheckResult))
        return beginAnew();
    followBattle();
    // The game's time and the marker also advance in a pause; the state's clock, its work and the
    // animations stand still.
    addTo(m_board.record.gameTime, kStepMs);
    m_marker.advance();
    if (is(State::Pause))
        return;
    addTo(m_stateMs, kStepMs);
    work();
    animate();
    m_scenery.deliver();
}

void GBubbleShooter::animate() {
    for (int bursts = m_board.animate(); bursts > 0; --bursts)
        m_scenery.play("sndex");
    m_play.resources.advance();
    m_play.animations.step();
    m_scenery.advanceEffects();
}

void GBubbleShooter::draw(IGRender& render) {
    if (!m_running || !visible)
        return;
    const DrawScope scope(render, *this);
    clip.draw(render);
    // The clip is drawn in the object's own coordinates, the board after it in those of the field.
    render.translate(-m_scenery.origin.x, -m_scenery.origin.y);
    BoardPainter(render, m_board, m_play.resources, m_play.animations, [this](int label) {
        return labelPicture(label);
    }).paint(dotPicture(), m_marker.position(m_board.gun.current.position));
}

// The hit test needs the object's coordinates, the action those of the field: with an origin of
// (10, 20), a local point (100, 50) is passed on as (110, 70).
bool GBubbleShooter::handle(const PointerEvent& event, void (GBubbleShooter::*action)(GVec2f)) {
    const GVec2f local = globalToLocal(event.pos);
    if (!m_running || !takesInput() || m_play.battle.isOver() || !hitTest(local))
        return false;
    (this->*action)(local + m_scenery.origin);
    m_scenery.deliver();
    return keepsInput();
}

void GBubbleShooter::beginPress(GVec2f point) {
    engine().press.follower = this;
    press(point);
}

/// Also over another object or beside the game; else the marker and the line would stay without a finger.
bool GBubbleShooter::capturedRelease(GVec2f) {
    m_marker.release();
    if (m_field.isSecond())
        m_board.cursor.on = false;
    m_ownsRelease = true;
    return false;
}

// Shoots only if `capturedRelease` has claimed this release just before; one whose press began
// elsewhere is ignored.
void GBubbleShooter::endPress(GVec2f point) {
    if (std::exchange(m_ownsRelease, false))
        release(point);
}

void GBubbleShooter::press(GVec2f point) {
    m_marker.press(point, params());
    m_board.cursor.aimAt(point);
}

void GBubbleShooter::drag(GVec2f point) {
    m_marker.drag(point);
    m_board.cursor.aimAt(point);
}

} // namespace tessarine::viewer::bubbles
