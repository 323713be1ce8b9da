/*
 * Runs a puzzle in which letters are exchanged until the words stand, and keeps the state of the
 * game while the field holds the grid and the letters. A press, a drag or a hint sets the state,
 * and the timer carries an exchange on whenever no letter's script keeps the field busy. A
 * finished exchange leads to `awaitInput`, which checks the words and then waits for the player or
 * ends the game. Several calls hold their own copy of the field's pointer and compare it with the
 * member afterwards, because a script may have restarted the game.
 */
#include "viewer/games/words/GWords.h"

#include "viewer/base/Log.h"
#include "viewer/core/DrawScope.h"
#include "viewer/core/options/SaveSoon.h"
#include "viewer/games/common/GameWiring.h"
#include "viewer/games/words/WordField.h"
#include "viewer/widgets/basic/displays/GCounter.h"

namespace tessarine::viewer {

using namespace words;

StateNames GWords::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Pause, "pause", "Stops the game"},
        {State::Resume, "resume", "Goes on after a pause"},
        {State::Clear, "clear", "Ends the game and clears the field"},
        {State::Restart, "restart", "Starts a new game"},
        {State::HintLetter, "hint_letter", "Puts a letter into its place"},
        {State::HintWord, "hint_word", "Puts a word into its place"},
        {State::HintCorrect, "hint_correct", "Marks the letters that are in their places"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

void GWords::readParams() {
    if (initCount() == 1) {
        m_movesCounter = findPartner<GCounter>(*this, "counter_moves", "GWords::init() wrong counter_moves");
        m_scoreCounter = findPartner<GCounter>(*this, "counter_score", "GWords::init() wrong counter_score");
    }
    m_painter = WordPainter(*this);
    centreField();
}

void GWords::reset() {
    enterFirstState(*this);
}

void GWords::onScreenVisit() {
    if (is(State::Paused) && !begins() && m_pauseAsker.isGone())
        recordState(m_beforePause);
}

void GWords::start() {
    followPins();
    showMoves();
}

void GWords::sayToAll(Broadcast message) {
    if (message == Broadcast::Resize)
        followPins();
    GObject::sayToAll(message);
}

/// Before the start, and with each size of the window, a pinned object is placed anew.
void GWords::followPins() {
    if (alHor > Pin::None || alVer > Pin::None)
        centreField();
}

void GWords::getResources(ResourceLists& lists) {
    GObject::getResources(lists);
    for (int number = 1; number <= WordPainter::kLooks; ++number)
        lists.addImage(params(), "cell" + std::to_string(number));
}

void GWords::enterState(int code) {
    ensureInit();
    switch (const auto entered = static_cast<State>(code)) {
    case State::Pause:
        return pause();
    case State::Resume:
        if (is(State::Paused))
            recordState(m_beforePause);
        return;
    case State::Clear:
        return clear();
    case State::Restart:
        return restart();
    case State::HintLetter:
    case State::HintWord:
    case State::HintCorrect:
        // It may have been paid for, so it waits for the last move and the end of a pause.
        if (!m_early.keepsCommand([this, entered] { hint(entered); }, [this] { return is(State::Paused); }))
            hint(entered);
        return;
    default:
        break;
    }
}

void GWords::pause() {
    m_pauseAsker.follow();
    // A pause would hide that the game has ended.
    if (is(State::Paused) || is(State::Over))
        return;
    const bool wasDragging = is(State::Dragging);
    // After a pause in a drag the game goes on from `Settling`, not `Dragging`, since the letter
    // has left the pointer. The timer then leads through `awaitInput` back to `Waiting`. From
    // other states, such as `Exchanging`, the game goes on where it stood.
    m_beforePause = wasDragging ? State::Settling : getState<State>();
    recordState(State::Paused);
    // The release may come during the pause, so the letter goes back now.
    if (const std::shared_ptr<WordField> field = m_field; field && wasDragging) {
        field->release();
        (void)field->drop(false);
    }
}

// Leaves the game in `Over` without a field. The score comes last, since `showScore` shows 0 once
// the field is gone.
void GWords::clear() {
    recordState(State::Over);
    m_early.clear();
    m_isMoveUntold = m_isWon = false;
    m_field.reset();
    showScore();
}

std::string GWords::libraryFile() const {
    for (const GDataPtr& entry : params().findGroup("lib")) {
        if (entry->has("path") && entry->getInt("tag") == getParamInt("lib_tag"))
            return entry->getStr("path");
    }
    return {};
}

// Clears first, so a level that fails to load leaves `Over` and no field, not the former game.
void GWords::restart() {
    clear();
    m_isNew = true;
    m_battle.beginGame();
    m_levelId = getParamInt("level_id", 1);
    m_painter = WordPainter(*this);
    const WordSources sources{
        {engine().rootDir, getParamStr("levels_file"), m_levelId, getParamInt("rules_preset", -1)},
        getParamStr("scores_file"),
        libraryFile(),
        [this](int row) { return engine().getText(row); }};
    std::optional<WordLevel> level = WordLevel::Load(sources, params(), engine().random);
    const auto* letterMachine = getParamObject<GMachine>("mletter");
    if (!level || !letterMachine) {
        logWithConsole("\nGWords::restart: can't start level_id: %d, levels_file: %s, lib_file: %s", m_levelId,
                       sources.level.file.c_str(), sources.libraryFile.c_str());
        return flushLog();
    }
    logMessage("\nGWords::restart: level %d loaded.", m_levelId);
    // The limits are read here because the next statement moves the level into the field.
    limitBattle(findBattle(*this, "battle"), level->moves, level->time);
    m_field =
        std::make_shared<WordField>(std::move(*level), *letterMachine, GVec2f{getParamFloat("w"), getParamFloat("h")});
    centreField();
    showMoves();
    awaitInput();
}

/// The place that the parameters and the pins give is the field's centre.
void GWords::centreField() {
    if (!m_field)
        return;
    w = m_field->size().x;
    h = m_field->size().y;
    // A pinned field keeps its distance from the edge, which the scale of the layout does not change.
    const GVec2f scale = engine().layoutScale;
    // With "x" at 400 and a field 450 wide, an unpinned field starts at 400 - 225 = 175. Pinned,
    // under a layout scale of 1.5, half the width counts as 225 / 1.5 = 150, and the field starts
    // at 250.
    setField("x", getParamFloat("x") - w / 2 / (alHor > Pin::None ? scale.x : 1));
    setField("y", getParamFloat("y") - h / 2 / (alVer > Pin::None ? scale.y : 1));
}

void GWords::showMoves() {
    if (m_field && m_movesCounter)
        m_movesCounter->showCount(std::max(m_field->rules().moves(), 0));
}

void GWords::showScore() {
    if (m_scoreCounter)
        m_scoreCounter->showCount(m_field ? m_field->rules().score() : 0);
}

// A hint is dropped unless the game waits for input. A letter hint enters at `ExchangeDue`,
// because its two letters first play their selection. A word hint enters at `Exchanging`, because
// its letters already fly. The hint for correct letters starts no exchange and goes straight to
// the check, as does a hint that finds nothing to do.
void GWords::hint(State kind) {
    const std::shared_ptr<WordField> field = m_field;
    if (!field || !is(State::Waiting) || m_battle.endsGame())
        return;
    // No second hint gets in while the letters' scripts start.
    recordState(kind == State::HintLetter ? State::ExchangeDue : State::Exchanging);
    if (kind == State::HintCorrect) {
        field->hintCorrect();
        awaitInput();
    } else if (!(kind == State::HintLetter ? field->hintLetter() : field->hintWord())) {
        awaitInput();
    }
}

void GWords::awaitInput() {
    const std::shared_ptr<WordField> field = m_field;
    recordState(State::Waiting);
    // Solved words win even if the last move is spent, as `solved` decides the outcome below.
    const bool solved = field->checkWords();
    showScore();
    // A hint that waits may still solve it, and leads back here.
    if (!solved && field->rules().isOutOfMoves() && m_early.awaitsCommand())
        return;
    // The flag is taken down before the report, so the move is told once even if the report leads
    // back here. When the return above is taken, the flag stays up for the next call.
    if (std::exchange(m_isMoveUntold, false))
        reportMove(findBattle(*this, "battle"), *this);
    // The report may have cleared or restarted the game, and no result may be written for another
    // field.
    if (field == m_field && !is(State::Over) && (solved || field->rules().isOutOfMoves()))
        finish(solved ? Outcome::Won : Outcome::Lost);
}

// Needs a field, which `awaitInput` has checked. The state, the win and the results are set before
// the opponent and the state objects hear of the end, since their scripts may start a new game.
// `rules` refers into the field, so it is not used after that.
void GWords::finish(Outcome outcome) {
    recordState(State::Over);
    m_isWon = outcome == Outcome::Won;
    saveSoon(engine());
    const WordRules& rules = m_field->rules();
    setParamInt("result.level_id", m_levelId);
    setParamInt("result.moves", rules.moves());
    setParamInt("result.score", rules.score());
    setParamInt("result.result", static_cast<int>(outcome));
    setParamInt("result.stars", rules.stars());
    logMessage("\nWords->result: level_id=%d, moves=%d, score=%d, result=%d, genius=%d, stars=%d\n", m_levelId,
               rules.moves(), rules.score(), static_cast<int>(outcome), getParamInt("result.genius"), rules.stars());
    if (GObject* opponent = findBattle(*this, "battle"); opponent && outcome == Outcome::Won)
        opponent->say(this, battle::kWon, 0);
    setStateObjects(outcome == Outcome::Won ? "wst" : "lst");
}

// Steps the counter down by one instead of setting it. A negative number of moves leaves it alone,
// just as `showMoves` shows such a number as 0. The battle hears of the move later, in
// `awaitInput`.
void GWords::countMove() {
    if (m_movesCounter && m_field && m_field->rules().moves() >= 0)
        m_movesCounter->state(GCounter::State::Dec);
    m_isMoveUntold = true;
}

// The order matters: the children and the battle go first, then the move takes a step, then the
// letters' scripts get their time. A script started by the step thus runs in the same tick and can
// keep the field busy at the next.
void GWords::timer(float dt) {
    if (!visible)
        return;
    m_isNew = false;
    GObject::timer(dt);
    const std::shared_ptr<WordField> field = m_field;
    if (!field || is(State::Paused))
        return;
    m_battle.follow();
    // Whoever has heard of the end may have chosen the next player.
    if (!is(State::Over) && !m_battle.endsGame())
        showScore();
    if (!field->isBusy() && !m_battle.endsGame())
        advanceMove(*field);
    field->advance(dt);
    m_early.advance();
}

bool GWords::isShowingMove() const {
    return is(State::ExchangeDue) || is(State::Exchanging) || is(State::Settling);
}

std::optional<EarlyInput::Target> GWords::letterAt(GVec2f point) const {
    const std::optional<LetterId> letter = m_field ? m_field->letterAt(globalToLocal(point)) : std::nullopt;
    return letter ? std::optional(EarlyInput::Target{static_cast<int>(*letter)}) : std::nullopt;
}

// Takes one step per call. An exchange needs three: to `Exchanging`, to `Settling`, and to
// `Waiting` or `Over`. The first two are recorded before the field is called, so they can't
// overwrite the state of a game that a script has restarted.
void GWords::advanceMove(WordField& field) {
    if (is(State::ExchangeDue)) {
        recordState(State::Exchanging);
        field.beginExchange();
    } else if (is(State::Exchanging)) {
        recordState(State::Settling);
        if (field.finishExchange())
            countMove();
    } else if (is(State::Settling)) {
        awaitInput();
    }
}

void GWords::draw(IGRender& render) {
    if (!visible || alpha() == 0)
        return;
    const DrawScope scope(render, *this);
    if (m_field)
        m_painter.draw(render, *m_field);
    GObject::draw(render);
}

bool GWords::hitTest(GVec2f point) {
    return m_field ? recordHit(GRectf{0, 0, w, h}.contains(point), HitKind::Rectangle) : GObject::hitTest(point);
}

bool GWords::mouseDn(const PointerEvent& event) {
    if (takesInput() && m_early.keepsPress(event))
        return keepsInput();
    const bool taken = routePointer(&GObject::mouseDn, event, takesInput(), [&](GVec2f point) {
        if (!hitTest(point))
            return false;
        engine().press.follower = this;
        const std::shared_ptr<WordField> field = m_field;
        // `press` answers true only for a second letter, which completes a pair. The first leaves
        // the game in `Waiting`, from where a pointer move can become a drag.
        if (field && is(State::Waiting) && !m_battle.endsGame() && field->press(point) && field == m_field)
            recordState(State::ExchangeDue);
        return true;
    });
    return taken && keepsInput();
}

bool GWords::mouseMv(const PointerEvent& event) {
    if (m_early.keepsMove(event))
        return keepsInput();
    const PointerEvent local = toLocal(event);
    // Outside the field a dragged letter stays where it was last, and a release there sends it
    // back.
    if (!takesInput() || !hitTest(local.pos))
        return false;
    const std::shared_ptr<WordField> field = m_field;
    if (field && !m_battle.endsGame() && (is(State::Waiting) || is(State::Dragging)) && field->drag(local.pos) &&
        field == m_field)
        recordState(State::Dragging);
    pointerRoute().offerToChildren(&GObject::mouseMv, local);
    return keepsInput();
}

bool GWords::mouseUp(const PointerEvent& event) {
    if (m_early.keepsRelease(event))
        return keepsInput();
    const std::shared_ptr<WordField> field = m_field;
    if (field)
        field->release();
    const PointerEvent local = toLocal(event);
    const bool isInside = takesInput() && hitTest(local.pos);
    if (field && is(State::Dragging)) {
        // A dropped letter needs no flight, so the exchange skips `ExchangeDue` and `Exchanging`.
        recordState(State::Settling);
        // A letter that is let go beside the field, or after the battle, goes back.
        if (field->drop(isInside && !m_battle.endsGame()))
            countMove();
    }
    if (isInside)
        pointerRoute().offerToChildren(&GObject::mouseUp, local);
    return isInside && keepsInput();
}

void GWords::onPressLost() {
    if (m_field)
        m_field->release();
}

/// Also over another object, which would keep the release to itself.
bool GWords::capturedRelease(GVec2f screenPoint) {
    // The point is given in the parent's coordinates, because `mouseUp` turns it into local ones
    // itself.
    return (is(State::Dragging) || m_early.isHeld()) && mouseUp({screenToParent(screenPoint)});
}

} // namespace tessarine::viewer
