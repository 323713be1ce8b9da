/*
 * Runs the rules of the second shooter as a state machine: enter() does what a state begins with,
 * the work methods wait for its end, and states not handled here go to GBubbleShooter. A shot
 * passes from release() through an optional delay into flight, then is resolved and counted as a
 * hit or a miss. Removal, dropping, new rows or scrolling follow as the kind of level demands,
 * until checkResult() loads the gun again or ends the game. The result of the shot is shared
 * through m_play, which each resolving of landings starts afresh.
 */
#include "viewer/games/bubbles/second/GBS2Game.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/games/bubbles/second/LevelSetup.h"
#include "viewer/games/bubbles/second/Tracking.h"
#include "viewer/games/bubbles/storage/SavedGame.h"

namespace tessarine::viewer::bubbles {
namespace {

constexpr int kAttractMs = 300 * kStepMs;
constexpr int kWindUpMs = 9 * kStepMs;
/// The rows of a pattern that come down at once when none is in sight.
constexpr int kPatternRefill = 4;
/// A tall field grows with play, but a save with more rows than this is taken for damaged.
constexpr int kMostSavedRows = 4 * Geometry::kLongestSide;

} // namespace

StateNames GBS2Game::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Pause, "pause", "Stops the game"},
        {State::Resume, "resume", "Goes on after a pause"},
        {State::Hint, "hint", "Gives the help that \"hntt\" names"},
        {State::Gover, "gover", "Ends the game as won or lost, by \"got\" 1 or 2"},
        {State::CursorOn, "cur_on", "Shows the aim"},
        {State::CursorOff, "cur_off", "Hides the aim"},
        {State::Swap, "fbubswap", "Changes the bubble in the gun for the next one"},
        {State::Rainbow, "rainbow", "Gives a bubble that fits every colour"},
        {State::ShowStat, "show_stat", "Shows the results"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

bool GBS2Game::act(State state) {
    switch (state) {
    case State::Rainbow:
        if (isRunning()) {
            m_play.giveBomb(EBomb::Rainbow);
            m_play.save(playState() == State::Normal);
        }
        return true;
    case State::ShowStat:
        m_scenery.post([this] { showTracking(*this); });
        return true;
    default:
        return GBubbleShooter::act(state);
    }
}

void GBS2Game::enter(State state) {
    // The jokers that have popped with the field after a loss were not won.
    if (state != State::GameOver)
        m_indicators.refresh(m_field.jokersRemoved, m_board.goals.jokers);
    switch (state) {
    case State::FBubMove:
        return launch();
    case State::BombDiagonalMove:
        m_play.launchBullet();
        return m_play.battle.holdClock();
    // Noted before the removed bubbles are gone; afterDrop() compares this with the colours still
    // present to see whether one has vanished.
    case State::FieldRemove:
        return m_play.colorsBefore.add(m_board.presentColors());
    case State::PestCheck:
        if (m_board.removals.dropUnattached(false) == 0)
            checkPests();
        return;
    case State::Scroll:
        // Without a planned scroll the state ends at once; otherwise work() steps the scroll until
        // it is done.
        return goIf(!m_scroll.plan(m_field, m_level.maxRows), State::CheckResult);
    case State::Restart:
        return m_board.particles.reset();
    default:
        return GBubbleShooter::enter(state);
    }
}

void GBS2Game::work() {
    // A planned shift of rows comes before the work of any state, so the state cannot move on
    // until the slide has finished.
    if (m_board.rows.isPlanned())
        return slideRows();
    switch (getState<State>()) {
    case State::Attract:
        m_board.particles.celebrate(m_play.won);
        return goIf(m_stateMs >= kAttractMs, State::Restart);
    case State::Restart:
        return go(State::NewGame);
    case State::ThrowDelay:
        return goIf(m_stateMs >= getParamInt("throwDelay"), flightState());
    case State::BombDiagonalMove:
        if (m_play.flyBullet().outcome != Bullet::Outcome::Flying)
            endShot();
        return;
    case State::Scroll:
        return goIf(!m_scroll.step(m_field), State::CheckResult);
    default:
        return GBubbleShooter::work();
    }
}

void GBS2Game::workOnSwingingField() {
    switch (getState<State>()) {
    case State::WindUp:
    case State::Throw:
        return goIf(is(State::Throw) || m_stateMs >= kWindUpMs, State::FBubMove);
    case State::FieldRemove:
        return goIf(!m_field.anyPopping(), State::FieldRemoveDrop);
    default:
        return GBubbleShooter::workOnSwingingField();
    }
}

void GBS2Game::animate() {
    GBubbleShooter::animate();
    m_labels.update();
}

const GClip& GBS2Game::dotPicture() const {
    const GClip& colored = m_play.resources.colorPicture(m_dotColor);
    return colored.hasImage() ? colored : m_play.resources.dot;
}

void GBS2Game::press(GVec2f point) {
    if (!m_sectors.checkFBubAngle(point - m_board.gun.muzzle()))
        return;
    m_dotColor = m_board.gun.current.color;
    m_board.cursor.on = true;
    GBubbleShooter::press(point);
}

void GBS2Game::drag(GVec2f point) {
    // Only a drag whose press this game follows may change the aim.
    if (engine().press.follower != this || !m_sectors.checkFBubAngle(point - m_board.gun.muzzle()))
        return;
    // The press may have been too low to aim.
    m_dotColor = m_board.gun.current.color;
    m_board.cursor.on = true;
    GBubbleShooter::drag(point);
}

void GBS2Game::release(GVec2f point) {
    if (!m_sectors.checkFBubAngle(point - m_board.gun.muzzle()))
        return;
    if (!is(State::Normal) && !is(State::ShotPrepare))
        return;
    // Targets that were already gathered in ShotPrepare are kept; when there are several, launch()
    // and endMiss() treat the shot differently.
    if (is(State::Normal) || m_play.targets.empty())
        m_play.targets.assign(1, point);
    // Without a delay the shot starts at once, and no throw is announced to the scenery.
    if (getParamInt("throwDelay") <= 0)
        return go(flightState());
    m_sectors.announceThrow();
    go(State::ThrowDelay);
}

GBS2Game::State GBS2Game::flightState() const {
    return m_board.gun.current.bomb == EBomb::Bullet ? State::BombDiagonalMove : State::FBubMove;
}

void GBS2Game::stop() {
    GBubbleShooter::stop();
    m_labels.clear();
    m_indicators.clear();
    m_level = {};
    m_tracked = m_board.gun.hasThird = false;
}

void GBS2Game::newRandomGame() {
    // A game that "resume" starts keeps what the level has set.
    const bool fresh = m_field.cells().empty();
    setUp(m_level.columns, m_level.rows, fresh ? m_play.settings.colorCount : m_board.record.colorCount);
    m_play.fillRandomField();
    m_dealer.dealFirstColors();
    openGame();
}

void GBS2Game::newLevelGame() {
    const Result<LevelFile> file = openLevelFile(engine().rootDir, getParamStr("levelFile"));
    // A failure to open the file is passed on as the failure of the level, so the one check below
    // covers both.
    Result<GBS2LevelData> level = file ? readSecondLevel(*file, getParamInt("levelNum")) : file.failure();
    if (!level)
        return failToLoad(level.reason());
    // Assigned in place, because m_dealer holds a reference to m_level.weights.
    m_level = std::move(*level);
    if (getParamBool("cmap")) {
        const bool hasJokers = m_level.goals.everyJoker || m_level.goals.hasColorGoal();
        m_level.shuffle(m_play.resources.drawnColors(hasJokers), engine().random);
    }
    m_level.weights = takeWeights(*this, m_level.weights);
    noticeNewKinds(*this, m_level);
    setUpBattle(m_play, m_level);
    setUp(m_level.columns, m_level.rows, m_level.colors);
    // Has to follow setUp(), which resets the play for the new size. The cells are moved out, as
    // m_level does not keep them during the game.
    m_field.fill(std::exchange(m_level.cells, {}), m_level.colors);
    const int hidden = bubbles::Scroll::hideTopRows(m_field, m_level.maxRows);
    // Set only now, since setUp() replaces all the rules and the number of hidden rows is known
    // only after the field is filled. It names the row that holds a pattern coming from the top.
    m_field.rules.anchorRow = m_level.kind == Kind::RowsFromTop && m_level.pattern ? hidden : 0;
    // The first colours are chosen from the field, so it must be filled by now.
    m_dealer.dealFirstColors();
    openGame();
}

void GBS2Game::setUp(int columns, int rows, int colorCount) {
    const bool regrows = m_level.kind == Kind::Regrowth;
    m_labels.clear();
    m_play.reset(columns, rows, colorCount);
    m_board.goals = m_level.goals;
    m_play.levelAddsRows = m_level.kind != Kind::Tall;
    // Regrowth bounces shots off the ceiling, pops isolated bubbles and uses the quick pace; a
    // tall level only changes the pace. Fields not named here fall back to their defaults, so
    // anything set in the rules earlier is lost.
    m_field.rules = {.ceilingBounce = regrows,
                     .popIsolated = regrows,
                     .pace = regrows ? kQuickPops : (m_level.kind == Kind::Tall ? kTallPops : kUsualPops),
                     .predatorReach = m_play.settings.predatorReach};
    m_sectors.reset();
    m_hasPaused = false;
    status = 0;
}

bool GBS2Game::restore(SavedGame& saved) {
    const bool tall = m_level.kind == Kind::Tall;
    // A tall field may have grown before it was saved, so it is given as many rows first: 240
    // cells in 8 columns make 30 rows. A remainder or too many rows leaves the field as it was set
    // up. The number of columns must not be 0.
    const auto rows = std::div(static_cast<int>(saved.cells.size()), m_level.columns);
    while (tall && rows.rem == 0 && rows.quot <= kMostSavedRows && m_field.geometry().rows < rows.quot)
        m_field.appendRow();
    // The extra moves are added to the save itself, before the base class takes it over, and only
    // if the saved limit still has something left.
    if (saved.limit.left > 0)
        addTo(saved.limit.left, m_level.extraMoves);
    if (!GBubbleShooter::restore(saved))
        return false;
    m_board.goals.restore(saved.jokersWanted, m_field);
    if (tall)
        bubbles::Scroll::hideTopRows(m_field, m_level.maxRows);
    return true;
}

void GBS2Game::onStarted() {
    // A game that has been taken up again may have one already, and then the next gets what has been bought.
    m_dealer.useThirdBubble(m_board.gun.hasThird || takeBooster(*this, "n3bub", "0.00"));
    m_labels.start();
    m_moverShift = m_field.mesh().shift();
    showAgain();
}

void GBS2Game::showAgain() {
    m_indicators.setUp(blockOf(params(), "tinds"), m_board.goals);
    m_indicators.refresh(m_field.jokersRemoved, m_board.goals.jokers);
    if (GObject* mover = getParamObject("mover")) {
        // One that is kept between visits is still where the last has put it.
        const float former = std::exchange(m_moverAt, m_moverShift);
        // The move is relative. If the last shift was 120 and the new one is 80, a remembered
        // mover goes by -40, and one that starts afresh goes by 80.
        mover->move(0, m_moverShift - (mover->getParamBool("memo") ? former : 0));
        if (m_moverShift != 0)
            m_scenery.setState("mover", "move");
    }
    GBubbleShooter::showAgain();
}

void GBS2Game::reload() {
    // The gun must be loaded first, for holdsLastColor() compares the field with the bubble now in
    // it.
    m_dealer.reload();
    if (m_dealer.holdsLastColor())
        m_scenery.fire("lstsh");
}

void GBS2Game::beginTurn() {
    // A negative order removes a row, a positive one adds a row, and 0 leaves the turn to go on.
    const int order = m_play.beginTurn();
    // With 30 moves, the turn that begins after the 30th shot saves the tracking, before the
    // outcome is known.
    if (m_level.moves > 0 && m_board.record.shots >= m_level.moves)
        track();
    if (GObject* listener = getParamObject("bslst")) {
        listener->setParamInt("vrows", m_field.massHeight());
        m_scenery.setState("bslst", "onshot");
    }
    goIf(order != 0, order < 0 ? State::RemoveRow : State::AddRow);
}

void GBS2Game::launch() {
    m_play.launchShots(m_level.kind == Kind::Regrowth);
    // When several shots leave together, the next bubble gets a new colour here and grows in
    // again.
    if (GBSBubble& next = m_board.gun.next; m_play.targets.size() > 1) {
        next.color = m_dealer.newColor();
        next.growth = 1;
        next.setState(GBSBubble::State::Growing);
    }
}

void GBS2Game::land() {
    const std::vector<Landing>& landings = m_board.flight.landings();
    // A record that counts shots gets one point for the whole launch, however many bubbles have
    // landed; score() adds nothing to such a record.
    if (m_board.record.countsShots() && !landings.empty())
        m_play.addScore(1);
    m_play.battle.holdClock();
    // Shots with a mine or a colour bomb neither touch the fog nor count for the fires.
    if (const EBomb bomb = m_board.gun.current.bomb; bomb != EBomb::Mine && bomb != EBomb::Color) {
        for (const Landing& landing : landings)
            m_labels.onLanding(landing.cell);
    }
    resolveLandings();
}

// Starts from an empty result, which all landings then add to. It may run twice for one shot, as
// afterAnimation() calls it again when gears have moved in a tall level.
void GBS2Game::resolveLandings() {
    m_play.shot = {};
    for (const Landing& landing : m_board.flight.landings())
        m_play.resolve(landing);
    m_play.shot.intercepted ? go(State::Anim) : endShot();
}

void GBS2Game::endShot() {
    if (!m_play.countShot())
        return endMiss();
    score(m_play.shot.removed, m_play.shot.groups > 1);
    go(m_play.animations.empty() ? State::FieldRemove : State::Anim);
}

// The cases are tried in order and the first that applies wins. A pattern with no hidden rows left
// skips countMiss() altogether, so such a miss is not counted there. With 3 rows due but 2 hidden,
// 2 are added.
void GBS2Game::endMiss() {
    State next = State::CheckResult;
    if ((!m_level.pattern || hiddenRows() > 0) && m_play.countMiss()) {
        if (m_level.pattern)
            m_play.rowsToAdd = std::min(m_play.rowsToAdd, hiddenRows());
        addTo(m_board.record.linesAdded, m_play.rowsToAdd);
        next = State::AddRow;
    } else if (m_play.targets.size() > 1) {
        next = State::FieldRemoveDrop;
    } else if (m_play.wakePests()) {
        next = State::Anim;
    } else if (m_level.kind == Kind::Tall) {
        next = State::FieldRemoveDrop;
    }
    m_scenery.show("stv", m_board.record.stepsLeft);
    go(next);
}

// A removal goes before everything else. In Regrowth a swallowed shot leads to new bubbles
// instead, and its mark is cleared as it is read, so that it does so once.
void GBS2Game::afterAnimation() {
    ShotResult& shot = m_play.shot;
    if (shot.removed > 0)
        go(State::FieldRemove);
    else if (m_level.kind == Kind::Tall)
        shot.movedGears ? resolveLandings() : go(State::FieldRemoveDrop);
    else
        go(m_level.kind == Kind::Regrowth && std::exchange(shot.swallowed, false) ? State::AddRow : State::CheckResult);
}

void GBS2Game::score(int bubbles, bool doubled) {
    if (m_board.record.countsShots() || bubbles == 0)
        return;
    // Five bubbles give 5 * 6 / 2 = 15 points, or 30 when doubled. The product is taken in 64
    // bits, so large groups do not overflow an int.
    const std::int64_t points = std::int64_t{bubbles} * (bubbles + 1) / (doubled ? 1 : 2);
    addTo(m_play.shotPoints, points);
    m_play.addScore(points);
}

void GBS2Game::drop() {
    // The drop happens while the argument is evaluated, so loose bubbles fall even when score()
    // then gives no points. In Regrowth nothing falls for want of a hold.
    if (m_level.kind != Kind::Regrowth)
        score(m_board.removals.dropUnattached(true), false);
    m_field.printCalcBubbles();
    // Comes after the drop, so that the fallen bubbles are already out of the field when the
    // removals are reported.
    m_board.bombs.removedByLastShot = m_play.reportRemovals();
}

void GBS2Game::afterDrop() {
    if (m_level.kind == Kind::Tall)
        return go(State::Scroll);
    const int hidden = hiddenRows();
    // Nobody could aim at a pattern that is out of sight, so its next rows come in any case.
    const bool noneInSight = m_level.pattern && m_field.visibleRows() < 1;
    const bool rewardsColors = m_play.addsRows() && m_board.gun.current.bomb != EBomb::Color;
    // A colour has vanished when fewer are present now than were noted in FieldRemove. A shot with
    // a colour bomb earns no rows this way.
    const bool bringsRows = noneInSight || (rewardsColors && m_play.colorsPresent() < m_play.colorsBefore.size());
    if (!bringsRows || (m_level.pattern && hidden <= 0) || m_level.kind == Kind::Regrowth || m_field.isCleared())
        return go(State::CheckResult);
    m_play.rowsToAdd = 0;
    if (rewardsColors)
        m_play.rewardVanishedColors();
    // A pattern cannot give more rows than it hides: a reward of 5 with 3 hidden brings 3.
    if (hidden > 0)
        m_play.rowsToAdd = std::min(m_play.rowsToAdd, hidden);
    // With 9 rows left out of sight at least 4 come down, and with 3 left all of them.
    if (noneInSight)
        m_play.rowsToAdd = std::max(m_play.rowsToAdd, std::min(m_field.massHeight(), kPatternRefill));
    go(State::AddRow);
}

// Only two kinds of level get rows here; the others go straight on to the pests. Rows from the top
// are planned as a slide that work() carries out, while Regrowth fills gaps and goes to the result
// when nothing can grow.
void GBS2Game::addRow() {
    if (m_level.kind != Kind::RowsFromTop && m_level.kind != Kind::Regrowth)
        return checkPests();
    // A pattern that went further down than its hidden rows would leave the row that holds it, and fall as a whole.
    if (m_level.kind == Kind::RowsFromTop && m_level.pattern && hiddenRows() <= 0)
        return go(State::AddRowSettle);
    m_scenery.play("sndar");
    if (m_level.kind == Kind::RowsFromTop)
        m_board.rows.planShiftDown();
    else
        goIf(!m_board.rows.growIntoGaps([this] { return m_dealer.newColor(); }), State::CheckResult);
}

void GBS2Game::slideRows() {
    if (m_board.rows.isSliding())
        return m_board.rows.slide();
    // A pattern brings its own rows down from above, so the row that opens at the top gets colour
    // 0 and not new bubbles.
    const bool leavesTopEmpty = m_level.pattern && is(State::AddRow);
    m_board.rows.finish([=, this] { return leavesTopEmpty ? 0 : m_dealer.newColor(); });
    afterSlide();
}

void GBS2Game::checkResult() {
    // New rows, lightnings, gears and fire may have left bubbles without a hold.
    if (m_level.kind != Kind::Regrowth && m_board.removals.hasUnattached())
        return dropLoose();
    using Status = GBSField::Status;
    // Goals that are met count as a cleared field, even if bubbles remain.
    const Status result = m_board.goals.areMet(m_board.record.score, m_field) ? Status::Cleared : m_field.status();
    // A removal of rows that is still due comes before the verdict, so it can save a field that
    // has overflowed.
    if (result != Status::Cleared && m_play.takeRemoval())
        return go(State::RemoveRow);
    // A tall level is not lost by overflowing: it gains a row at the end and the play goes on.
    if (result == Status::Overflowed && m_level.kind == Kind::Tall)
        m_field.appendRow();
    if (result == Status::Playing || (result == Status::Overflowed && m_level.kind == Kind::Tall))
        return go(State::LoadGun);
    m_play.won = result == Status::Cleared;
    m_play.battle.tell(m_play.won ? battle::kWon : battle::kLost);
    if (m_play.won) {
        track();
        m_play.tellEnd("gopar,gost");
    } else {
        m_play.tellEnd("gofpar,gofst");
        // Only a lost game forfeits shots.
        m_play.forfeitShots();
    }
    go(State::FieldPop);
}

void GBS2Game::track() {
    if (getParamStr("trackFile").empty())
        return;
    // The flag is set by the first call that has a file to write. A win after the last allowed
    // move therefore logs a message and does not save a second time.
    if (std::exchange(m_tracked, true))
        logMessage("\nGBS2Game::saveTracking(): file was already saved during this game");
    else
        saveTracking(*this, m_board.record);
}

} // namespace tessarine::viewer::bubbles
