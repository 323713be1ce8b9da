/*
 * Ties the 2048 rules to the engine. Scripts and swipes both arrive as states, which enterState()
 * filters and act() turns into calls on the model, whose reports go out as script events. A swipe
 * only starts a turn: timer() moves the picture on and, once it rests, has the model finish the
 * turn. Until then the board counts as moving and takes no other action except the creation of
 * tiles.
 */
#include "viewer/games/twentyfourtyeight/TwentyFourtyEight.h"

#include "viewer/core/DrawScope.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/SaveSoon.h"
#include "viewer/core/services/ObjectInterfaces.h"
#include "viewer/games/common/GameWiring.h"
#include "viewer/games/twentyfourtyeight/GTFEField.h"
#include "viewer/widgets/basic/displays/CounterValue.h"

#include <algorithm>

namespace tessarine::viewer {

using namespace tfe;

namespace {

int sideOf(const GObject& game, std::string_view key) {
    constexpr int kLongestSide = 64;
    return std::clamp(game.getParamInt(key, 3), 1, kLongestSide);
}

std::optional<int> goalOf(const GObject& game, std::string_view key) {
    // An empty cell holds 0, and a game begins with as many points: the first move would win.
    const int goal = game.getParamInt(key, -1);
    return goal > 0 ? std::optional(goal) : std::nullopt;
}

GTFEModel::Goals goalsOf(const GObject& game) {
    return {goalOf(game, "score_to_reach"), goalOf(game, "value_to_reach")};
}

} // namespace

struct TwentyFourtyEight::Board {
    Board(TwentyFourtyEight& game, int cols, int rows)
        : field(cols, rows, TileSettings(game.params()), game.engine().images),
          model({cols, rows}, goalsOf(game), game.engine().random, field, game) {}

    // Has to stand before the model, which keeps a reference to it: members are built in this
    // order and destroyed in reverse.
    GTFEField field;
    GTFEModel model;
    /// Kept apart from the state, which scripts may set at any time.
    bool moving = false;
};

StateNames TwentyFourtyEight::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Idle, "idle"},
        {State::CreateItems, "create_items", "Puts the first tiles on the board"},
        {State::SwipeLeft, "swipe_left", "Moves the tiles left"},
        {State::SwipeRight, "swipe_right", "Moves the tiles right"},
        {State::SwipeUp, "swipe_up", "Moves the tiles up"},
        {State::SwipeDown, "swipe_down", "Moves the tiles down"},
        {State::Undo, "undo", "Takes the last move back"},
        {State::Skip, "skip", "Lets a turn pass"},
        {State::Mix, "mix", "Mixes the tiles"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

void TwentyFourtyEight::readParams() {
    // A running game takes on a new look, but its columns and rows stay as start() read them.
    if (m_board)
        m_board->field.setLook(TileSettings(params()));
}

void TwentyFourtyEight::onScreenVisit() {
    m_itemsAwaited = false;
    // While this is set, enterState() ignores create_items, so that a board the player comes back
    // to gets no extra tiles. The first timer step clears it.
    m_returns = !begins();
    // Else the next player, for whom a script has begun the game from elsewhere, would return to that of the last one.
    if (begins())
        m_board.reset();
}

void TwentyFourtyEight::start() {
    m_leftGoals.forget();
    // A game that goes on keeps its board and only has its score shown again, so m_board must
    // exist here.
    if (!begins())
        return setObjectValue(getParamObject("score_counter"), m_board->model.score());
    m_isLost = false;
    m_loss.forget();
    m_level.follow();
    m_board = std::make_shared<Board>(*this, sideOf(*this, "cols"), sideOf(*this, "rows"));
    // They still show those of the last game.
    setObjectValue(getParamObject("score_counter"), 0);
    setParamInt("maxValue", 0);
    recordState(State::Idle);
    // The request for tiles may have come before there was a board. enterState() noted it, and it
    // is met now in place of the first state.
    if (std::exchange(m_itemsAwaited, false))
        state(State::CreateItems);
    else
        enterFirstState(*this);
}

void TwentyFourtyEight::getResources(ResourceLists& lists) {
    GObject::getResources(lists);
    addImageParams(lists, {"cell_res", "cell_border_res"});
}

void TwentyFourtyEight::sayToAll(Broadcast message) {
    GObject::sayToAll(message);
    if (message != Broadcast::Leave)
        return;
    m_leftGoals.follow();
    if (!staysOnLeave())
        m_board.reset();
    // A press that was under way must not turn into a swipe on the next visit.
    m_pressPoint.reset();
    m_swiped = false;
    m_early.clear();
}

int TwentyFourtyEight::enterNamedState(std::string_view name, GObject* sender) {
    // "init" is not in the table of states but is passed on like a known name. Other unknown names
    // are logged and answered with -1.
    if (findStateName(name) || name == "init")
        return GObject::enterNamedState(name, sender);
    log("GTwentyFourtyEight::state: no state: %s\n", nameOrNull(name).c_str());
    return -1;
}

void TwentyFourtyEight::enterState(int code) {
    const auto entered = static_cast<State>(code);
    // Events fired during the action can run scripts that drop or replace m_board. This copy keeps
    // the board alive until the action is done.
    const std::shared_ptr<Board> board = m_board;
    if (m_returns && entered == State::CreateItems)
        return;
    // Moves and help were for the game of their day.
    if (entered != State::CreateItems && engine().telling.isAgain)
        return;
    // Or-ed in, so that a state entered later does not wipe out an earlier request for tiles.
    if (!board)
        m_itemsAwaited |= entered == State::CreateItems;
    if (entered == State::Idle)
        recordState(entered);
    else if (board && (!board->moving || entered == State::CreateItems))
        act(*board, entered);
}

bool TwentyFourtyEight::isShowingMove() const {
    return m_board && m_board->moving;
}

void TwentyFourtyEight::act(Board& board, State action) {
    // The goals are read again before each action, so a script can change them during a game.
    board.model.aim(goalsOf(*this));
    switch (action) {
    case State::SwipeLeft:
        // The swipes return before the appear sound below: their new tile comes only with
        // afterMove(), and timer() plays the sound then.
        return move(board, kStepLeft);
    case State::SwipeRight:
        return move(board, kStepRight);
    case State::SwipeUp:
        return move(board, kStepUp);
    case State::SwipeDown:
        return move(board, kStepDown);
    case State::CreateItems:
        recordState(action);
        board.model.createStartItems();
        break;
    case State::Undo:
        m_loss.onHelp();
        board.model.undo();
        judgeHelp(board);
        break;
    case State::Skip:
        // The board is as full as before, and the loss has been told.
        if (m_isLost)
            return;
        recordState(action);
        board.model.skip();
        break;
    case State::Mix:
        recordState(action);
        m_loss.onHelp();
        board.model.mix();
        judgeHelp(board);
        break;
    default:
        break;
    }
    playAppearSound(board);
}

// Without two tiles alike a mix frees nothing.
void TwentyFourtyEight::judgeHelp(const Board& board) {
    if (!m_isLost)
        return;
    // Help that leaves the board stuck counts as a loss once more. Otherwise the loss is lifted
    // and swipes work again.
    if (board.model.isStuck())
        return onLost();
    m_isLost = false;
    m_loss.forget();
}

void TwentyFourtyEight::move(Board& board, GridPos step) {
    // Nothing would move, and the undo would lose the board of the last turn.
    if (m_isLost)
        return;
    // Set before the model changes anything, so that enterState() turns away a swipe asked for by
    // a script that the new score sets off.
    board.moving = true;
    recordState(State::Moving);
    const GTFEModel::Move made = board.model.move(step);
    // Tiles that merge do not count as slid, even across a gap: 2 0 2 swiped left plays only the
    // merge sound.
    if (made.anySlid)
        engine().playSound(board.field.settings().swipeSound);
    if (made.largestMerge > 0)
        engine().playSound(board.field.settings().mergeSoundOf(made.largestMerge));
    // Without a change there is nothing to show, so the turn ends here: no new tile, no turn_done.
    if (!made.anyMoved)
        endMove(board);
}

void TwentyFourtyEight::endMove(Board& board) {
    board.moving = false;
    recordState(State::Idle);
}

void TwentyFourtyEight::playAppearSound(Board& board) const {
    if (board.field.takeAppeared())
        engine().playSound(board.field.settings().appearSound);
}

void TwentyFourtyEight::timer(float dt) {
    GObject::timer(dt);
    m_returns = false;
    const std::shared_ptr<Board> board = m_board;
    // A hidden game stands still, and a move under way goes on when it is shown again.
    if (!visible || !board)
        return;
    board->field.advance(dt);
    if (board->moving && !board->field.isBusy()) {
        // The board still counts as moving while the model reports, so swipes, undo, skip and mix
        // that scripts ask for in these events are dropped. endMove() opens it again afterwards.
        board->model.afterMove();
        playAppearSound(*board);
        endMove(*board);
    }
    m_early.advance();
}

void TwentyFourtyEight::draw(IGRender& render) {
    if (!visible || alpha() == 0)
        return;
    const DrawScope scope(render, *this);
    GObject::draw(render);
    if (m_board)
        m_board->field.draw(render);
}

bool TwentyFourtyEight::mouseDn(const PointerEvent& event) {
    if (!takesInput())
        return false;
    if (m_early.keepsPress(event))
        return keepsInput();
    // A release that an object above has taken must not leave the last swipe standing.
    m_pressPoint = event.pos;
    m_swiped = false;
    // Beside the board, a scene that can be dragged is: it may go on beyond the window.
    if (m_board && m_board->field.area().contains(globalToLocal(event.pos)))
        engine().press.follower = this;
    return keepsInput();
}

bool TwentyFourtyEight::mouseUp(const PointerEvent& event) {
    if (m_early.keepsRelease(event))
        return keepsInput();
    m_pressPoint.reset();
    return takesInput() && keepsInput();
}

bool TwentyFourtyEight::mouseMv(const PointerEvent& event) {
    if (m_early.keepsMove(event))
        return keepsInput();
    // One press gives at most one swipe, and it has to start while no tiles are moving.
    if (!takesInput() || !m_board || m_board->moving || !m_pressPoint || !event.pressed || m_swiped)
        return false;
    const int dx = truncateToInt(event.pos.x - m_pressPoint->x);
    const int dy = truncateToInt(event.pos.y - m_pressPoint->y);
    // The longer axis alone must reach the length: at 100, a drag of 80 by 80 is not yet a swipe.
    if (std::max(std::abs(dx), std::abs(dy)) < getParamInt("swipe_length", 100))
        return false;
    m_swiped = true;
    // The longer axis decides, and a tie counts as vertical: 120 across and 40 up is a swipe to
    // the right.
    if (std::abs(dy) < std::abs(dx))
        state(dx < 0 ? State::SwipeLeft : State::SwipeRight);
    else
        state(dy < 0 ? State::SwipeUp : State::SwipeDown);
    return keepsInput();
}

void TwentyFourtyEight::onScore(int score) {
    setCounterValue(getParamObject("score_counter"), score);
}

void TwentyFourtyEight::onTurnDone() {
    fireEvent(*this, "turn_done");
}

void TwentyFourtyEight::onNewMax(int value, GridPos at) {
    const GVec2f place = m_board ? m_board->field.placeOf(at) : GVec2f();
    // The cell's place is added to that of the game: x = 50 and the third column of 100 wide cells
    // give 250. The sum is 64-bit, as two large ints could overflow. All three parameters are set
    // before the event, so that its scripts can read them.
    setParamInt("maxValueCellX", std::int64_t{truncateToInt(x)} + truncateToInt(place.x));
    setParamInt("maxValueCellY", std::int64_t{truncateToInt(y)} + truncateToInt(place.y));
    setParamInt("maxValue", value);
    fireEvent(*this, "game_reached_new_max_value");
}

void TwentyFourtyEight::onValueReached() {
    m_early.clear();
    saveSoon(engine());
    fireEvent(*this, "game_value_reached");
}

void TwentyFourtyEight::onScoreReached() {
    m_early.clear();
    saveSoon(engine());
    fireEvent(*this, "game_score_reached");
}

void TwentyFourtyEight::onLost() {
    // Set before the loss is told, because judgeHelp() looks at it when a script answers with an
    // undo or a mix.
    m_isLost = true;
    m_early.clear();
    saveSoon(engine());
    m_loss.tell([this] { fireEvent(*this, "game_lost"); });
}

} // namespace tessarine::viewer
