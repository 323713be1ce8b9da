/*
 * Runs the jewel board, from level file and mixing to the scores reported to a battle. layOut
 * applies the level and deals, startGame clears what the last game left, and commits and cascades
 * then feed jewels and scores. The battle's clock is held while tokens fall or match, and released
 * when the turn is announced. Once m_mustFinish is set, step explodes the remaining bombs before
 * the goals are judged. A win sets m_isFinal before it is told, which adds the end bonus to the
 * total.
 */
#include "viewer/games/match3/jewel/GBejewelled.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/games/common/Battle.h"
#include "viewer/games/common/GameWiring.h"
#include "viewer/games/common/LevelFile.h"
#include "viewer/games/match3/rules/Points.h"
#include "viewer/games/match3/rules/dealing/Mixer.h"
#include "viewer/media/render/IGRender.h"

namespace tessarine::viewer {

using namespace match3;

GBejewelled::GBejewelled(Engine& engine, GDataPtr params)
    : GBoard(engine, std::move(params), kJewelVariant, kJewelStyle) {}

void GBejewelled::readParams() {
    applySkillLevel(params(), {{"minm", "0"},
                               {"maxm", "0"},
                               {"cnum", "0"},
                               {"ccoef", "1"},
                               {"numNodeTypes", "1"},
                               {"numBombsStart", "0"},
                               {"radius", "0"},
                               {"numTokenNums", "7"}});
    GBoard::readParams();
    m_scores.points = JewelPoints::read(params());
    // The parameters have just been read anew, so a level that is still loaded must be laid over
    // them again.
    applyLevel();
}

void GBejewelled::applyLevel() {
    // Without a level a default one is applied, which takes the settings of an earlier level out
    // of the parameters. Rules and looks are then left to the caller.
    m_level.value_or(JewelLevel()).applyTo(params());
    if (!m_level)
        return;
    m_level->applyTo(m_board.rules);
    if (!m_level->tokenLooks.empty())
        m_looks.reorder(m_level->tokenLooks);
}

std::optional<JewelLevel> GBejewelled::readLevel() const {
    const std::string name = getParamStr("levelFile");
    if (name.empty())
        return std::nullopt;
    const Result<LevelFile> file = LevelFile::load(engine().rootDir, name);
    // A file that failed to load passes its reason on, so both kinds of failure are logged below,
    // and the board goes on without a level.
    const Result<JewelLevel> level =
        file ? JewelLevel::read(*file, getParamInt("levelNum"), getParamInt("rules_preset", -1), m_board.rules.numbers)
             : file.failure();
    if (level)
        return *level;
    logError("GBejewelled::loadLevel: %s: %s", name.c_str(), level.reason().c_str());
    return std::nullopt;
}

void GBejewelled::layOut(int columns, int rows, GVec2f cellSize) {
    // What the last level has changed must not reach into this one.
    if (std::exchange(m_level, std::nullopt)) {
        // m_level is empty by now, so this resets the parameters. It must precede the two reads,
        // which take rules and looks from them.
        applyLevel();
        m_board.setRules(Rules::read(params(), m_board.variant));
        m_looks.read(params());
    }
    m_level = readLevel();
    applyLevel();
    if (m_level) {
        // A level may give just one of the sizes; the other stays as passed in.
        m_board.layOut(Grid(m_level->columns.value_or(columns), m_level->rows.value_or(rows), cellSize));
        m_level->applyTo(m_board.grid, m_board.rules.trap);
    } else {
        m_board.layOut(Grid(columns, rows, cellSize));
        keepCentralLayers(m_board, getParamInt("radius"));
    }
    // Made after the level has changed the rules, and before the mixing that draws from it.
    m_numbers = std::make_unique<WeightedBag>(m_board.rules, params(), random(), WeightedBag::Order::Shuffled);
    fillHoles(false);
    mix();
    placeStartBombs(m_board, getParamInt("numBombsStart"), random());
}

void GBejewelled::mix() {
    constexpr int kRounds = 10;
    // Two tokens change places, so with a single one that can move the board would be lost at once.
    const int most = getParamInt("maxm") > 0 ? std::max(getParamInt("maxm"), 2) : m_board.grid.size() + 1;
    Mixer mixer(m_board, m_search, *m_numbers, random());
    for (int round = 1; round <= kRounds; ++round) {
        if (m_board.rules.startsWithoutMatch)
            mixer.redrawMatches();
        else
            mixer.exchangeAtRandom();
        logMessage("\n\nMixing tokens c = %d", round);
        // A true result asks for another round; after the tenth the board is taken as it is.
        if (!mixer.mixUntilMoves(getParamInt("minm"), most))
            break;
    }
}

void GBejewelled::startGame() {
    m_mustFinish = false;
    GBoard::startGame();
    m_armed = kNoNumber;
    m_payment = {};
    // Must be cleared before showScores, or the new game would begin with an end bonus.
    m_isFinal = false;
    m_player.follow(engine());
    m_jewels.reset();
    m_scores.reset();
    clearBonuses();
    showScores();
    tell(battle::kHoldClock, 1);
}

void GBejewelled::enterState(int code) {
    // Cells are not to be hit in the Begin state. Set before the base class acts on the new state.
    m_jewels.hitsCells = static_cast<State>(code) != State::Begin;
    // The count is kept for drawOverlay, and a new state may mean other tokens.
    m_moveCount.reset();
    GBoard::enterState(code);
}

void GBejewelled::step(float dt) {
    m_scores.advance(dt);
    // Waits for Select, so that a cascade under way can run out before the end is judged.
    if (is(State::Select) && m_mustFinish)
        finish();
    else
        GBoard::step(dt);
}

void GBejewelled::finish() {
    // Explosions lead back through Move, and step calls again at the next Select, until no bomb is
    // found and the goals can be judged.
    if (const Removal removal = m_jewels.explodeBombs(); removal.found)
        return actThenEnter([&] { report(removal); }, State::Move);
    state(State::Finished);
    const GoalReport goals = checkGoals(m_board, m_search, score());
    publishGoals(goals);
    if (goals.reached)
        return;
    if (m_board.rules.goals.cells)
        m_effects.showFailures();
    tell(battle::kLost);
}

void GBejewelled::cancelFinish() {
    // In any state but Finished clearing the flag is enough, since step reads it anew at each
    // Select.
    m_mustFinish = false;
    if (is(State::Finished))
        state(State::Select);
}

void GBejewelled::drawOverlay(IGRender& render) {
    constexpr int kFontSize = 24;
    constexpr float kMargin = 100;
    if (!engine().showFrames)
        return;
    if (!m_moveCount)
        m_moveCount = m_search.countMoves();
    render.setFontSize(kFontSize);
    render.drawText(formatText("Now we have %d moves", *m_moveCount), kMargin, kMargin);
}

bool GBejewelled::takesTouches() const {
    // Names the states that refuse touches. The others accept them, running cascades included, and
    // onDragComplete has to cope with that.
    return !is(State::Begin) && !is(State::Spin) && !is(State::Swap) && !is(State::Close) && !is(State::End);
}

void GBejewelled::touch(int cell) {
    if (!m_mustFinish && m_selection.touch(cell) == Selection::Touch::Started)
        m_sounds.select();
}

bool GBejewelled::divertsPress(int cell) {
    if (m_armed < 0 || m_mustFinish || !canBecomeArmed(m_board.grid[cell]))
        return false;
    m_board.token(cell).number = std::exchange(m_armed, kNoNumber);
    // Number and payment are both emptied before the call, so whatever it sets off can arm another
    // number.
    if (const Payment pay = std::exchange(m_payment, {}))
        pay();
    setStateObjects("nst_b");
    // To place it may have been all that was left to do.
    if (is(State::Select) && !hasMoves())
        state(State::Select);
    return true;
}

bool GBejewelled::canBecomeArmed(const Cell& cell) const {
    return cell.kind == CellKind::Plain && cell.token.exists() && cell.token.isAtRest();
}

bool GBejewelled::hasMoves() {
    // A number in hand that still has a cell to go to counts as a move, so the board is not lost
    // while it waits.
    const bool canPlace =
        m_armed >= 0 && std::ranges::any_of(m_board.grid, [this](const Cell& cell) { return canBecomeArmed(cell); });
    return canPlace || GBoard::hasMoves();
}

void GBejewelled::onDragComplete() {
    // The base class completes drags in the states where it takes touches itself; what follows is
    // for moves made during a cascade.
    if (GBoard::takesTouches())
        return GBoard::onDragComplete();
    // The animations of the cascade carry this move out along with their own.
    m_selection.release();
    // A chain that the cascade has broken, or one completed after the end was called, is dropped
    // without a swap.
    if (!m_selection.isIntact() || m_mustFinish) {
        m_selection.take();
        return;
    }
    swapChain();
    commitChain();
    removeReadyMatches(true);
}

void GBejewelled::removeReadyMatches(bool wanted) {
    if (wanted && m_jewels.removeBoardMatches().found)
        afterCascade();
}

void GBejewelled::afterCommit(const Commit& commit) {
    constexpr int kUsualChocolatePeriod = 2;
    // A commit that removed nothing counts neither as a move for the scores nor as a turn for the
    // chocolate.
    if (!commit.removal.found)
        return;
    m_scores.addMove();
    m_jewels.feedChocolate(getParamInt("nt_chocotime", kUsualChocolatePeriod), random());
    afterCascade();
}

void GBejewelled::afterCascade() {
    tell(battle::kHoldClock, 1);
    showScores();
}

void GBejewelled::announceTurn() {
    // Items and the last bombs earn points for the cells that they hit.
    showScores();
    // Listeners may react to the announcement, so the clock is released only if staysThrough
    // returns true.
    if (staysThrough([this] { GBoard::announceTurn(); }))
        tell(battle::kReleaseClock, 1);
}

void GBejewelled::showGoals(const GoalReport& goals) {
    if (goals.cellsLeft)
        setParamInt("cells_left", *goals.cellsLeft);
}

void GBejewelled::publishGoals(const GoalReport& goals) {
    showGoals(goals);
    // An empty optional also differs from 0, so a board without a goal for cells never reports a
    // win here.
    if (goals.cellsLeft != 0)
        return;
    // Before the win is told, so that whatever it sets off finds the final score.
    m_isFinal = true;
    showScores();
    tell(battle::kWon);
}

bool GBejewelled::dropTokens() {
    const bool dropped = GBoard::dropTokens();
    if (dropped)
        tell(battle::kHoldClock, 1);
    return dropped;
}

// Returns false even when it takes the number, as nothing is used up yet: the payment is called in
// divertsPress, once the token is placed. A second number is turned away while one is in hand.
bool GBejewelled::arm(int number, const Payment& payment) {
    if (number < 0 || m_armed >= 0)
        return false;
    m_armed = number;
    m_payment = payment;
    m_hint.hide();
    reopen();
    return false;
}

// Scores are stored for the current player, so after a change of player the old result would land
// with the new one.
void GBejewelled::showScores() {
    // Whoever has heard of the end may have chosen the next player.
    if (hasEnded(listener()) && m_player.hasChanged(engine()))
        return;
    // Added in 64 bits and then saturated, so a very large total is capped and does not wrap
    // round.
    const int total = saturated(std::int64_t{m_scores.total()} + (m_isFinal ? endBonus() : 0));
    storeScore("scbasic", m_scores.basic());
    storeScore("sccombo", m_scores.combo());
    storeScore("sclong", m_scores.longMatches());
    storeScore("sctotal", total);
    setObjectValue(getParamObject("score"), total);
}

int GBejewelled::endBonus() const {
    const IBattle* battle = listener() ? listener()->as<IBattle>() : nullptr;
    if (!battle)
        return 0;
    const auto bonus = [this](const char* name, std::int64_t count, int points) {
        // Nothing is stored for such a count, so the 0 left by clearBonuses stands.
        if (count <= 0)
            return std::int64_t{0};
        storeScore(name, saturated(count * points));
        return count * points;
    };
    // The present turn earns nothing: 5 turns left at 10 points give 40. Of the time only whole
    // seconds count, 7900 ms as 7.
    return saturated(bonus("scturns", std::int64_t{battle->turnsLeft()} - 1, m_scores.points.turn) +
                     bonus("scttime", battle->timeLeftMs() / kMillisecondsPerSecond, m_scores.points.second));
}

void GBejewelled::clearBonuses() const {
    for (const char* name : {"scturns", "scttime"}) {
        // Stores a 0 only over another value, which spares needless writes to the options.
        if (engine().options() && engine().options()->getPlayerInt(scoreKey(name)) != 0)
            storeScore(name, 0);
    }
}

std::string GBejewelled::scoreKey(const char* name) const {
    // Board 12 keeps its total under "bejewelled12.sctotal", so boards with different ids do not
    // overwrite each other.
    return formatText("bejewelled%d.%s", id(), name);
}

void GBejewelled::storeScore(const char* name, int value) const {
    if (GOptions* options = engine().options())
        options->setPlayerInt(scoreKey(name), value);
}

} // namespace tessarine::viewer
