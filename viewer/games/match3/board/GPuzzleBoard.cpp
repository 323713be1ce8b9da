/*
 * Adds undo, removal of the most common or single tokens, a column shuffle and a quarter turn to
 * the common board, each of them a state entered through enterState. The removals and the shuffle
 * first push board and score on the undo stack, then go on through finishRemoval or straight to
 * Move. The turn is carried out by step instead, call after call, and saves the board as it
 * begins. The cell last refused by a commit is remembered until another refusal replaces it, its
 * token is removed on request or a new game starts.
 */
#include "viewer/games/match3/board/GPuzzleBoard.h"

#include "viewer/base/Log.h"
#include "viewer/core/services/ObjectInterfaces.h"

namespace tessarine::viewer::match3 {

void GPuzzleBoard::readParams() {
    // The skill level is applied first, so that the base class reads the parameters as it leaves
    // them.
    applySkillLevel(params(), {{"numTokenNums", "3"}, {"minClaster", "2"}, {"maxClaster", "0"}});
    GBoard::readParams();
}

void GPuzzleBoard::startGame() {
    GBoard::startGame();
    // Boards saved in the last game must not be restored into this one.
    m_undo.clear();
    m_refused = kNoCell;
    publishSingles();
    showGoals(countGoals(m_board));
}

void GPuzzleBoard::enterState(int code) {
    // Relies on the order of the State values: whatever lies from RotateLeft to RemoveRefused
    // counts as changing tokens, so a state inserted there is covered too.
    const bool changesTokens =
        code >= static_cast<int>(State::RotateLeft) && code <= static_cast<int>(State::RemoveRefused);
    // The same game could be won again.
    if (changesTokens && hasReachedGoal())
        return;
    if (changesTokens)
        beginHelp();
    // Copied before the base class acts on the new state. Outside Spin and Swap no move is in
    // hand, and the empty chain leads Undo to the stack.
    const Chain inHand = is(State::Spin) || is(State::Swap) ? m_selection.chain() : Chain();
    GBoard::enterState(code);
    if (!isLaidOut())
        return;
    switch (static_cast<State>(code)) {
    case State::Undo:
        // A move that has yet to act is the last one, and has just been broken off.
        if (m_search.isMove(inHand))
            state(State::Move);
        else
            actThenEnter([this] { undo(); }, State::Move);
        break;
    case State::RemoveColour:
        saveBoard();
        finishRemoval(remover().removeMostCommon(), State::Move);
        break;
    case State::RemoveSingles:
        finishRemoval(markSingles(), State::Move);
        break;
    case State::ShuffleColumns:
        saveBoard();
        shuffleColumns(m_board.grid, random());
        state(State::Move);
        break;
    case State::RemoveRefused:
        // Since its refusal the token may have gone or begun to go. Then nothing is saved, and no
        // undo is spent on it.
        if (!hasRefusedToken()) {
            finishRemoval({});
            break;
        }
        saveBoard();
        // The cell is soon another token's.
        finishRemoval(remover().removeTokens({{std::exchange(m_refused, kNoCell)}}));
        break;
    default:
        break;
    }
}

void GPuzzleBoard::step(float dt) {
    if (is(State::RotateLeft) || is(State::RotateRight))
        rotate(is(State::RotateLeft) ? Turn::Left : Turn::Right, dt);
    else
        GBoard::step(dt);
}

void GPuzzleBoard::rotate(Turn turn, float dt) {
    if (m_rotation.isTurning()) {
        if (const std::optional<float> turned = m_rotation.angleAt(stateTime))
            angle = *turned;
        else
            endRotationPhase();
    } else if (m_rotation.isUnderWay()) {
        // The rotation is still in its falling phase here; the loop in interrupt is what ends that
        // phase and brings the static row in.
        if (!slide(dt))
            state(State::Remove);
    } else if (canTurn(m_board.grid)) {
        // Must come before begin, which takes the static tokens off: an undo has to bring those
        // back as well.
        saveBoard();
        m_rotation.begin(turn);
    } else {
        consoleLog("You should have rows == cols+1");
        state(State::Remove);
    }
}

void GPuzzleBoard::endRotationPhase() {
    // The turn now passes from the drawn angle into the grid itself, so keeping the angle would
    // show it twice.
    angle = 0;
    m_rotation.advance();
    dropTokens();
}

// However a rotation ends, the static row comes back: without it the goal would be met.
void GPuzzleBoard::interrupt() {
    GBoard::interrupt();
    // Runs twice at most: from turning to falling, and from falling to idle.
    while (m_rotation.isUnderWay())
        endRotationPhase();
}

void GPuzzleBoard::afterCommit(const Commit& commit) {
    // beforeCommit has saved the board for this commit, so a rejected one must give that entry
    // back, or the next undo would change nothing.
    if (!commit.accepted)
        m_undo.dropLast();
    onCommitted(commit);
    // Of several refused cells the last one is remembered.
    for (const int cell : commit.removal.refused) {
        m_refused = cell;
        setStateObjects("nst_single");
    }
}

void GPuzzleBoard::showGoals(const GoalReport& goals) {
    if (!goals.staticsLeft)
        return;
    setParamInt("static_left", *goals.staticsLeft);
    for (const char* key : {"cntStatic", "prgStatic"})
        setObjectValue(getParamObject(key), *goals.staticsLeft, m_board.grid.columns());
}

void GPuzzleBoard::saveBoard() {
    m_undo.push(m_board, score());
    publishSingles();
}

void GPuzzleBoard::publishSingles() {
    setParamInt("have_single", findSingles(m_board).empty() ? 0 : 1);
}

void GPuzzleBoard::undo() {
    if (const std::optional<int> former = m_undo.restore(m_board))
        restoreScore(*former);
}

Removal GPuzzleBoard::markSingles() {
    saveBoard();
    const Removal removal = remover().removeTokens(findSingles(m_board));
    // With nothing to take back, an undo would be spent in vain.
    if (!removal.found)
        m_undo.dropLast();
    return removal;
}

bool GPuzzleBoard::hasRefusedToken() const {
    return m_refused != kNoCell && m_board.token(m_refused).exists() && !m_board.token(m_refused).removing;
}

} // namespace tessarine::viewer::match3
