/*
 * Runs a match board as a state machine. A turn starts in `Select`, where pointer input builds a
 * chain. The chain goes through `Spin` and `Swap`, is committed there, and leads to `Remove` or
 * `Move`. `Aftermatch` then removes what has matched by falling, again and again, until the board
 * returns to `Select` and the game is judged. The listener hears of turns and removals and may
 * change the state meanwhile, so steps that call out check that the state has stayed before they
 * go on.
 */
#include "viewer/games/match3/board/GBoard.h"

#include "viewer/core/Engine.h"
#include "viewer/core/options/SaveSoon.h"
#include "viewer/games/common/GameWiring.h"
#include "viewer/games/match3/rules/dealing/Gravity.h"
#include "viewer/games/match3/rules/dealing/Mixer.h"

namespace tessarine::viewer::match3 {
namespace {

constexpr int kUsualSide = 2;
/// With few colours new tokens match for ever. From this cascade on they are chosen so that they do not.
constexpr int kFirstCalmCascade = 3;
/// What forms a line after that many is replaced. With a single colour that is in vain, and the lines are left to lie
/// sooner.
constexpr int kMostCascades = 10;

} // namespace

StateNames GBoard::namesUpTo(State last) {
    static constexpr StateName kStates[] = {
        {State::Begin, "beg", "Lets the same tokens appear once more"},
        {State::Open, "open", "Goes on at once with the same tokens"},
        {State::Select, "sel1"},
        {State::Spin, "sel1_end"},
        {State::Swap, "sel1_transf1"},
        {State::Remove, "sel1_transf2"},
        {State::SecondSelect, "sel2"},
        {State::SecondSpin, "sel2_end"},
        {State::SecondSwap, "sel2_transf1"},
        {State::Finished, "sel2_transf2"},
        {State::Born, "born"},
        {State::Move, "move"},
        {State::Aftermatch, "aftermatch"},
        {State::Close, "close", "Ends the game"},
        {State::End, "end", "Hides the board"},
        {State::RotateLeft, "rotate_left", "Turns the board left"},
        {State::RotateRight, "rotate_right", "Turns the board right"},
        {State::Undo, "undo", "Takes the last move back"},
        {State::RemoveColour, "remove_color", "Removes the commonest colour"},
        {State::RemoveSingles, "remove_single", "Removes tokens that have no neighbour of their kind"},
        {State::ShuffleColumns, "shuffle_cols", "Mixes the columns"},
        {State::RemoveRefused, "del_last", "Removes the token that was refused last"},
        {State::ShowHint, "hint", "Shows a move"},
        {State::Load, "load", "Loads the saved board"},
    };
    // The position in the table is the value of the state. That lets the return cut the list after
    // `last` by its value.
    static_assert(inOrder(kStates));
    return StateNames(kStates).first(static_cast<std::size_t>(last) + 1);
}

Random& GBoard::random() const {
    return engine().random;
}

void GBoard::readParams() {
    GBoardView::readParams();
    m_board.setRules(Rules::read(params(), m_board.variant));
    m_animator.timings = Timings::read(params());
    m_hint.read();
    m_clock.read();
    m_listener = getParamObject("listener");
}

void GBoard::reset() {
    // More time is for the same goal, unless that has been reached.
    if (m_isWon || !isGiven("time"))
        resetGoal();
    m_hint.setStopped(false);
    giveTime();
}

void GBoard::resetGoal() {
    m_board.tokensWanted = m_board.rules.goals.tokens;
}

void GBoard::goOn() {
    if (isAnotherGiven({"time"}))
        giveTime();
}

void GBoard::giveTime() {
    m_clock.wind();
    // A script may so have given a lost game more time, which is in vain without a move.
    beginHelp();
}

bool GBoard::isPlayedOut() const {
    return !isLaidOut() || hasEnded(m_listener) || is(State::Close) || is(State::End) || is(State::Finished) ||
           m_clock.isOver() || m_leftLevel.value_or(level()) != level() || m_level.hasChanged();
}

GBoard::Level GBoard::level() const {
    const Rules& rules = m_board.rules;
    return {getParamStr("rules_preset"), rules.types, rules.numbers, rules.layers, rules.fixed, rules.goals};
}

void GBoard::sayToAll(Broadcast message) {
    // Noted before the message goes out, so that what its receivers change shows up as a
    // difference in `isPlayedOut`.
    if (message == Broadcast::Leave)
        m_leftLevel = level();
    GBoardView::sayToAll(message);
}

void GBoard::start() {
    m_leftLevel.reset();
    GObject::start();
    begins() ? startGame() : showAgain();
}

void GBoard::showAgain() {
    m_selection.release();
    m_clock.show();
    // The other objects have to hear once more what they show.
    if (is(State::Select))
        state(State::Select);
}

void GBoard::startGame() {
    // Has to come before the new layout, since a swap in progress refers to cells of the old
    // board.
    interrupt();
    m_isWon = false;
    m_isOpening = true;
    m_loss.forget();
    m_selection.take();
    m_early.clear();
    m_hint.postpone();
    // The timer may have been initialised after the board, and a "memo" board is initialised but once.
    m_clock.wind();
    const int columns = std::clamp(getParamInt("cols", kUsualSide), 1, Grid::kLongestSide);
    const int rows = std::clamp(getParamInt("rows", kUsualSide), 1, Grid::kLongestSide);
    m_level.follow();
    dealUntilMoves([&] { layOut(columns, rows, cellSize(columns, rows)); });
    state(State::Begin);
}

template <typename Deal>
void GBoard::dealUntilMoves(Deal&& deal) {
    // Some boards have no move however their tokens lie.
    constexpr int kMostDeals = 30;
    // If no deal gives a move, the last one stays. The first turn then finds no move and ends the
    // game.
    for (int i = 0; i < kMostDeals; ++i) {
        deal();
        if (m_search.hasMoves())
            return;
    }
}

bool GBoard::isPauseOver() const {
    const int pause = m_board.rules.chain.pause;
    // A press sets `stateTime` back to 0, so the pause is counted from the last press and not from
    // the start of the turn.
    return pause <= 0 || stateTime > static_cast<float>(pause);
}

bool GBoard::isShowingMove() const {
    const bool isMoving = is(State::Spin) || is(State::Swap) || is(State::Remove) || is(State::Born) ||
                          is(State::Move) || is(State::Aftermatch);
    return isMoving && !takesTouches();
}

std::optional<EarlyInput::Target> GBoard::tokenAt(GVec2f point) const {
    const int cell = isLaidOut() ? cellPressedAt(globalToLocal(point)) : kNoCell;
    // A token that is still moving is no target. The answer names the token and not its cell.
    if (cell == kNoCell || !m_board.token(cell).exists() || !m_board.token(cell).isAtRest())
        return std::nullopt;
    return EarlyInput::Target{m_board.token(cell).serial, m_board.token(cell).number};
}

bool GBoard::mouseDn(const PointerEvent& event) {
    // Input that comes too early gets the first look at the event, before the selection can act on
    // it.
    if (takesInput() && m_early.keepsPress(event))
        return keepsInput();
    const bool listens = takesInput() && takesTouches() && !hasEnded(m_listener);
    return routePointer(&GObject::mouseDn, event, listens, [&](GVec2f point) {
        const int cell = cellPressedAt(point);
        if (cell == kNoCell) {
            m_selection.release();
            return false;
        }
        m_hint.hide();
        m_selection.press(cell);
        engine().press.follower = this;
        if (m_board.rules.chain.pause > 0)
            stateTime = 0;
        // A press that is diverted has already marked the cell as pressed, but does not touch the
        // chain.
        if (!divertsPress(cell))
            touch(cell);
        return keepsInput();
    });
}

bool GBoard::mouseMv(const PointerEvent& event) {
    if (m_early.keepsMove(event))
        return keepsInput();
    const bool listens = takesInput() && takesTouches();
    return routePointer(&GObject::mouseMv, event, listens, [&](GVec2f point) {
        if (!event.pressed || !m_selection.isPressed())
            return false;
        const int cell = cellUnder(point);
        if (cell != kNoCell)
            m_hint.postpone();
        // A function and not a stored value, because the touch below may itself complete the
        // chain. It is asked again after that.
        const auto commits = [this] { return m_board.rules.chain.commitsAtOnce && m_selection.isComplete(); };
        // The press may have completed the chain. To touch one more cell would begin another, and a quick drag onto
        // the selected token would never be a move.
        if (m_selection.hover(cell) && !(commits() && isPauseOver()))
            touch(cell);
        if (m_board.rules.chain.dragsHead)
            m_selection.dragHead(point + m_space.origin());
        if (commits())
            onDragComplete();
        return keepsInput();
    });
}

bool GBoard::mouseUp(const PointerEvent& event) {
    if (m_early.keepsRelease(event))
        return keepsInput();
    // Read before the selection is released or let go, as both may change it.
    const bool wasPressed = m_selection.isPressed();
    // The qualified call passes by any override, so the release is judged by this class's own
    // rule.
    const bool listens = takesInput() && GBoard::takesTouches();
    const bool taken = routePointer(&GObject::mouseUp, event, listens, [&](GVec2f) {
        if (wasPressed && is(State::Select) && isPauseOver() && m_selection.isComplete()) {
            m_selection.release();
            state(State::Spin);
        }
        return wasPressed && keepsInput();
    });
    m_selection.letGo();
    return taken;
}

void GBoard::onPressLost() {
    m_early.letGo();
    m_selection.letGo();
}

void GBoard::touch(int cell) {
    // Touches outside `Select` do nothing, so a press taken in another state cannot alter a chain
    // that is being played.
    if (is(State::Select) && m_selection.touch(cell) == Selection::Touch::Started)
        m_sounds.select();
}

void GBoard::onDragComplete() {
    if (is(State::Select) && isPauseOver()) {
        m_selection.release();
        state(State::Spin);
    }
}

// Takes back a move that has not been committed. The chain is dropped, its tokens lose their turn,
// and if they were already swapped, a second reversal puts them back. In other states there is
// nothing to undo.
void GBoard::interrupt() {
    if (!is(State::Spin) && !is(State::Swap))
        return;
    const Chain chain = m_selection.take();
    for (const int cell : chain)
        m_board.token(cell).angle = 0;
    if (std::exchange(m_isSwapped, false))
        reverseChain(m_board, chain);
}

void GBoard::enterState(int code) {
    const auto entered = static_cast<State>(code);
    // The step from `Spin` to `Swap` is the regular course of a move and must keep the chain. A
    // change from either to any other state breaks the move off.
    if (entered != State::Swap || !is(State::Spin))
        interrupt();
    recordState(code);
    ++m_entries;
    if (entered != State::Close && entered != State::End) {
        // Any state but the two closing ones means that the game goes on, so an ending told
        // earlier no longer holds.
        m_ending = Ending::None;
        if (m_clock.playOn())
            m_loss.forget();
    }
    if (!isLaidOut())
        return;
    switch (entered) {
    case State::Begin:
        m_selection.release();
        if (m_animator.timings.begin <= 0)
            state(State::Open);
        break;
    case State::Select:
        beginTurn();
        break;
    case State::Spin:
        m_clock.setRunning(false);
        break;
    case State::Remove:
    case State::Move:
        m_selection.clearMarks();
        // Makes the next `refill` look for moves even if no token is born, because removals and
        // shifted tokens may have taken the last one.
        m_isUnsearched = true;
        break;
    case State::Close:
    case State::End:
        m_selection.letGo();
        m_hint.hide();
        m_clock.setRunning(false);
        // Relies on `endGame` having set `m_isWon` before it enters `Close`.
        if (!m_isWon)
            m_clock.closeGame();
        break;
    default:
        break;
    }
    if (entered == State::Remove || entered == State::Aftermatch)
        showGoals(countGoals(m_board));
}

void GBoard::announceTurn() {
    tell(battle::kTurnEnded);
}

// Judges the game at the start of each turn. The listener is told first. If it has ended,
// judgement is put off until it goes on. Then come the clock, the goals and the moves, and if none
// of them ends the game, the clock starts.
void GBoard::beginTurn() {
    m_isOpening = false;
    m_cascades = 0;
    beginSelection();
    stopFalling();
    if (!staysThrough([this] { announceTurn(); }))
        return;
    // Remembered for `stepSelection`, which enters `Select` anew once the listener goes on, so
    // that the judgement is made up for.
    m_isUnjudged = hasEnded(m_listener);
    if (m_isUnjudged)
        return;
    if (m_clock.hasEndedGame())
        return endGame(countGoals(m_board));
    const GoalReport goals = checkGoals(m_board, m_search, score());
    if (goals.reached || !hasMoves())
        return endGame(goals);
    m_isWon = false;
    m_loss.forget();
    // Objects that hear of the goals may change the state, and then the clock must not start.
    if (staysThrough([&] { publishGoals(goals); }))
        m_clock.setRunning(true);
}

void GBoard::endGame(const GoalReport& goals) {
    // A win or loss that has been told before just closes the board again. Its messages and state
    // objects are not repeated.
    const bool isKnown = goals.reached ? m_isWon : m_loss.isTold();
    m_isWon = goals.reached;
    if (isKnown) {
        m_ending = Ending::Told;
        return state(State::Close);
    }
    const auto has = [this](const char* group) { return params().findChild(group) != nullptr; };
    const bool isTold = goals.reached ? has("nst") || has("chg") : has("nst_f") || has("chg_f");
    m_early.clear();
    m_selection.take();
    // Set before `Close` is entered, which leaves it alone, so whoever reacts to that state can
    // already read it. Without groups of its own for this outcome, the board marks it as untold.
    m_ending = isTold ? Ending::Told : goals.reached ? Ending::UntoldWin : Ending::UntoldLoss;
    state(State::Close);
    publishGoals(goals);
    if (!goals.reached)
        return m_loss.tell([this] { tellLoss(); });
    saveSoon(engine());
    setStateObjects("chg,nst");
}

void GBoard::tellLoss() {
    saveSoon(engine());
    setStateObjects("chg_f,nst_f");
}

bool GBoard::isWonInMotion() const {
    const bool isInMotion = is(State::Move) || is(State::Born) || is(State::Aftermatch);
    // Waits until no token is marked for removal, so that a removal under way is not cut off by
    // the win.
    return isInMotion && isWonForGood(m_board, score()) &&
           std::ranges::none_of(m_board.grid, [](const Cell& cell) { return cell.token.removing; });
}

void GBoard::timer(float dt) {
    GBoardView::timer(dt);
    if (visible)
        m_early.advance();
}

void GBoard::step(float dt) {
    // Entering `Select` is what has a game judged, so a win that is certain need not wait for the
    // cascades to end.
    if (isWonInMotion())
        return state(State::Select);
    switch (getState<State>()) {
    case State::Begin:
        if (stateTime >= m_animator.timings.begin)
            state(State::Open);
        break;
    case State::Open:
        if (!slide(dt))
            state(State::Aftermatch);
        break;
    case State::Select:
        stepSelection(dt);
        break;
    case State::Spin:
        // The tokens change places before `Swap` is entered. That state then has a slide to show
        // and commits when it is over.
        if (!m_animator.spin(m_selection.chain(), stateTime)) {
            swapChain();
            state(State::Swap);
        }
        break;
    case State::Swap:
        stepCommit(dt);
        break;
    case State::Remove:
        // Tokens start to slide after the shrinking is done, since the second call is not made
        // while the first returns true.
        if (!shrink(dt) && !slide(dt)) {
            stopFalling();
            if (isWonForGood(m_board, score()))
                return state(State::Select);
            actThenEnter(
                [this] {
                    // Comes before gravity, while the holes are still where the removal made them.
                    afterShrinking();
                    dropTokens();
                },
                State::Move);
        }
        break;
    case State::Born:
        if (!bear(dt))
            actThenEnter([this] { dropTokens(); }, State::Aftermatch);
        break;
    case State::Move:
        if (bool busy = false; staysThrough([&] { busy = settle(dt, m_board.rules.refills); }) && !busy)
            state(State::Aftermatch);
        break;
    case State::Aftermatch:
        stepAftermatch(dt);
        break;
    // Each stage waits for the one before it. The refill asks for no possible move, as the player
    // makes none any more.
    case State::Close:
        // A game that was won in motion is over, but its tokens come to rest.
        if (m_board.isUnsettled() && !slide(dt) && !shrink(dt) && !dropTokens() && m_board.rules.refills)
            fillHoles(false);
        break;
    default:
        break;
    }
}

void GBoard::stopFalling() {
    for (Cell& cell : m_board.grid) {
        cell.token.clock = 0;
        cell.token.fallCount = 0;
    }
}

void GBoard::stepSelection(float dt) {
    if (m_isUnjudged && !hasEnded(m_listener))
        return state(State::Select);
    if (m_hint.advance(dt))
        showHint();
    // Time stands still while the battle has ended or the board is out of sight.
    if (!hasEnded(m_listener) && isInSight() && m_clock.advance(dt)) {
        // A script may have given more time since it was over.
        m_loss.forget();
        m_loss.tell([this] { tellLoss(); });
    }
    // With a pause in the rules a complete chain starts by itself, once the press has ended and
    // the pause has run out.
    if (is(State::Select) && !m_selection.isPressed() && m_board.rules.chain.pause > 0 && isPauseOver() &&
        m_selection.isComplete())
        state(State::Spin);
}

void GBoard::showHint() {
    const bool isOver = is(State::Close) || is(State::End) || hasReachedGoal() || hasEnded(m_listener);
    if (!m_hint.object() || !isLaidOut() || isOver)
        return;
    // The search is used for the hint as well. Without a move to show, the board is rescued
    // instead.
    if (m_search.hasMoves())
        showMove(Chain(m_search.move()));
    else
        rescue();
}

void GBoard::stepCommit(float dt) {
    if (slide(dt) || shrink(dt))
        return;
    // A refused chain goes to `Move` too, so that tokens sliding back come to rest before the next
    // turn. The result is used only if the reports have not changed the state.
    if (bool accepted = false; staysThrough([&] { accepted = commitChain().accepted; }))
        state(accepted ? State::Remove : State::Move);
}

void GBoard::swapChain() {
    // The flag tells `interrupt` and `commitChain` that there is a swap to take back. It also
    // stops a second call from reversing the chain again.
    if (!m_board.rules.swap || std::exchange(m_isSwapped, true))
        return;
    reverseChain(m_board, m_selection.chain());
    m_sounds.swap();
}

// Carries out the chosen chain: counts its tokens down, removes matches, or both, as the rules
// say. The chain is taken from the selection first, so nothing that is called from here can commit
// it twice.
GBoard::Commit GBoard::commitChain() {
    m_cascades = 0;
    Chain chain = m_selection.take();
    const Chain swapped = std::exchange(m_isSwapped, false) ? chain : Chain();
    // The swap is undone for the length of `beforeCommit`, which thus sees the board as it was
    // before the move. The next reversal restores it.
    reverseChain(m_board, swapped);
    beforeCommit();
    reverseChain(m_board, swapped);

    Commit commit;
    // Tokens of the chain by the number they had before counting down, with negative ones as 0. A
    // chain of 3, 3 and 2 gives one of number 2 and two of number 3.
    std::map<int, int> counted;
    if (m_board.rules.decrement) {
        for (const int cell : chain)
            ++counted[std::max(m_board.token(cell).number, 0)];
        // Leaves `chain` empty, so the removal below starts from no chain and is not held to the
        // tokens just counted down.
        commit.points = decrementChain(m_board, std::exchange(chain, {}), lowestNumber());
    }
    if (m_board.rules.remove) {
        commit.removal = remover().removeMatches(chain);
        commit.accepted = commit.removal.found || !counted.empty();
    }
    // For a battle what was counted down is a removal too, or the move would be no turn.
    if (!counted.empty())
        commit.removal.counts = std::move(counted);
    if (!commit.accepted && !swapped.empty()) {
        reverseChain(m_board, chain);
        m_sounds.swapBack();
    }
    afterCommit(commit);
    report(commit.removal);
    return commit;
}

bool GBoard::slide(float dt) {
    const bool running = m_animator.slide(animationTime(dt));
    // Called on each step, at rest or not. The sounds decide themselves whether the landing has
    // been heard.
    m_sounds.land(!running, stateTime > m_animator.timings.slide);
    return running;
}

bool GBoard::dropTokens() {
    const bool dropped = applyGravity(m_board.grid, m_board.rules.collapses);
    if (dropped)
        m_sounds.startFalling();
    return dropped;
}

std::vector<int> GBoard::fillHoles(bool needsMove) {
    return dealer().fill(needsMove);
}

bool GBoard::refill() {
    const std::vector<int> born = fillHoles(m_board.rules.refillMakesMove);
    // By now tokens have been born by chance for several cascades. From the third on those just
    // born are changed where they would match.
    if (!born.empty() && m_cascades >= kFirstCalmCascade)
        dealer().breakMatches(born);
    for (const int cell : born)
        m_sounds.bear(m_board.token(cell).number);
    // The exchange stands first so that the flag is cleared on each call. A search is made after a
    // removal or a birth, and just on boards whose rules have a bomb.
    if ((std::exchange(m_isUnsearched, false) || !born.empty()) && m_board.rules.bomb >= 0 && !m_search.hasMoves())
        rescue();
    return !born.empty();
}

// One step of falling and refilling. True while anything still moves or has just been set moving,
// which keeps the board in `Move`.
bool GBoard::settle(float dt, bool refills) {
    bool busy = slide(dt) || shrink(dt);
    // Not skipped while other tokens slide, so that holes close and fill without waiting for the
    // whole board to rest.
    busy |= dropTokens();
    if (refills)
        busy |= refill();
    if (busy)
        return true;
    return closeUp();
}

bool GBoard::closeUp() {
    bool moved = false;
    // All steps at once, so that the columns move over as one block.
    while (m_board.rules.collapses && collapseStep(m_board.grid))
        moved = true;
    return moved;
}

void GBoard::stepAftermatch(float dt) {
    // A state that was set from outside may have cut an animation short.
    if (m_board.isUnsettled())
        return state(State::Remove);
    // Tokens whose move was refused only now are still where they were dragged.
    if (slide(dt))
        return;
    // Or what was to follow it.
    if (closeUp())
        return state(State::Move);
    // The limit is 10 cascades where the dealer has a choice of tokens, else 3.
    const int mostCascades = dealer().hasChoice() ? kMostCascades : kFirstCalmCascade;
    if (!m_board.rules.cascades || !m_board.rules.remove || m_cascades > mostCascades)
        return state(State::Select);
    // After the tenth cascade the count goes to 11 and the matches are replaced instead of
    // removed. If lines appear even then, the check above sees 11 > 10 and starts the turn with
    // them in place.
    if (m_cascades == mostCascades) {
        ++m_cascades;
        return state(dealer().replaceMatches() ? State::Move : State::Select);
    }
    const Removal removal = remover().removeBoardMatches();
    if (!removal.found)
        return state(State::Select);
    ++m_cascades;
    actThenEnter(
        [&] {
            afterCascade();
            report(removal);
        },
        State::Remove);
}

void GBoard::tell(Message message, int value) {
    if (m_listener)
        m_listener->say(this, message, value);
}

void GBoard::report(const Removal& removal) {
    // Capped and not cut by the mask: a larger count is told as the most that fits, where cutting
    // off its high bits could make it small.
    for (const auto& [number, count] : removal.counts)
        tell(battle::kRemoval, battle::removalValue(number, std::min(count, battle::kRemovalCountMask)));
}

void GBoard::finishRemoval(const Removal& removal, State next) {
    beginHelp();
    actThenEnter([&] { report(removal); }, next);
    m_hint.hide();
}

void GBoard::removeMostCommonNumber() {
    // The removal has to find the tokens where they belong, not halfway through a swap that may be
    // taken back.
    interrupt();
    finishRemoval(remover().removeMostCommon());
}

bool GBoard::addSpecials(int number, int count) {
    // A negative number means that the rules have no such token. False tells the caller that
    // nothing was placed.
    if (number < 0)
        return false;
    scatterNumber(m_board, number, count, random());
    m_hint.hide();
    reopen();
    return true;
}

// Brings a closed board back through `Open`, from where it slides, passes `Aftermatch` and is
// judged on reaching `Select`. A board that is not closed keeps its state.
void GBoard::reopen() {
    beginHelp();
    // Not judged at once: the script that helps may yet close the message of the last loss, and the battle has to see
    // that the game goes on.
    if (is(State::Close))
        state(State::Open);
}

void GBoard::reopenLost() {
    // A win is left closed, as is a board whose loss has not been told.
    if (m_loss.isTold() && !m_isWon)
        reopen();
}

void GBoard::mixAndReopen() {
    if (!isLaidOut())
        return;
    beginHelp();
    // The chain names cells, and after mixing those would hold other tokens, so an open move is
    // taken back first.
    interrupt();
    // Mixes again until there is a move, within the limit of `dealUntilMoves`. The numbers on the
    // board are exchanged and no new layout is made.
    dealUntilMoves([&] { Mixer(m_board, m_search, *m_numbers, random()).exchangeAtRandom(); });
    m_board.grid.snapHome();
    state(State::Begin);
    m_hint.hide();
}

} // namespace tessarine::viewer::match3
