/*
 * Runs the puzzle as an object of the viewer: ticks and pointer events go to the level, and the
 * cues it leaves behind become sounds, counters and script states. Level, dragging and painter
 * live together in m_play, which is null for a refused board. Cues are performed after a reset, a
 * tick and a routed pointer event. Performing one may replace m_play, so nothing taken from it may
 * be used after that. m_early is asked first about presses, moves, releases and undo, and may keep
 * them for later while a move is being shown.
 */
#include "viewer/games/puzzles/dragbox/GDragBox.h"

#include "viewer/core/DrawScope.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/SaveSoon.h"
#include "viewer/games/puzzles/BoardLimit.h"
#include "viewer/media/render/IGRender.h"
#include "viewer/widgets/basic/displays/GCounter.h"

namespace tessarine::viewer::dragbox {
namespace {

constexpr std::pair<Cue, std::string_view> kSounds[] = {{Cue::Moved, "toksndmov"},
                                                        {Cue::Deleted, "toksnddel"},
                                                        {Cue::BombWentOff, "snddel_cd"},
                                                        {Cue::EnteredTeleport, "snd_tp_on"},
                                                        {Cue::LeftTeleport, "snd_tp_off"}};

} // namespace

StateNames GDragBox::stateNames() const {
    static constexpr StateName kStates[] = {
        {Phase::PreAppear, "preappear"},
        {Phase::PreAppearFast, "preappearfast"},
        {Phase::Appear, "appear"},
        {Phase::Play, "common"},
        {Phase::Block, "block"},
        {Phase::BlockHint, "block_hint"},
        {Phase::Pressed, "mousedown"},
        {Phase::RollFront, "rollfront"},
        {Phase::RollBack, "rollback"},
        {Phase::Fall, "fall"},
        {Phase::Delete, "delete"},
        {Phase::PreDisappear, "predisappear"},
        {Phase::Disappear, "disappear"},
        {Phase::Hint, "hint", "Shows a move"},
        {Phase::DelayHint, "delay_hint", "Shows a move as soon as the boxes rest"},
        {Phase::AskHint, "ask_hint", "Tells whether there is a hint, by its two groups of states"},
        {Phase::Undo, "undo", "Takes the last move back"},
        {Phase::Refresh, "refresh"},
        {Phase::Teleporting, "tporting"},
    };
    // The build fails unless inOrder() accepts the table, so a new Phase has to be entered at its
    // proper place.
    static_assert(inOrder(kStates));
    return kStates;
}

// The order of the terms matters: m_play is tested before its level is read. goOn() uses m_play
// untested, so a missing one has to ask for a reset here.
bool GDragBox::needsReset() const {
    // A game that is over begins again with any parameter, and so does one that sets its own as it tells its end.
    // Without a layout of its own, a board gets boxes that suit its rules.
    return isAnotherGiven({"cell_layout", "cols", "rows"}) || !m_play || m_play->level.isOver() || m_tellsEnd ||
           GDragBoxParams(params()).layout != m_play->level.params.layout;
}

void GDragBox::reset() {
    // Cleared here and not in reload(), so that the count survives a restart made for a hint,
    // which calls reload() directly.
    m_statistics.levelHintsUsed = 0;
    reload();
    performCues();
}

void GDragBox::reload() {
    if (m_play && parent())
        m_statistics.countLevelStart();
    else
        m_startUncounted = true;
    const GDragBoxParams settings(params());
    const bool isPlayable = hasParams() && acceptBoardSize(kClass.name, settings.cols, settings.rows);
    m_play = isPlayable ? std::make_unique<Play>(*this, settings) : nullptr;
    // This only reports; the board is still played. With a runLength of 3, a board of 6 x 2
    // without a layout is reported, since 2 < 3.
    if (isPlayable && !params().findAttr("cell_layout") && (settings.cols < 2 || settings.rows < settings.runLength))
        logError("The boxes of %s(%d) can't be cleared: a board of %d x %d needs a layout of its own",
                 getNameOrUnknown(), id(), settings.cols, settings.rows);
}

void GDragBox::start() {
    m_statistics.updateHintWindow();
    // Clearing the flag as it is read keeps a second start() from counting the same level again.
    if (std::exchange(m_startUncounted, false))
        m_statistics.countLevelStart();
    GObject::start();
}

void GDragBox::getResources(ResourceLists& lists) {
    // These are the image keys that BoardPainter and TokenPainter read, so a key added there
    // belongs here too.
    addImageParams(lists, {"token", "token_a", "token_b", "token_c", "token_d", "token_tele_c", "token_tele_t",
                           "token_del", "token_a_del", "token_b_del", "token_c_del", "token_d_del", "cursor", "cell_bg",
                           "border_hint", "border_hint_box"});
    GObject::getResources(lists);
}

int GDragBox::enterNamedState(std::string_view name, GObject* sender) {
    if (findStateName(name) || name == "init")
        return GObject::enterNamedState(name, sender);
    log("GDragBox::state: no state: |%s|\n", nameOrNull(name).c_str());
    return -1;
}

void GDragBox::enterState(int code) {
    switch (static_cast<Phase>(code)) {
    case Phase::Hint:
        m_statistics.countHintUse();
        // A hint that the level refuses leaves the recorded state as it was.
        if (m_play && m_play->level.beginHint())
            recordState(code);
        return;
    case Phase::AskHint:
        setStateObjects(m_play && m_play->level.offersHint() ? "nst_h_yes" : "nst_h_no");
        return;
    case Phase::Undo:
        // If m_early keeps the command, the undo isn't begun now; the lambda enters this same
        // state again later.
        if (m_play && !m_early.keepsCommand([this, code] { enterState(code); }) && m_play->level.beginUndo())
            recordState(code);
        return;
    case Phase::DelayHint:
        if (m_play)
            m_play->level.queueHint();
        [[fallthrough]];
    default:
        recordState(code);
    }
}

void GDragBox::timer(float dt) {
    if (!visible)
        return;
    GObject::timer(dt);
    if (!m_play)
        return;
    m_play->painter->timer(dt);
    m_play->level.update(dt, engine().random);
    performCues();
    // performCues() may have left m_play null; the callbacks given to m_early test for that
    // themselves.
    m_early.advance();
}

// Performs the waiting cues in order. A loss stays at the front while an undo is kept or under
// way, and holds back the cues behind it; the next call looks at it again.
void GDragBox::performCues() {
    // A script may replace the level, and with it what it had still to tell.
    while (m_play && !m_play->level.cues.empty()) {
        std::vector<Cue>& cues = m_play->level.cues;
        const Cue cue = cues.front();
        // An undo begins at the next tick, and the player may point at the board before that.
        if (isLoss(cue) && (m_early.awaitsCommand() || m_play->level.phase() == Phase::Undo))
            return;
        // Taken out before it is performed: perform() may destroy the level and its list, and a
        // reset within it calls performCues() again, which must not meet the same cue twice.
        cues.erase(cues.begin());
        perform(cue);
    }
}

void GDragBox::perform(Cue cue) {
    switch (cue) {
    case Cue::MovesChanged:
        return refreshCounter("count", m_play->level.movesMade());
    case Cue::ScoreChanged:
        return refreshCounter("score", m_play->level.score());
    case Cue::Stuck:
        return fire("_s1");
    case Cue::StepsUsedUp:
        saveSoon(engine());
        return fire("_cuf");
    case Cue::Won:
        saveSoon(engine());
        // Counted before fire(), since a script may reset the board there, and reset() clears the
        // number of hints that is reported here.
        m_statistics.countLevelFinish();
        return fire("");
    case Cue::HintRequested:
        state("hint");
        return;
    case Cue::RestartForHint: {
        // Copied first, because reload() destroys the level that holds it.
        const int unlocked = m_play->level.hint.unlockedSteps;
        reload();
        if (m_play)
            m_play->level.beginWithHint(unlocked);
        return;
    }
    default:
        for (const auto& [cause, key] : kSounds) {
            if (cause == cue)
                engine().playSound(getParamInt(key, kNoId));
        }
    }
}

void GDragBox::refreshCounter(std::string_view key, int value) {
    auto* counter = getParamObject<GCounter>(key);
    if (!counter)
        return;
    // Counting down to the value saves it and lets the counter's own conditions see it.
    counter->ensureInit();
    // For a value of 12 the counter is set to 13 and then counted down to 12. The sum is made in
    // double, so the largest int doesn't overflow.
    counter->value = truncateToInt(value + 1.0);
    counter->state(GCounter::State::Dec);
    counter->state("reset", this);
}

void GDragBox::fire(const std::string& suffix) {
    // While the flag is set, needsReset() answers true, so parameters that a script sets in answer
    // to the end start a new game.
    m_tellsEnd = true;
    setStateObjects("chg" + suffix + ",nst" + suffix);
    m_tellsEnd = false;
}

bool GDragBox::route(InputHandler handler, const PointerEvent& event, void (*act)(Dragging&, GVec2f)) {
    return routePointer(handler, event, takesInput(), [&](GVec2f point) {
        // The point is counted from the object's origin, while Dragging counts from the board's
        // top left corner. With a pivot of (100, 80), the point (-60, -80) becomes (40, 0).
        if (m_play)
            act(m_play->dragging, point + m_play->geometry.pivot);
        performCues();
        return false;
    });
}

bool GDragBox::isShowingMove() const {
    const Phase phase = m_play ? m_play->level.phase() : Phase::Block;
    return phase == Phase::RollFront || phase == Phase::RollBack || phase == Phase::Fall || phase == Phase::Delete ||
           phase == Phase::Teleporting || phase == Phase::Undo;
}

std::optional<EarlyInput::Target> GDragBox::boxAt(GVec2f point) const {
    const GridPos at = m_play ? m_play->dragging.cellAt(globalToLocal(point) + m_play->geometry.pivot) : kNowhere;
    if (at == kNowhere)
        return std::nullopt;
    const Board& board = m_play->level.board;
    const Token token = board[at].token;
    // Kind and colour are packed into one number, so another box in the same cell makes a
    // different target. Colours must lie between 0 and kNoColour: kind 1 with colour 0 gives
    // kNoColour + 1, just above the highest number of kind 0.
    return EarlyInput::Target{board.indexOf(at), static_cast<int>(token.kind) * (Token::kNoColour + 1) + token.colour};
}

bool GDragBox::mouseDn(const PointerEvent& event) {
    if (takesInput() && m_early.keepsPress(event))
        return keepsInput();
    const bool taken =
        route(&GObject::mouseDn, event, [](Dragging& dragging, GVec2f point) { dragging.pressAt(point); });
    // The level is fetched anew, as the cues performed in route() may have replaced it.
    if (level() && level()->phase() == Phase::Pressed)
        engine().press.follower = this;
    return taken;
}

bool GDragBox::mouseMv(const PointerEvent& event) {
    if (m_early.keepsMove(event))
        return keepsInput();
    return route(&GObject::mouseMv, event, [](Dragging& dragging, GVec2f point) { dragging.dragAt(point); });
}

bool GDragBox::mouseUp(const PointerEvent& event) {
    if (m_early.keepsRelease(event))
        return keepsInput();
    return route(&GObject::mouseUp, event, [](Dragging& dragging, GVec2f) { dragging.release(); });
}

/// Also over another object, which would keep the release to itself.
bool GDragBox::capturedRelease(GVec2f screenPoint) {
    // mouseUp() expects a point in the parent's coordinates. It may already have let go of the
    // box, so Dragging::release() has to bear the second call below.
    const bool isTaken = mouseUp({screenToParent(screenPoint)});
    // A board that a script has hidden or closed meanwhile hears of no release.
    if (m_play)
        m_play->dragging.release();
    return isTaken;
}

void GDragBox::draw(IGRender& render) {
    if (!visible || !m_play)
        return;
    const DrawScope scope(render, *this);
    m_play->painter->draw(render, m_play->dragging.heldCell());
    // The object's children are drawn over the board and fade in and out with it.
    render.setAlpha(render.alpha() * m_play->painter->opacity());
    GObject::draw(render);
}

} // namespace tessarine::viewer::dragbox
