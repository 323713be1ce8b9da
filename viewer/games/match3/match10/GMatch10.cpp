/*
 * Plays a puzzle board that can be left and taken up again. The board and its score are stored
 * through the options, loaded on entering Load and forgotten on Close. Every change of score goes
 * through setScore, which keeps m_score and the "score" parameter equal. The flag m_isHelped
 * carries a pending store from saveBoard to the next Select, unless a move is committed first.
 */
#include "viewer/games/match3/match10/GMatch10.h"

#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/games/common/GameWiring.h"
#include "viewer/games/match3/match10/SavedBoard.h"
#include "viewer/games/match3/rules/Points.h"
#include "viewer/games/match3/rules/dealing/Gravity.h"
#include "viewer/widgets/basic/displays/CounterValue.h"

namespace tessarine::viewer {

using namespace match3;

GMatch10::GMatch10(Engine& engine, GDataPtr params)
    : GPuzzleBoard(engine, std::move(params), kMatchTenVariant, kMatchTenStyle) {}

void GMatch10::readParams() {
    GPuzzleBoard::readParams();
    // The chain settings go on after the base has read its parameters, so that those of the
    // current layout hold.
    applySetup();
}

void GMatch10::resetGoal() {
    GPuzzleBoard::resetGoal();
    setObjectValue(setScore(0), 0);
}

void GMatch10::startGame() {
    m_isHelped = false;
    // From here on saves() compares against this player.
    m_player.follow(engine());
    GPuzzleBoard::startGame();
    setObjectValue(getParamObject("cntscore"), m_score);
}

void GMatch10::showAgain() {
    GPuzzleBoard::showAgain();
    setObjectValue(getParamObject("cntscore"), m_score);
}

void GMatch10::applySetup() {
    m_board.rules.chain.diagonal = m_setup.diagonal;
    m_board.rules.chain.takesEmpty = m_setup.takesEmpty;
}

void GMatch10::layOut(int columns, int rows, GVec2f cellSize) {
    // These parameters are read at layout only. A later change to them has no effect until the
    // next layout.
    m_setup = {.diagonal = getParamBool("diagMatch"),
               .takesEmpty = getParamBool("selEmpty"),
               .lowestNumber = getParamInt("minNum"),
               .gravity = static_cast<Gravity>(getParamInt("noDrop"))};
    applySetup();
    // Any value but 0 gives a hexagonal board.
    const Grid::Form form = getParamInt("fieldForm") != 0 ? Grid::Form::Hexagonal : Grid::Form::Square;
    m_board.layOut(Grid(columns, rows, cellSize, form));
    m_numbers = std::make_unique<EvenBag>(m_board, params(), random());
    fillHoles(false);
    m_board.placeStatics();
    setScore(0);
}

// Returns the counter object, so that the caller chooses how it shows the new value.
GObject* GMatch10::setScore(int value) {
    m_score = value;
    setParamInt("score", value);
    return getParamObject("cntscore");
}

void GMatch10::enterState(int code) {
    const auto entered = static_cast<State>(code);
    if (entered == State::ShowHint) {
        // The old hints must go first, because showMove does nothing while any are left.
        m_hints.clear();
        return showHint();
    }
    if (entered == State::Close || entered == State::End)
        m_hints.clear();
    // Nobody is to win the same game again.
    if (GOptions* options = entered == State::Close ? saves() : nullptr)
        forgetBoard(*options, id());
    // Without a refused token the state is not entered at all.
    if (entered == State::RemoveRefused && !hasRefusedToken())
        return;
    // The base may move on to another state at once, so is(State::Select) is asked again below.
    // The exchange clears the flag, so one call for help leads to one store there.
    GPuzzleBoard::enterState(code);
    if (entered == State::Spin)
        m_sounds.commit();
    else if (entered == State::Load && isLaidOut())
        actThenEnter([this] { load(); }, State::Move);
    else if (entered == State::Select && is(State::Select) && std::exchange(m_isHelped, false))
        store();
}

void GMatch10::timer(float dt) {
    // Hints stand still while the board is hidden, but the board's own timer runs on.
    if (visible)
        m_hints.advance(dt);
    GPuzzleBoard::timer(dt);
}

void GMatch10::clearCopies() {
    GPuzzleBoard::clearCopies();
    m_hints.clear();
}

void GMatch10::touch(int cell) {
    const Selection::Touch result = is(State::Select) ? m_selection.touch(cell) : Selection::Touch::Ignored;
    if (result == Selection::Touch::Ignored)
        return;
    // The first token chosen gives 0, the second 1.
    m_sounds.select(static_cast<int>(m_selection.chain().size()) - 1);
    m_hints.clear();
    if (result == Selection::Touch::RestartedOverSum)
        setStateObjects("nst_over");
}

void GMatch10::onCommitted(const Commit& commit) {
    m_isHelped = false;
    if (m_board.rules.decrement) {
        // The sum is formed in 64 bits, so that a high score stops at the limit instead of
        // wrapping.
        GObject* counter = setScore(saturated(std::int64_t{m_score} + commit.points));
        setScoreValue(counter, m_score);
    }
    setStateObjects("nst_good");
}

bool GMatch10::dropTokens() {
    if (m_setup.gravity == Gravity::None)
        return false;
    const bool dropped = GPuzzleBoard::dropTokens();
    // The slide stands before the other result on purpose: with "dropped ||" in front it would be
    // skipped whenever a token had fallen.
    return (m_setup.gravity != Gravity::Down && slideRight(m_board.grid)) || dropped;
}

void GMatch10::showMove(const Chain& move) {
    if (!m_hints.empty())
        return;
    for (const int cell : move)
        m_hints.spawnEffect(m_hint.object(), *this, m_space.anchor(m_board.grid[cell].home));
}

void GMatch10::saveBoard() {
    GPuzzleBoard::saveBoard();
    // Stores at once, and the flag set next has the board stored again when Select returns.
    store();
    m_isHelped = true;
}

void GMatch10::restoreScore(int former) {
    setScoreValue(setScore(former), former);
    // The end that this takes back has left no saved board.
    store();
}

void GMatch10::store() const {
    if (GOptions* options = saves())
        storeBoard(*options, id(), m_board, m_score, fightOf(*this, "listener"));
}

GOptions* GMatch10::saves() const {
    // After a change of player this gives null, so that the board of one is not stored or
    // forgotten for another.
    return m_player.hasChanged(engine()) ? nullptr : engine().options();
}

void GMatch10::load() {
    beginHelp();
    // The player is taken anew, since the saved board about to be read belongs to whoever plays
    // now.
    m_player.follow(engine());
    const GOptions* options = engine().options();
    const std::optional<int> saved =
        options ? loadBoard(*options, id(), m_board, fightOf(*this, "listener")) : std::nullopt;
    // With nothing saved, the freshly laid out board and its score stay.
    if (!saved)
        return;
    // The moves kept so far belong to the board that has just been replaced.
    forgetMoves();
    setObjectValue(setScore(*saved), *saved);
}

} // namespace tessarine::viewer
