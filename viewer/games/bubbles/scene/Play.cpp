/*
 * Holds the rules that both shooters share, acting on the board, its animations and the scenery.
 * The scene object calls in here as its states change: `beginTurn` saves and serves row orders,
 * `beginShot` clears the last result, `resolve` or `flyBullet` fills `shot`, and the counting
 * methods turn it into scores and rows. `reportRemovals` hands the removals to the battle and
 * clears the result again. Saving goes through `saves`, which yields null when the settings forbid
 * it.
 */
#include "viewer/games/bubbles/scene/Play.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/core/options/SaveSoon.h"
#include "viewer/games/bubbles/scene/SpecialBubbles.h"
#include "viewer/games/bubbles/storage/SavedGame.h"

namespace tessarine::viewer::bubbles {
namespace {

using State = GBSBubble::State;

/// Hundredths of a step between two bubbles of a field that appears or pops.
constexpr int kAppearPace = 25;
// At 200 one bubble starts to pop in every second step; at 25 four appear per step.
constexpr int kPopPace = 200;

/// The values of "hntt".
enum class Hint { Swap, Mine, RemoveRow, Bullet, MergeColors, ColorBomb };

struct BombNames {
    const char* sound;
    const char* given;
    const char* refused;
};

// The rows stand in the order of the values of `EBomb`, which index them directly. A new bomb
// needs its row at the same place.
const BombNames& namesOf(EBomb bomb) {
    static constexpr BombNames kNames[] = {{"sndsh", "", ""},
                                           {"sndbmbmine", "bombminesucst", "bombminefailst"},
                                           {"sndbmbbullet", "bombbulletsucst", "bombbulletfailst"},
                                           {"sndbmbcolor", "bombcolorsucst", "bombcolorfailst"},
                                           {"sndsh", "bombrainbowsucst", "bombrainbowfailst"}};
    return kNames[static_cast<int>(bomb)];
}

} // namespace

Play::Play(GObject& game, Generation generation)
    : board(generation, static_cast<std::uint32_t>(game.engine().clock.now()), game.engine().random),
      scenery(game, generation), resources(generation, game.engine().images), m_game(game) {}

// Works on copies, so the settings keep their own geometry and places. Of the old record only
// `mode` survives. The animations go before the board whose cells they were started for.
void Play::reset(int columns, int rows, int colorCount) {
    Geometry geometry = settings.geometry;
    geometry.columns = columns;
    geometry.rows = rows;
    GunPlaces places = settings.gun;
    if (!board.field.isSecond())
        places.muzzle.x = geometry.centreX();
    animations.clear();
    board.reset(geometry, settings.physics, places);
    board.cursor.init(places.muzzle, settings.cursor);
    board.record = {.steps = settings.firstSteps,
                    .stepsLeft = settings.firstSteps,
                    .colorCount = colorCount,
                    .mode = board.record.mode,
                    .skill = settings.skill};
    rowOrders = {};
    targets.clear();
    shot = {};
    rowsToAdd = 0;
    keepsRestoredColors = false;
}

void Play::fillRandomField() {
    const int rows = board.field.geometry().rows;
    // Custom lines count from 1 to one less than the rows. With 15 rows, 4 lines fill 4, while 0
    // or 15 fall back to half, which is 7.
    const bool custom =
        settings.skill == GameRecord::kCustomSkill && settings.customLines >= 1 && settings.customLines < rows;
    board.field.fillRandom(custom ? settings.customLines : rows / 2, board.record.colorCount);
}

GOptions* Play::saves() const {
    return settings.saves ? m_game.engine().options() : nullptr;
}

// Also sets `m_level`, which `keepBoard` writes into later saves, so this must run before the
// first of them even when there is nothing to load.
std::optional<SavedGame> Play::loadSavedGame() {
    const std::string file = m_game.getParamStr("levelFile");
    // File "a" with number 3 in fight 2 gives "a 3 fight 2".
    m_level = file.empty() ? "random" : file + ' ' + std::to_string(m_game.getParamInt("levelNum"));
    if (const int fight = fightOf(m_game, "lst"))
        m_level += formatText(" fight %d", fight);
    const GOptions* options = saves();
    std::optional<SavedGame> saved =
        options ? SavedGame::load(*options, m_game.getParamStr("opt"), board.record) : std::nullopt;
    // A save of another level is refused; one that names no level is accepted.
    if (saved && !saved->level.empty() && saved->level != m_level)
        saved.reset();
    return saved;
}

// The board is written only between shots, the help and the limit in either case.
void Play::save(bool betweenShots) const {
    if (betweenShots)
        keepBoard();
    writeSave(rowOrders.toRemove());
}

void Play::saveUse(bool betweenShots) const {
    GOptions* options = saves();
    // The save must still exist here, whereas `save` writes without asking.
    const std::string prefix = m_game.getParamStr("opt");
    // A script that has taken the save away has the game begin anew.
    if (!options || battle.isOver() || !SavedGame::exists(*options, prefix))
        return;
    if (betweenShots)
        keepBoard();
    // What is in the gun belongs to the shot that flies, and the saved board to the time before it.
    SavedGame::saveLimit(limitOf(battle.listener()), *options, prefix);
}

void Play::keepBoard() const {
    if (GOptions* options = saves(); options && !battle.isOver())
        SavedGame::save(board, m_level, *options, m_game.getParamStr("opt"));
}

// The count is passed in because `beginTurn` posts this call and serves the orders before it runs.
void Play::writeSave(int rowsToRemove) const {
    GOptions* options = saves();
    if (!options || battle.isOver())
        return;
    const std::string prefix = m_game.getParamStr("opt");
    SavedGame::saveHelp(board.gun, rowsToRemove, *options, prefix);
    SavedGame::saveLimit(limitOf(battle.listener()), *options, prefix);
    // Or a kill would lose it. What the help costs may be paid only now.
    saveAfterStep(m_game.engine(), &m_game, CloudSave::No, "shooter");
}

void Play::forgetSave() const {
    // Written with what the end brings, or a kill would leave neither the board nor the prize.
    if (GOptions* options = saves())
        SavedGame::forget(*options, m_game.getParamStr("opt"));
}

void Play::restore(const SavedGame& saved) {
    board.record = saved.record;
    // The record's colour count goes with the cells, so record and field always come from the same
    // save.
    board.field.fill(saved.cells, saved.record.colorCount);
    board.field.jokersRemoved = saved.jokersRemoved;
    // Both colours must be set. Otherwise the gun keeps what it has, bombs included, and is
    // advanced as usual.
    keepsRestoredColors = saved.currentColor > 0 && saved.nextColor > 0;
    if (keepsRestoredColors) {
        board.gun.current.color = saved.currentColor;
        board.gun.next.color = saved.nextColor;
        const auto known = [this](EBomb bomb) {
            // The first generation has no use for a stored rainbow, which becomes a plain bubble.
            return bomb == EBomb::Rainbow && !board.field.isSecond() ? EBomb::None : bomb;
        };
        board.gun.current.bomb = known(saved.bombs[0]);
        board.gun.next.bomb = known(saved.bombs[1]);
        board.gun.third.bomb = known(saved.bombs[2]);
    }
    board.gun.hasThird = saved.hasThirdBubble;
    rowOrders.removeMore(saved.rowsToRemove);
    restoreLimit(battle.listener(), saved.limit);
}

void Play::open() {
    // The first step of a timed game is counted before the display shows what is left. Whether a
    // row is due does not matter yet.
    if (settings.gameKind == kRowsByTime)
        static_cast<void>(countStep());
    publishColors();
    scenery.show("stv", board.record.stepsLeft);
    scenery.reset("lsv");
    scenery.showScore(board.record.score);
}

void Play::letFieldAppear() {
    board.field.setStateShuffled(State::WaitToAppear, kAppearPace, board.field.occupiedCells());
}

bool Play::advanceGun() {
    // The flag is used up here, so the first call after a restore keeps the saved bubbles and
    // returns false, and the next one advances. A random bomb may be offered either way.
    const bool advances = !std::exchange(keepsRestoredColors, false);
    if (advances)
        board.gun.advance();
    if (const EBomb bomb = board.bombs.activateRandomBomb(settings.bombs, board.dice.visual, m_game.engine().random);
        bomb != EBomb::None)
        board.gun.offer(bomb);
    return advances;
}

// The order of steps matters. The board is saved before `serve` changes the orders, and the rows
// to remove are read before it too, so a game loaded from this save still owes them.
int Play::beginTurn() {
    logMessage("\n%s::state::gsNormal say finish", m_game.getClassName());
    shot = {};
    battle.endTurn();
    publishColors();
    board.field.removed = {};
    keepBoard();
    // The battle has yet to hear of the turn.
    scenery.post([this, rows = rowOrders.toRemove()] { writeSave(rows); });
    board.cursor.follow(board.gun.current.position);
    board.cursor.showDots();
    const int order = rowOrders.serve(board.field);
    // A removal of -1 leaves no rows to add, but is returned as it is for the caller to tell by
    // its sign.
    rowsToAdd = std::max(order, 0);
    return order;
}

// True only if a removal was waiting and has been served; rows still to be added do not count.
bool Play::takeRemoval() {
    if (rowOrders.toRemove() == 0 || rowOrders.serve(board.field) == 0)
        return false;
    // The pests have answered to it.
    shot = {};
    return true;
}

bool Play::countStep() {
    return board.record.countStep(settings.gameKind, colorsPresent(), settings.customSteps);
}

bool Play::runRowTimer() {
    GameRecord& record = board.record;
    if (settings.gameKind != kRowsByTime)
        return false;
    addTo(record.rowTimer, kStepMs);
    // The row comes due only once the timer has passed `rowTime`, not when it equals it. It then
    // starts from 0 and does not carry the rest over.
    if (record.rowTimer <= settings.rowTime)
        return false;
    record.rowTimer = 0;
    // Where no rows are added, `countStep` is not reached and the steps left stay as they are.
    const bool due = addsRows() && countStep();
    if (due)
        rowsToAdd = record.rowsDue(colorsPresent());
    scenery.show("stv", record.stepsLeft);
    return due;
}

void Play::switchCursor(bool on) {
    board.cursor.on = on;
    board.cursor.changePos();
}

void Play::hint() {
    // A value outside the list falls through and does nothing.
    switch (static_cast<Hint>(m_game.getParamInt("hntt"))) {
    case Hint::Swap:
        return swapBubbles();
    case Hint::Mine:
        return giveBomb(EBomb::Mine);
    case Hint::RemoveRow:
        // Just stores the order; the row goes when the orders are next served.
        return rowOrders.removeMore(1);
    case Hint::Bullet:
        return giveBomb(EBomb::Bullet);
    case Hint::MergeColors:
        return board.gun.mergeColors(m_game.engine().random, board.goals);
    case Hint::ColorBomb:
        return giveBomb(EBomb::Color);
    }
}

void Play::giveBomb(EBomb bomb) {
    scenery.fire(board.gun.give(bomb) ? namesOf(bomb).given : namesOf(bomb).refused);
}

void Play::swapBubbles() {
    scenery.fire(board.gun.swap() ? "fbubswapsucc" : "fbubswapfail");
}

// Clears the last shot's result and points before the gun fires, or they would add to this one.
void Play::beginShot(const char* stateName) {
    logMessage("\n%s::state::%s say 0", m_game.getClassName(), stateName);
    battle.tell(battle::kRemoval);
    addTo(board.record.shots, 1);
    shot = {};
    shotPoints = 0;
    rowOrders.onShot();
    board.gun.fire();
    const char* sound = namesOf(board.gun.current.bomb).sound;
    // The second generation falls back to "sndsh" when the bomb's own sound has no parameter; the
    // first asks for the bomb's sound regardless.
    scenery.play(m_game.getParamInt(sound, kNoId) >= 0 || !board.field.isSecond() ? sound : "sndsh");
}

void Play::launchShots(bool slow) {
    beginShot("gsFBubMove");
    // Begins after `beginShot`, so the colour passed on is that of the next bubble once the gun
    // has fired.
    board.flight.begin(targets, Flight::speed(slow), board.gun.next.color);
}

void Play::launchBullet() {
    beginShot("gsBombDiagonalMove");
    // Without a target the bullet starts and ends its path data at the gun's own position.
    board.bullet.begin(targets.empty() ? board.gun.current.position : targets.front(), settings.bullet);
    moveFlames("beg");
}

// With a state the flames are played in it; with null they are just moved along to the gun's
// current position.
void Play::moveFlames(const char* state) {
    for (const char* key : {"bomb3fl", "bomb3fl2"}) {
        if (state)
            scenery.playAt(key, board.gun.current.position, state);
        else
            scenery.place(m_game.getParamObject(key), board.gun.current.position);
    }
}

Bullet::Step Play::flyBullet() {
    constexpr int kIsolatedDelay = 10;
    const Bullet::Step step = board.bullet.step();
    // The sound plays once per bullet: `shot.removed` is still 0 only at the first bubble it pops.
    if (step.popped > 0 && shot.removed == 0)
        scenery.play("sndbmbbulletex");
    shot.removed += step.popped;
    moveFlames(step.outcome == Bullet::Outcome::Flying ? nullptr : "stop_birth");
    // At the end of the flight isolated bubbles pop too, in the second generation after any end,
    // in the first only when the bullet was blocked.
    if (board.field.rules.popIsolated && step.outcome != Bullet::Outcome::Flying &&
        (step.outcome == Bullet::Outcome::Blocked || board.field.isSecond()))
        board.removals.popIsolated(kIsolatedDelay);
    return step;
}

// Several landings of one shot add up in the same `shot`.
void Play::resolve(const Landing& landing) {
    LandingResolver(board, animations, scenery, shot).resolve(landing, board.gun.current.bomb, settings.mineRadius);
}

bool Play::countShot() {
    // Kept so that `rewardVanishedColors` can later tell how many colours have gone.
    colorsBefore = board.presentColors();
    // Misses are counted here as well, hence before the early return.
    board.bombs.countShot(shot.removed);
    if (shot.removed == 0) {
        scenery.play("sndfa");
        return false;
    }
    addTo(board.record.removingShots, 1);
    addTo(board.record.destroyed, shot.removed);
    return true;
}

bool Play::countMiss() {
    // Timed games leave the steps to `runRowTimer`, so a miss must not count one there.
    const bool due = addsRows() && settings.gameKind != kRowsByTime && countStep();
    if (due)
        rowsToAdd = board.record.rowsDue(colorsPresent());
    return due;
}

int Play::reportRemovals() {
    const int reported = battle.reportRemovals(board.field.removed, m_game.getClassName());
    // Emptied at once, or the next report would tell the same bubbles again.
    board.field.removed = {};
    if (shotPoints > 0 && m_game.getParamObject("lsa")) {
        scenery.show("lsv", shotPoints);
        scenery.setState("lsa", "show");
    }
    publishColors();
    // The rows and pests that may follow must not take it for a shot that has just landed.
    shot = {};
    return reported;
}

void Play::rewardVanishedColors() {
    scenery.play("sndin");
    // Each vanished colour doubles the score. From five colours to three the factor is 4, so a
    // score of 300 gains 900 and becomes 1200. The lower bound of 0 keeps the shift valid if there
    // are more colours than before.
    const std::int64_t factor = 1 << std::max(colorsBefore.size() - colorsPresent(), 0);
    if (!board.record.countsShots())
        addScore(board.record.score * (factor - 1));
    rowsToAdd = board.record.rowsDue(colorsPresent());
}

void Play::addScore(std::int64_t points) {
    addTo(board.record.score, points);
    scenery.showScore(board.record.score);
}

bool Play::wakePests() {
    if (GBSAnimPest::pests(board.field).empty())
        return false;
    animations.start<GBSAnimPest>();
    return true;
}

bool Play::isAnimating() const {
    // What a gear has burst in its last step is still in the field.
    return !animations.empty() || board.field.anyInState({State::Bursting});
}

void Play::interrupt() {
    // Asked before the bullet is stopped, since afterwards nothing would tell that its flames
    // still burn.
    if (board.bullet.isFlying())
        moveFlames("stop_birth");
    board.bullet.stop();
    board.flight.cancel();
    board.rows.cancel();
    animations.clear();
}

// 1 is a win and 2 a loss. Any other value returns false and leaves `won` false.
bool Play::endOnRequest() {
    enum class Outcome { Won = 1, Lost = 2 };
    const auto outcome = static_cast<Outcome>(m_game.getParamInt("got"));
    won = outcome == Outcome::Won;
    return won || outcome == Outcome::Lost;
}

void Play::tellEnd(const char* groups) {
    // The battle has told an end of its own, and a second one must not follow.
    if (battle.isOver())
        return;
    saveSoon(m_game.engine());
    scenery.fire(groups);
}

void Play::forfeitShots() {
    if (board.record.countsShots())
        addScore(-board.record.score);
}

void Play::popField() {
    board.field.setStateShuffled(State::WaitToPop, kPopPace, board.field.occupiedCells());
}

bool Play::hasPopped() const {
    // Hidden bubbles alone are not enough: the last bursts must have faded before the end is
    // shown.
    return board.field.allHidden() && board.particles.bursts().count() == 0;
}

void Play::close() {
    scenery.play("sndgo");
    scenery.show("stv", 1);
    // An empty gun makes the next `LoadGun` fill it afresh.
    board.gun.unload();
}

void Play::publishRows(int change) {
    // Rows owed for removal are taken off in advance: a height of 8 with 2 to come and 1 to go is
    // published as 9.
    m_game.setParamInt("rows_num", heightOf(board.field) + change - rowOrders.toRemove());
}

void Play::publishColors() {
    m_game.setParamInt("colors_count", colorsPresent());
    logMessage("\n%s::setGDataColorsCount(%d)", m_game.getClassName(), colorsPresent());
}

} // namespace tessarine::viewer::bubbles
