/*
 * Runs the first bubble shooter as a state machine on top of GBubbleShooter: enter begins a state,
 * work carries it on, and what neither handles goes to the base class. A shot starts in release
 * and ends in endShot, which leads to the removal of bubbles, a new row, waking pests or directly
 * to checkResult. There the round closes: the gun is loaded, a row is removed or the game ends.
 * m_rowMode must be set before setUp, which derives the field's rules from it.
 */
#include "viewer/games/bubbles/first/GBSGame.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/games/bubbles/storage/GBSLevel.h"

namespace tessarine::viewer::bubbles {
namespace {

/// The states of "shotlst", by the bomb that is shot.
constexpr const char* kShotNames[] = {"shot", "mine", "bullet", "color"};

} // namespace

StateNames GBSGame::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Pause, "pause", "Stops the game"},
        {State::Resume, "resume", "Goes on after a pause"},
        {State::Hint, "hint", "Gives the help that \"hntt\" names"},
        {State::Gover, "gover", "Ends the game as won or lost, by \"got\" 1 or 2"},
        {State::CursorOn, "cur_on", "Shows the aim"},
        {State::CursorOff, "cur_off", "Hides the aim"},
        {State::Swap, "fbubswap", "Changes the bubble in the gun for the next one"},
        {State::GameContinue, "game_continue", "Plays on after a lost game"},
        {State::GameLose, "game_lose", "Ends the game as lost"},
        {State::DeleteBottom, "del_bottom", "Removes the lowest rows"},
        {State::ShowDigitSum, "effdigsc2", "Shows the points of the last shot"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

// "init" is not in the table above and is let through by name. Other unknown names are logged and
// give -1.
int GBSGame::enterNamedState(std::string_view name, GObject* sender) {
    if (findStateName(name) || name == "init")
        return GBubbleShooter::enterNamedState(name, sender);
    log("\nGBubbleShooter::state: no state: %s\n", nameOrNull(name).c_str());
    return -1;
}

bool GBSGame::act(State state) {
    if (state != State::ShowDigitSum)
        return GBubbleShooter::act(state);
    // Done on the spot without a change of state, so a script can ask for the sum while a shot is
    // still being worked out.
    m_digits.showSum();
    return true;
}

void GBSGame::enter(State state) {
    switch (state) {
    case State::GameContinue:
        return go(State::LoadGun);
    case State::GameLose:
        return lose();
    case State::DeleteBottom:
        m_board.removals.removeBottomRows(getParamInt("delBottomNum", 2));
        return;
    case State::RestoreGame:
        // A topNumber above 0 marks a number game. Only then is it taken anew from the record;
        // otherwise it stays 0.
        m_field.rules.topNumber = m_field.rules.topNumber > 0 ? m_board.record.colorCount : 0;
        return openGame();
    case State::FBubMove:
        m_play.launchShots(m_rowMode == RowMode::Grow);
        return m_play.switchCursor(false);
    case State::BombDiagonalMove:
        return m_play.launchBullet();
    case State::RemoveDropWait:
        // Without a waiting time the next state follows at once instead of after another call of
        // work.
        return goIf(getParamInt("removeDropWait") <= 0, State::FieldRemoveDrop);
    default:
        return GBubbleShooter::enter(state);
    }
}

void GBSGame::work() {
    // Sliding rows hold up the work of every state until they have come to rest.
    if (m_board.rows.isSliding())
        return slideRows();
    switch (getState<State>()) {
    case State::BombDiagonalMove:
        return flyBullet();
    case State::RemoveDropWait:
        return goIf(m_stateMs >= getParamInt("removeDropWait"), State::FieldRemoveDrop);
    default:
        return GBubbleShooter::work();
    }
}

void GBSGame::workOnSwingingField() {
    switch (getState<State>()) {
    case State::DeleteBottom:
        // Waits for the last pop. A field that the removal has cleared goes to the check and can
        // be won, while any other plays on with a loaded gun.
        return goIf(!m_field.anyPopping(), m_field.isCleared() ? State::CheckResult : State::GameContinue);
    case State::FieldRemove:
        // Bumping bubbles are waited for as well as popping ones, so that nothing drops while a
        // neighbour still moves.
        return goIf(!m_field.anyPopping() && !m_field.anyInState({GBSBubble::State::Bumping}), State::RemoveDropWait);
    default:
        return GBubbleShooter::workOnSwingingField();
    }
}

void GBSGame::release(GVec2f point) {
    // Ignores a target whose y is not less than the muzzle's, and any release outside the two
    // states in which a shot can start.
    if (point.y >= m_board.gun.muzzle().y || (!is(State::Normal) && !is(State::ShotPrepare)))
        return;
    // In ShotPrepare the targets that are already set are kept, and the point serves only if there
    // are none.
    if (is(State::Normal) || m_play.targets.empty())
        m_play.targets.assign(1, point);
    const EBomb bomb = m_board.gun.current.bomb;
    m_play.battle.holdClock();
    // The number of the bomb is the index, so kShotNames must keep the order of EBomb and have a
    // name for each value.
    m_scenery.setState("shotlst", kShotNames[static_cast<int>(bomb)]);
    // A bullet has a flight of its own, worked by flyBullet; the other bombs fly like a plain
    // bubble and end in land.
    go(bomb == EBomb::Bullet ? State::BombDiagonalMove : State::FBubMove);
}

void GBSGame::newRandomGame() {
    // A game that "resume" starts keeps what the level has set.
    if (m_field.cells().empty()) {
        m_rowMode = static_cast<RowMode>(getParamInt("addtype"));
        setUp(m_play.settings.geometry.columns, m_play.settings.geometry.rows, m_play.settings.colorCount);
    } else {
        setUp(m_field.geometry().columns, m_field.geometry().rows, m_board.record.colorCount);
    }
    m_play.fillRandomField();
    // Drawn after the field is filled, because randomColor picks from the colours that are
    // present.
    m_board.gun.next.color = randomColor();
    openGame();
}

void GBSGame::newLevelGame() {
    const Result<LevelFile> file = openLevelFile(engine().rootDir, getParamStr("levelFile"));
    // A file that fails to open passes its failure on as the level's, so the one check below
    // covers both cases.
    const Result<GBSLevelData> level =
        file ? readFirstLevel(*file, getParamInt("levelNum"), getParamInt("rules_preset", -1)) : file.failure();
    if (!level)
        return failToLoad(level.reason());
    if (GObject* listener = m_play.battle.listener())
        setForLevel(listener->params(), "strturns", level->moves);
    // Must come before setUp, which reads the mode.
    m_rowMode = static_cast<RowMode>(level->addRow);
    // Only numbers go beyond the colours that the gun can hold.
    const int most = getParamBool("nummatch") ? kHighestColor : highestColor(Generation::First);
    // The capped number goes to both setUp and fill, so that the rules and the cells agree on the
    // colours.
    const int colors = std::min(level->colors, most);
    setUp(level->columns, level->rows, colors);
    m_field.fill(level->cells, colors);
    openGame();
}

void GBSGame::setUp(int columns, int rows, int colorCount) {
    constexpr int kLongestBumpMs = 60'000;
    constexpr float kLargestBump = 100;
    const bool numbers = getParamBool("nummatch");
    const bool grows = m_rowMode == RowMode::Grow;
    // Resets the play before the rules are written, so that they hold for the new field.
    m_play.reset(columns, rows, colorCount);
    // Growing rows decide the pace before numbers do, so a number game that grows still has quick
    // pops. A topNumber of 0 stands for a game without numbers.
    m_field.rules = {.ceilingBounce = getParamBool("rebound"),
                     .popIsolated = grows,
                     .pace = grows ? kQuickPops : (numbers ? kNumberPops : kUsualPops),
                     .topNumber = numbers ? colorCount : 0,
                     .bump = {readInt(params(), "lnreptm", 1, 1, kLongestBumpMs),
                              readFloat(params(), "lnrepmaxsc", 1, 0, kLargestBump), getParamBool("lnrepimm")}};
    // newRandomGame draws another colour over this one after filling the field, while newLevelGame
    // leaves it.
    m_board.gun.next.color = 1;
    m_scoring.reset();
    m_digits.clear();
    status = 0;
}

void GBSGame::reload() {
    Gun& gun = m_board.gun;
    // A new colour is drawn only when advanceGun asks for one.
    if (m_play.advanceGun())
        gun.next.color = m_board.presentColors().pick(m_board.dice.logic);
    // Only numbers above 6 may be left, or none that can be chosen for a start.
    gun.current.color = std::max(gun.current.color, 1);
    // Relies on the current colour being at least 1 by now. If the draw gave 0 while the current
    // colour is 3, the next becomes 3 too.
    gun.next.color = gun.next.color > 0 ? gun.next.color : gun.current.color;
    gun.load();
}

void GBSGame::flyBullet() {
    const Bullet::Step step = m_play.flyBullet();
    // Only a spent bullet counts for the combo, as a hit if it popped something. Any other end of
    // the flight closes the shot without touching the combo.
    if (step.outcome == Bullet::Outcome::Spent)
        m_scoring.countCombo(step.popped > 0);
    if (step.outcome != Bullet::Outcome::Flying)
        endShot();
}

void GBSGame::land() {
    // A shot that has landed nowhere resolves nothing and leaves the combo alone.
    if (m_board.flight.landings().empty())
        return endShot();
    if (m_board.record.countsShots())
        m_play.addScore(1);
    // All landings are resolved before the shot is judged, since one shot may have launched
    // several bubbles and they share one result.
    for (const Landing& landing : m_board.flight.landings())
        m_play.resolve(landing);
    const ShotResult& shot = m_play.shot;
    // An intercepted shot leaves here, before the combo and endShot.
    if (shot.intercepted)
        return go(State::Anim);
    if (shot.matched && m_scoring.multipliesByNumber())
        multiplyByNumber(m_board.flight.landings().front().cell);
    // A colour match counts, and so does a bomb that removed something. A plain bubble that
    // removed some without a match does not.
    m_scoring.countCombo(shot.matched || (shot.removed > 0 && m_board.gun.current.bomb != EBomb::None));
    endShot();
}

void GBSGame::multiplyByNumber(Cell landed) {
    const int number = m_board.gun.current.color;
    // Three bubbles removed with a 4 in the gun count as 12. This has to happen before endShot,
    // which scores the number; the flyers each show 4 and the sum shows 12.
    m_play.shot.removed *= number;
    std::vector<GVec2f> sources;
    // Bubbles that bump are included because they belong to the match as much as those that
    // already pop.
    for (const Cell cell : m_field.collect(
             [](const GBSBubble& bubble) { return bubble.isPopping() || bubble.state == GBSBubble::State::Bumping; }))
        sources.push_back(m_field.mesh().node(cell).rest);
    m_digits.launch(sources, m_field.mesh().node(landed).rest, number, m_play.shot.removed);
}

// Picks the next state by rank: a shot that counts comes first, then a miss that brings rows, then
// pests. Each question is asked only if the one before said no, so a hit is never counted as a
// miss as well.
void GBSGame::endShot() {
    State next = State::CheckResult;
    if (m_play.countShot()) {
        m_scoring.addBubbles(m_play.shot.removed);
        // Pending animations run before the removal, and afterAnimation then returns to it.
        next = m_play.animations.empty() ? State::FieldRemove : State::Anim;
    } else if (m_play.countMiss()) {
        addTo(m_board.record.linesAdded, m_play.rowsToAdd);
        next = State::AddRow;
    } else if (m_play.wakePests()) {
        next = State::Anim;
    }
    m_scenery.show("stv", m_board.record.stepsLeft);
    go(next);
}

// Removal goes first. Otherwise a swallowed bubble brings a row in Grow mode, and the exchange
// clears the flag so that the same shot cannot bring a second one.
void GBSGame::afterAnimation() {
    if (m_play.shot.removed > 0)
        go(State::FieldRemove);
    else
        go(m_rowMode == RowMode::Grow && std::exchange(m_play.shot.swallowed, false) ? State::AddRow
                                                                                     : State::CheckResult);
}

void GBSGame::drop() {
    if (getParamBool("remdrop", true)) {
        const int dropped = m_board.removals.dropUnattached(true);
        // In a number game each dropped bubble counts as much as the number in the gun: 3 dropped
        // with a 4 give 12.
        m_scoring.addBubbles(m_scoring.multipliesByNumber() ? dropped * m_board.gun.current.color : dropped);
    }
    // Stands outside the condition, since the shot may have removed bubbles even when loose ones
    // are not dropped.
    m_board.bombs.removedByLastShot += m_play.reportRemovals();
}

void GBSGame::afterDrop() {
    Gun& gun = m_board.gun;
    // Replaces the next colour when the field no longer has it. An empty field is left out, as
    // there is nothing to pick from.
    if (const ColorSet colors = m_field.colors();
        m_play.settings.keepsColorsPresent && !colors.empty() && !colors.contains(gun.next.color))
        gun.next.color = colors.pick(m_board.dice.logic);
    // Compares with the colours from before the shot: 5 then and 4 now make 1 vanished colour.
    const int vanished = m_play.colorsBefore.size() - m_play.colorsPresent();
    logMessage("\nGBSGame::timer::gsFieldRemoveDrop: gCount = %d, gCount1 = %d\n", m_play.colorsBefore.size(),
               m_play.colorsPresent());
    if (vanished > 0)
        reportVanishedColors(vanished);
    // A reward and a row follow only when a colour has vanished and none of these exceptions
    // holds. A cleared field must go to the check, since a new row would undo the win.
    if (vanished <= 0 || gun.current.bomb == EBomb::Color || !m_play.addsRows() ||
        gun.current.color == m_field.rules.topNumber || m_rowMode == RowMode::Grow || m_field.isCleared())
        return go(State::CheckResult);
    m_play.rewardVanishedColors();
    go(State::AddRow);
}

void GBSGame::reportVanishedColors(int count) {
    for (const GDataPtr& target : params().findGroup("colorremoved")) {
        // Target and count are captured by value because the posted work runs after this loop has
        // ended.
        m_scenery.post([this, target, count] {
            if (GObject* object = getObject(target->getInt("obj", kNoId)); object && target->has("st")) {
                // Set before the state is entered, so that the commands of the state can read the
                // number.
                object->setParamInt("param_removed_colors", count);
                object->state(target->getStr("st"));
            }
        });
    }
}

int GBSGame::randomColor() {
    ColorSet colors = m_board.presentColors();
    // In a number game the top number is kept out of the draw: with a topNumber of 8, the highest
    // that can come is 7.
    if (m_field.rules.topNumber > 0)
        colors.keepBelow(m_field.rules.topNumber);
    return colors.pick(m_board.dice.logic);
}

void GBSGame::addRow() {
    if (m_rowMode != RowMode::Slide && m_rowMode != RowMode::Grow)
        return go(State::PestCheck);
    m_scenery.play("sndar");
    // The shift is only planned here. work then calls slideRows until the rows are at rest, and
    // afterSlide goes on from there.
    if (m_rowMode == RowMode::Slide)
        m_board.rows.planShiftDown();
    else if (!m_board.rows.growIntoGaps([this] { return randomColor(); }))
        go(State::CheckResult);
}

void GBSGame::slideRows() {
    m_board.rows.slide();
    if (m_board.rows.isSliding())
        return;
    // Runs once, when the slide is over, and draws the colours for the new bubbles at that moment.
    m_board.rows.finish([this] { return randomColor(); });
    afterSlide();
}

void GBSGame::checkResult() {
    // A new row, or one that has gone, may have left bubbles without a hold.
    if (m_rowMode == RowMode::Slide && getParamBool("remdrop", true) && m_board.removals.hasUnattached())
        return dropLoose();
    const GBSField::Status result = m_field.status();
    // A cleared field skips this, so a pending removal cannot delay the win and is not used up by
    // it.
    if (result != GBSField::Status::Cleared && m_play.takeRemoval())
        return go(State::RemoveRow);
    switch (result) {
    case GBSField::Status::Playing:
        return go(State::LoadGun);
    case GBSField::Status::Cleared:
        // Before the win is told, since whoever hears of it may choose the next player.
        m_scoring.addBattleBonus();
        m_scoring.save();
        m_play.battle.tell(battle::kWon);
        m_play.tellEnd("gopar,gost");
        m_play.won = true;
        return go(State::FieldPop);
    case GBSField::Status::Overflowed:
        m_play.tellEnd("gofpar,gofst");
        // With "delegateLose" the game stays in this state after telling its end, and a script
        // decides: "game_lose" ends it, "game_continue" loads the gun again.
        return goIf(!getParamBool("delegateLose"), State::GameLose);
    }
}

void GBSGame::lose() {
    m_play.battle.tell(battle::kLost);
    m_play.forfeitShots();
    m_scoring.save();
    // Both ends go on to FieldPop, and only this flag tells them apart there, so it is set before
    // the state changes.
    m_play.won = false;
    go(State::FieldPop);
}

} // namespace tessarine::viewer::bubbles
