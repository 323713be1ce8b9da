/*
 * Runs a number puzzle in which the player slides digits along free paths to merge them or, in sum
 * mode, to clear lines. A press selects a digit and a second one aims it; timer then slides it,
 * and endSlide leads either to the sum rule or to a cascade that merges, shows and checks again
 * until nothing more is pulled in. Then new digits arrive and the result is judged. enterState is
 * the gate for state changes, m_round holds what belongs to the game in play, and many calls here
 * change the state before they return.
 */
#include "viewer/games/puzzles/digitz/GDigitz.h"

#include "viewer/core/DrawScope.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/SaveSoon.h"
#include "viewer/games/common/GameWiring.h"
#include "viewer/games/puzzles/digitz/DigitzLevel.h"
#include "viewer/games/puzzles/digitz/NewDigits.h"
#include "viewer/media/render/IGRender.h"
#include "viewer/widgets/basic/displays/CounterValue.h"
#include "viewer/widgets/basic/displays/GCounter.h"

namespace tessarine::viewer::digitz {
namespace {

constexpr int kDefaultSpeed = 350;
constexpr double kPointsPerSumDigit = 10;

} // namespace

GDigitz::GDigitz(Engine& engine, GDataPtr params) : GObject(engine, std::move(params)) {
    // This only records the state. Entering it would run awaitChoice on a grid that has not been
    // dealt yet.
    recordState(State::Choosing);
}

StateNames GDigitz::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Beg, "beg"},
        {State::Init, "init"},
        {State::Choosing, "wait1"},
        {State::Aiming, "wait2"},
        {State::Move, "move"},
        {State::MoveAndSum, "move_and_sum"},
        {State::CheckCascade, "check_cascade"},
        {State::Match, "match"},
        {State::NewBest, "new_best"},
        {State::Win, "win"},
        {State::Loss, "loss"},
        {State::Final, "final"},
        {State::Restart, "restart", "Starts a new game"},
        {State::Undo, "undo", "Takes the last move back"},
        {State::Mix, "mix", "Mixes the digits"},
    };
    // A state that is added or moved needs its entry at the matching place, or the build stops
    // here.
    static_assert(inOrder(kStates));
    return kStates;
}

void GDigitz::readParams() {
    m_settings = readSettings(params());
    m_painter = DigitzPainter(*this);
    const int speed = getParamInt("number_speed");
    m_speed = speed > 0 ? speed : kDefaultSpeed;
    // They are put on cells, which must still get their presses.
    for (const char* marker : {"aSel", "aMov", "aMat", "aNewBest"}) {
        if (GObject* object = getParamObject(marker))
            object->isMarker = true;
    }
}

void GDigitz::goOn() {
    // For the rules that the level adds. The board stays.
    (void)loadLevel(params(), engine().rootDir, m_settings);
}

void GDigitz::start() {
    // Handled on each start, before it is known whether the game is dealt anew or goes on.
    m_leftGoals.forget();
    if (begins()) {
        // A script above may have set them since. "init" is a state of its own here, which reads nothing.
        readParams();
        return deal();
    }
    // The counter has begun anew, and a marker that is not kept shows no choice.
    setScore(m_score);
    const GObject* marker = getParamObject("aSel");
    if (is(State::Aiming) && marker && !marker->isFrozen())
        state(State::Choosing);
}

void GDigitz::sayToAll(Broadcast message) {
    if (message == Broadcast::Leave)
        m_leftGoals.follow();
    // Pins have moved the board, and perhaps the marker.
    else if (message == Broadcast::Resize && is(State::Aiming))
        placeMarker("aSel");
    GObject::sayToAll(message);
}

void GDigitz::restart() {
    for (const char* marker : {"aSel", "aMov", "aMat", "aNewBest", "aStep"})
        switchMarker(marker, "idle");
    // The markers are sent to rest first, while the old round is still in place.
    renew();
    deal();
}

void GDigitz::deal() {
    m_round = {};
    m_early.clear();
    m_level.follow();
    m_grid = loadLevel(params(), engine().rootDir, m_settings);
    // Half of 3 by 3 cells is 4.5, so 4 digits are asked for. If they already form a group, supply
    // has started a slide, and setting Choosing would break it off.
    if (!supply(truncateToInt(static_cast<double>(m_settings.percentFilled) * m_grid.count() / kPercent)))
        state(State::Choosing);
}

void GDigitz::getResources(ResourceLists& lists) {
    addImageParams(lists, {"cell_res", "cell_can_move"});
    GObject::getResources(lists);
}

// Decides on undo and mix before the state is recorded, so a refused command leaves the state as
// it was. Other states pass.
bool GDigitz::refuses(State wanted) {
    if (wanted != State::Undo && wanted != State::Mix)
        return false;
    const auto obey = [this, wanted] {
        enterState(static_cast<int>(wanted));
        // judgeLoss holds a loss back while a command waits. Once the command has run, perhaps
        // without opening a move, the judgement is made up for here.
        if (is(State::Choosing) || is(State::Aiming))
            judgeLoss();
    };
    if (m_early.keepsCommand(obey))
        return true;
    // Either would lead back to "win", whose groups would then fire again.
    return isShowingMove() || is(State::Win) || (wanted == State::Undo && !m_round.undo);
}

void GDigitz::enterState(int code) {
    const auto entered = static_cast<State>(code);
    if (refuses(entered))
        return;
    // This must be read before recordState, which replaces the state that it asks about.
    const bool deselects = is(State::Aiming) && entered != State::Aiming;
    // Entering the same state again keeps the earlier one, to which endShow may have to return.
    if (!is(entered))
        m_previous = getState<State>();
    recordState(code);
    if (deselects)
        switchMarker("aSel", "idle");
    // This comes last because it may enter further states: a restart deals and usually ends in
    // Choosing before the call returns.
    perform(entered);
}

void GDigitz::perform(State entered) {
    switch (entered) {
    case State::Choosing:
        return awaitChoice();
    case State::Aiming:
        m_grid.markReachable(m_round.current.cell);
        return;
    case State::Move:
        startMarker("aMov");
        return switchMarker("aStep", "beg");
    case State::CheckCascade:
        return checkCascade();
    case State::Match:
        startMarker("aMat");
        if (GObject* marker = getParamObject("aMat"))
            marker->visible = true;
        return;
    case State::NewBest:
        startMarker("aNewBest");
        // Without a show time the state ends at once instead of on the next tick. The state is
        // asked again because starting the marker may have led elsewhere.
        if (is(State::NewBest) && getParamFloat("tmNewBest") <= 0)
            endShow();
        return;
    case State::Win:
    case State::Loss:
        return tellEnd(entered);
    case State::Restart:
        return restart();
    case State::Undo:
        return undo();
    case State::Mix:
        return mix();
    default:
        return;
    }
}

void GDigitz::awaitChoice() {
    m_grid.clearMarks();
    // `finished` lasts until the next deal, so coming back from the win leads to Win again as long
    // as a cell is free; tellEnd keeps the events from firing twice.
    if (m_round.finished && m_grid.countFree() > 0)
        state(State::Win);
    else if (m_grid.hasMove())
        forgetEnd();
    else
        judgeLoss();
}

void GDigitz::judgeLoss() {
    if (!m_grid.hasMove() && !m_early.awaitsCommand())
        state(State::Loss);
}

// Lets both ends be announced again, once there is a move to make or the last one is taken back.
void GDigitz::forgetEnd() {
    m_round.isWinTold = false;
    m_round.loss.forget();
}

void GDigitz::tellEnd(State end) {
    saveSoon(engine());
    m_early.clear();
    if (end == State::Loss)
        return m_round.loss.tell([this] { fireEvent(*this, "game_lost"); });
    // The flag is set by the first win, and later entries stop here until forgetEnd clears it.
    if (std::exchange(m_round.isWinTold, true))
        return;
    fireEvent(*this, "game_value_reached");
    fireEvent(*this, "game_paint_reached");
}

bool GDigitz::isShowingMove() const {
    return is(State::Move) || is(State::CheckCascade) || is(State::Match) || is(State::NewBest);
}

// Expects a point in the coordinates of the parent. With the board at (100, 50) and cells of 84,
// the point (190, 60) lies at (90, 10), which is column 1 of row 0.
std::optional<EarlyInput::Target> GDigitz::cellAt(GVec2f point) const {
    const GridPos at = m_painter.cellAt(point - position());
    if (!m_grid.contains(at))
        return std::nullopt;
    return EarlyInput::Target{m_grid.indexOf(at), m_grid[at].value};
}

bool GDigitz::hitTest(GVec2f point) {
    // Empty cells count as hits too, since the player has to press them to aim.
    return GObject::hitTest(point) || recordHit(cellAt(localToParent(point)).has_value(), HitKind::Rectangle);
}

bool GDigitz::mouseDn(const PointerEvent& event) {
    if (!takesInput())
        return false;
    if (m_early.keepsPress(event))
        return keepsInput();
    // The board is drawn without the object's scale and angle.
    const GridPos at = m_painter.cellAt(event.pos - position());
    if (!m_grid.contains(at))
        return false;
    const bool hasDigit = m_grid[at].value > 0;
    // While aiming, a free cell is a target, the selected cell drops the choice, and another digit
    // becomes the new choice. In the states that show a move none of these applies.
    if (is(State::Aiming) && !hasDigit) {
        aimAt(at);
    } else if (is(State::Aiming) && at == m_round.current.cell) {
        state(State::Choosing);
    } else if (hasDigit && (is(State::Choosing) || is(State::Aiming))) {
        select(at);
    }
    return keepsInput();
}

void GDigitz::select(GridPos at) {
    // This must be set first: startMarker places the marker by its position, and entering Aiming
    // marks what its cell can reach.
    m_round.current = {at, m_painter.centreOf(at)};
    playSound("sDn");
    startMarker("aSel");
    state(State::Aiming);
}

void GDigitz::aimAt(GridPos at) {
    Path path = m_grid.findPath(m_round.current.cell, at);
    // The state stays at Aiming, so the player can try another cell without selecting again.
    if (path.empty())
        return playSound("sBd");
    // Taken before the slide changes the grid or the score. It replaces the former one, so just
    // one move can be taken back.
    m_round.undo = Snapshot{m_grid, score()};
    m_round.target = at;
    m_round.passing = path.front();
    slide(std::move(path));
}

// Starts both the player's moves and the pulls of a merge. The path needs its start and at least
// one more cell, because advanceSlide looks one step ahead.
void GDigitz::slide(Path path) {
    // The front is read before the path is moved away in the next statement.
    m_round.current = {path.front(), m_painter.centreOf(path.front())};
    m_round.path = std::move(path);
    m_round.step = 0;
    state(State::Move);
}

void GDigitz::timer(float dt) {
    GObject::timer(dt);
    // The script's "init" has no action in perform; the next tick turns it into a restart.
    if (is(State::Init)) {
        restart();
    } else if (is(State::Move)) {
        advanceSlide(dt);
    } else if ((is(State::Match) && stateTime >= getParamFloat("tmMatch")) ||
               (is(State::NewBest) && stateTime >= getParamFloat("tmNewBest"))) {
        endShow();
    }
    if (visible)
        m_early.advance();
}

void GDigitz::advanceSlide(float dt) {
    const Path& path = m_round.path;
    // A script has asked for "move" with nothing to move.
    if (path.empty())
        return state(State::Choosing);
    GVec2f& place = m_round.current.position;
    const auto speed = static_cast<float>(m_speed);
    // Time for one cell: at a width of 84 and a speed of 350 it is 240 milliseconds.
    if (stateTime > std::floor(m_painter.cellWidth() * kMillisecondsPerSecond / speed)) {
        // `step` counts the cells left behind. A path of 3 cells goes on at step 0 and ends at
        // step 1, having crossed two borders.
        if (m_round.step + 2 >= path.size())
            return endSlide();
        // Setting the digit on the exact centre drops the error that the ticks have summed up.
        place = m_painter.centreOf(path[++m_round.step]);
        stateTime = 0;
        return;
    }
    // A hidden object's state time stands still, and so must its digit.
    if (!visible)
        return;
    const GridPos way = path[m_round.step + 1] - path[m_round.step];
    // Neighbouring cells differ by one in a column or a row, so `way` gives the direction; 20
    // milliseconds at a speed of 350 move the digit by 7.
    place = place +
            GVec2f{static_cast<float>(way.col), static_cast<float>(way.row)} * (speed * dt / kMillisecondsPerSecond);
    // The comparison with `passing` gives one sound for a cell, not one for each tick spent above
    // it.
    if (const GridPos under = m_painter.cellAt(place); under != m_round.passing && m_grid.contains(under)) {
        m_round.passing = under;
        m_grid[under].marked = false;
        playSound("sSh");
    }
    placeMarker("aMov");
}

void GDigitz::endSlide() {
    const GridPos target = m_round.target;
    // The grid keeps the digit on its first cell during the whole slide; only here does it change
    // places. The front must be read before the path is cleared.
    const int value = std::exchange(m_grid[m_round.path.front()].value, 0);
    m_grid[target].value = value;
    m_grid[target].marked = false;
    m_round.path.clear();
    m_round.current = {target, m_painter.centreOf(target)};
    if (m_settings.sumMode)
        endSumTurn();
    else if (m_round.chain.pulls(m_grid, target, m_settings.neededPartners(), true))
        slide(m_grid.nextPull(target));
    else
        state(State::CheckCascade);
}

void GDigitz::endSumTurn() {
    const auto [inRow, inColumn] = m_grid.applySumRule(m_round.target, m_settings.neededSum);
    for (const int cleared : {inRow, inColumn}) {
        // Row and column score apart: 3 digits cleared in one and 2 in the other bring 30 and 20
        // points.
        if (cleared > 0)
            setScore(score() + cleared * kPointsPerSumDigit);
    }
    const bool missed = inRow + inColumn == 0;
    // After a hit 0 digits are asked for, which supply raises to 1 if the board has none left.
    supply(missed ? m_settings.afterMiss.count : 0, missed);
    switchMarker("aMov", "idle");
    state(m_grid.countPainted() == 0 && m_grid.countFree() > 0 ? State::Win : State::Choosing);
}

// Comes round several times in a turn. A pending merge is completed and shown as Match, after
// which endShow returns here to look for the next one. When nothing is pulled any more, the turn
// gets its new digits.
void GDigitz::checkCascade() {
    switchMarker("aMov", "idle");
    const GridPos target = m_round.target;
    if (m_round.chain.isPending()) {
        playSound("sOk");
        const double points = m_round.chain.finish(m_grid[target]);
        m_round.highestValue = std::max(m_round.highestValue, m_grid[target].value);
        m_round.mergedThisTurn = true;
        setScore(score() + points);
        // Setting the score reaches the counter, which may have led to another state; that one is
        // then left alone.
        if (is(State::CheckCascade))
            state(State::Match);
    } else if (m_round.chain.pulls(m_grid, target, m_settings.neededPartners(), false)) {
        slide(m_grid.nextPull(target));
    } else {
        const bool merged = std::exchange(m_round.mergedThisTurn, false);
        m_round.settled.push_back(target);
        // If the new digits merge by themselves, the turn goes on with them and returns here, so
        // the result is judged after their cascade.
        if (!supply(digitsAfterTurn(m_grid, m_settings, merged), !merged))
            checkResult();
    }
}

void GDigitz::checkResult() {
    // A goal of 0 or less is switched off, as the default -1 of `deleteValue` is.
    const auto reaches = [](int amount, int goal) { return goal > 0 && amount >= goal; };
    if (reaches(score(), m_settings.scoreGoal) || reaches(m_round.highestValue, m_settings.valueGoal) ||
        m_grid.countPainted() == 0) {
        m_round.finished = true;
        return state(State::Win);
    }
    // This is read before the loop below, which may remove this very digit.
    const int value = m_grid[m_round.target].value;
    const bool isBest = value >= m_round.highestValue;
    m_round.highestValue = std::max(m_round.highestValue, value);
    // These are the targets of all cascades in this turn. The exchange empties the list for the
    // next one.
    for (const GridPos at : std::exchange(m_round.settled, {})) {
        if (reaches(m_grid[at].value, m_settings.deleteValue)) {
            m_grid[at].value = 0;
            supply(0);
        }
    }
    // This must precede the change of state, since NewBest without a show time calls endShow
    // within it.
    m_round.turnEnds = true;
    state(isBest ? State::NewBest : State::Match);
}

void GDigitz::endShow() {
    const auto shown = getState<State>();
    // After a merge within the turn this is the state before the show, CheckCascade; at the end of
    // the turn it is Choosing.
    const State next = std::exchange(m_round.turnEnds, false) ? State::Choosing : m_previous;
    if (shown == State::Match)
        switchMarker("aMat", "idle");
    else if (!m_settings.sumMode)
        switchMarker("aNewBest", "idle");
    // Switching the marker may already have changed the state, and then that change stands.
    if (is(shown))
        state(next);
}

// Adds digits and tells whether they have started a merge. If so, the state is already Move, and a
// caller that sets another one would cut the slide short.
bool GDigitz::supply(int count, bool missed) {
    // Without any digit the player could do nothing, and with those that never fit together he would only miss.
    if (std::ranges::none_of(m_grid, [](const Cell& cell) { return cell.value > 0; }) ||
        (missed && !canClear(m_grid, m_settings)))
        count = std::max(count, 1);
    const Addition added = addDigits(m_grid, count, m_settings, engine().random);
    m_round.highestValue = std::max(m_round.highestValue, added.highestValue);
    if (added.merging)
        mergeAt(*added.merging);
    return added.merging.has_value();
}

void GDigitz::mergeAt(GridPos target) {
    m_round.target = target;
    // The chain has to begin before the slide, as endSlide and checkCascade ask it how to go on.
    m_round.chain.begin();
    slide(m_grid.nextPull(target));
}

void GDigitz::undo() {
    // The move that lost the game is taken back, and the loss with it.
    forgetEnd();
    // Needs a snapshot, which refuses has made sure of. Emptying it means that a second undo is
    // refused until the next move.
    const Snapshot before = *std::exchange(m_round.undo, std::nullopt);
    m_grid = before.grid;
    setScore(before.score);
    switchMarker("aStep", "idle");
    state(State::Choosing);
}

void GDigitz::mix() {
    m_round.loss.onHelp();
    if (!m_grid.mix(engine().random))
        return;
    const int needed = m_settings.neededPartners();
    // Mixing may have put a full group together, so the first one found is merged at once. In sum
    // mode the loop does not run, and the player simply chooses again.
    for (int index = 0; index < m_grid.count() && !m_settings.sumMode; ++index) {
        if (const GridPos at = m_grid.positionOf(index); m_grid.countGroup(at, needed) >= needed)
            return mergeAt(at);
    }
    state(State::Choosing);
}

int GDigitz::score() const {
    const auto* counter = getParamObject<GCounter>("score_counter");
    // The counter goes before the own copy, so points that it got from elsewhere count towards the
    // goal and are added to.
    return counter ? counter->value : m_score;
}

void GDigitz::setScore(double points) {
    // The copy serves a game without a counter, and start writes it back into a counter that has
    // begun anew.
    m_score = truncateToInt(points);
    if (GObject* display = getParamObject("score_counter"))
        setCounterValue(&display->ensureInit(), m_score);
}

void GDigitz::playSound(std::string_view key) const {
    engine().playSound(getParamInt(key, kNoId));
}

void GDigitz::placeMarker(std::string_view key) const {
    // `current` is relative to the board, so its position is added to give the marker its place.
    if (GObject* marker = getParamObject(key))
        marker->setPosition(position() + m_round.current.position);
}

void GDigitz::switchMarker(std::string_view key, std::string_view state) {
    if (GObject* marker = getParamObject(key))
        marker->state(state, this);
}

void GDigitz::startMarker(std::string_view key) {
    // Placed first, so that the marker does not begin at its former place.
    placeMarker(key);
    switchMarker(key, "beg");
}

void GDigitz::draw(IGRender& render) {
    if (!visible || alpha() == 0)
        return;
    const DrawScope scope(render);
    render.translate(x, y);
    // The moving digit is passed on only during Move. While aiming, `current` is set as well, but
    // the digit rests on its cell.
    m_painter.draw(render, m_grid, is(State::Move) ? std::optional(m_round.current) : std::nullopt);
}

} // namespace tessarine::viewer::digitz
