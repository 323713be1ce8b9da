/*
 * Runs a level through its phases, from the tokens coming in to the win or the last step. Outside
 * Play and Pressed, update() moves the cells, applies their shifts, lets resolveBoard() start
 * falls or delete runs, and then lets stepPhase() act on the phase this has led to. A board that
 * comes to rest enters Play and is judged in that same update. Moves arrive through
 * registerMove(), which saves a snapshot for undo(). What happens is told to the outside through
 * cues.
 */
#include "viewer/games/puzzles/dragbox/rules/Level.h"

#include "viewer/games/puzzles/dragbox/rules/Matches.h"

namespace tessarine::viewer::dragbox {

Level::Level(const GDragBoxParams& settings, GVec2f cellSize, Layout layout)
    : params(settings), board(layout.tokens, settings, cellSize), hint{std::move(layout.steps)} {}

void Level::adopt(const GDragBoxParams& settings, GVec2f cellSize) {
    params = settings;
    // The board keeps its own copies of the speed and delay, so both have to be told.
    board.adopt(settings, cellSize);
}

void Level::enter(Phase phase) {
    m_phase = phase;
    m_phaseTime = 0;
}

bool Level::isIn(std::initializer_list<Phase> phases) const {
    return std::ranges::find(phases, m_phase) != phases.end();
}

void Level::update(float dt, Random& random) {
    m_phaseTime += dt;
    if (m_phase == Phase::Play) {
        updateCells(dt);
        // After the game has ended, a queued hint waits as long as checkResult() still finds it
        // ended.
        const bool isOver = m_outcome == Outcome::Goal || m_outcome == Outcome::StepsUsedUp;
        if (m_hintQueued && board.isSettled() && !(isOver && checkResult() != Outcome::Open))
            runTasks();
    } else if (m_phase != Phase::Pressed) {
        updateCells(dt);
        // The shifts go first, since settling, falls and runs are all judged by where the tokens
        // are in the grid.
        board.applyShifts();
        if (isIn({Phase::PreAppear, Phase::RollFront, Phase::Fall, Phase::Delete}) && board.isSettled())
            enter(Phase::Play);
        resolveBoard();
        stepPhase(random);
    }
    noteTeleportHint();
}

void Level::updateCells(float dt) {
    if (frozen)
        return;
    // Compared before and after, so a box that falls into a teleport is reported once. For a
    // dragged box makeMove() gives the cue.
    const bool awaited = board.transit.awaitsPick;
    board.updateCells(dt);
    if (board.transit.awaitsPick && !awaited)
        cues.push_back(Cue::EnteredTeleport);
}

void Level::resolveBoard() {
    if (!board.isSettled())
        return;
    // Falls come before runs, so that a run is not deleted while something above a gap has yet to
    // come down.
    if (board.startFalls())
        return enter(Phase::Fall);
    const auto matches = [this](GridPos at) { return isInMatch(board, at, params.runLength); };
    if (m_phase != Phase::Undo && std::ranges::any_of(board.positions(), matches))
        return deleteRuns();
    if (!isIn({Phase::Play, Phase::RollFront, Phase::RollBack, Phase::Fall, Phase::Delete, Phase::Teleporting}))
        return;
    if (m_phase != Phase::RollBack)
        hint.showMarks(true);
    enter(Phase::Play);
    cues.insert(cues.end(), {Cue::MovesChanged, Cue::ScoreChanged});
}

void Level::deleteRuns() {
    enter(Phase::Delete);
    const Deletion deletion = deleteMatches(board, params);
    // gain() gives the base score even for a count of zero.
    if (deletion.count > 0) {
        m_score = truncateToInt(m_score + params.gain(deletion.count));
        cues.push_back(Cue::Deleted);
    }
    if (deletion.bombWentOff)
        cues.push_back(Cue::BombWentOff);
    cues.insert(cues.end(), {Cue::MovesChanged, Cue::ScoreChanged});
}

void Level::stepPhase(Random& random) {
    switch (m_phase) {
    case Phase::PreAppear:
        if (m_phaseTime >= params.preAppearTime) {
            enter(Phase::Appear);
            board.beginAppearing(random);
            cues.insert(cues.end(), {Cue::MovesChanged, Cue::ScoreChanged});
        }
        return;
    case Phase::Appear:
        // Both must hold: a slow drop can outlast the set time, and a quick one still waits for
        // it.
        if (m_phaseTime >= params.appearTime && board.isSettled()) {
            enter(Phase::Play);
            hint.showMarks(true);
        }
        return;
    case Phase::Play:
        return judge();
    case Phase::PreDisappear:
        if (m_phaseTime >= params.preDisappearTime) {
            enter(Phase::Disappear);
            deleteAll(board, params);
            cues.push_back(Cue::Won);
        }
        return;
    case Phase::Disappear:
        if (m_phaseTime >= params.disappearTime && board.isSettled()) {
            reopen();
            enter(Phase::Block);
            // Without a history beginUndo() refuses, so a win cannot be taken back.
            m_history.clear();
            m_hintQueued = false;
        }
        return;
    case Phase::Block:
        return runTasks();
    case Phase::BlockHint:
        return cues.push_back(Cue::HintRequested);
    case Phase::Hint:
        return applyHint();
    case Phase::Undo:
        return undo();
    default:
        return;
    }
}

Level::Outcome Level::checkResult() const {
    const Census census = takeCensus(board, params.runLength);
    // The goal is tested first, so a last step that reaches it wins.
    if (params.goalIsClear ? census.cleared : m_score >= params.goalScore)
        return Outcome::Goal;
    if (m_movesMade >= params.steps)
        return Outcome::StepsUsedUp;
    // In a game for points, an empty board has none left to give.
    return census.stuck || census.cleared ? Outcome::Stuck : Outcome::Open;
}

bool Level::isLost() const {
    const Census census = takeCensus(board, params.runLength);
    return m_stuckReported && (params.goalIsClear ? census.stuck : !census.hasRun) && !census.hasBomb;
}

void Level::judge() {
    const Outcome outcome = checkResult();
    if (outcome == Outcome::Open)
        return runTasks();
    m_outcome = outcome;
    if (outcome == Outcome::Stuck) {
        // Being stuck is told once and does not end the phase, so the player can still undo.
        if (!std::exchange(m_stuckReported, true))
            cues.push_back(Cue::Stuck);
        return runTasks();
    }
    // It was meant for the game that has just ended, and would begin it again.
    m_hintQueued = false;
    hint.leaveTrack();
    hint.progress.withinUnlocked = false;
    if (outcome == Outcome::Goal) {
        hint.closed = true;
        enter(Phase::PreDisappear);
    } else {
        cues.push_back(Cue::StepsUsedUp);
        enter(Phase::Block);
    }
}

void Level::reopen() {
    m_outcome = Outcome::Open;
    m_stuckReported = false;
}

void Level::runTasks() {
    // The request is used up even when the solution has no step left.
    if (std::exchange(m_hintQueued, false) && hint.hasNextStep())
        enter(Phase::BlockHint);
}

void Level::registerMove(GridPos from, GridPos to) {
    // Taken before the count and the hint move on. Offsets and states are left out, because undo()
    // puts the tokens back at rest.
    Snapshot& before = m_history.emplace_back(Snapshot{{}, m_movesMade, m_score, hint.progress});
    for (const GDragBoxCell& cell : board)
        before.cells.push_back({cell.token, cell.struck, cell.slidFree});
    // The raised count is what follow() compares. With 2 unlocked steps the first move gives 1 < 2
    // and the hint still binds; the second gives 2 < 2 and it lets go.
    hint.follow(from, to, ++m_movesMade);
    cues.push_back(Cue::Moved);
}

bool Level::beginUndo() {
    if (m_history.empty() || !isIn({Phase::Play, Phase::Block, Phase::BlockHint}))
        return false;
    // The board is restored by stepPhase() in a later update, not here.
    enter(Phase::Undo);
    return true;
}

void Level::undo() {
    // Entered first, because judge() below may move on to another phase.
    enter(Phase::Play);
    const Snapshot& before = m_history.back();
    std::ranges::transform(before.cells, board.begin(), [](const SavedCell& saved) {
        return GDragBoxCell{.token = saved.token, .struck = saved.struck, .slidFree = saved.slidFree};
    });
    // A box waiting in a teleport is back in the restored cells, so the transit must not hold it
    // too.
    board.transit = {};
    m_movesMade = before.movesMade;
    m_score = before.score;
    hint.progress = before.hint;
    hint.teleportCell = kNowhere;
    m_history.pop_back();
    // Comes before judge(), so that a restored board that is stuck can be reported again.
    reopen();
    cues.insert(cues.end(), {Cue::MovesChanged, Cue::ScoreChanged});
    // The loss that this takes back has not been told.
    if (std::erase_if(cues, isLoss) > 0)
        judge();
}

bool Level::offersHint() const {
    return m_phase == Phase::Play && hint.hasNextStep() && hint.unlockedSteps < params.steps &&
           !hint.progress.withinUnlocked && !hint.closed && !board.transit.awaitsPick;
}

bool Level::beginHint() {
    // When no hint can begin, BlockHint falls back to Play while Block stays as it is.
    const bool begins = isIn({Phase::Block, Phase::BlockHint}) && hint.hasNextStep() && !board.transit.awaitsPick;
    if (begins)
        enter(Phase::Hint);
    else if (m_phase == Phase::BlockHint)
        enter(Phase::Play);
    return begins;
}

void Level::applyHint() {
    // After 2 steps on the track with 5 unlocked this makes 6. One who has left the track counts
    // as having done none.
    hint.setUnlockedSteps(std::max(hint.stepsDone(), hint.unlockedSteps) + 1, params.steps);
    if (!hint.progress.onTrack)
        return cues.push_back(Cue::RestartForHint);
    hint.progress.withinUnlocked = m_movesMade < hint.unlockedSteps;
    hint.showMarks(true);
    reopen();
    enter(Phase::Play);
}

void Level::beginWithHint(int unlockedSteps) {
    hint.unlockedSteps = unlockedSteps;
    // Set before showMarks(), which does nothing outside the unlocked steps.
    hint.progress.withinUnlocked = unlockedSteps > 0;
    hint.showMarks(true);
    board.appearAtOnce();
    enter(Phase::Play);
}

void Level::noteTeleportHint() {
    // A step with a third cell leads through a teleport: from the second cell into the third, and
    // out at the first. The exit is noted before the move, because registerMove() moves the hint
    // on to the next step.
    const HintStep step = hint.currentStep();
    if (hint.isShown() && !board.transit.awaitsPick && board.contains(step.first) && board.contains(step.second) &&
        board.contains(step.third))
        hint.teleportCell = step.first;
}

} // namespace tessarine::viewer::dragbox
