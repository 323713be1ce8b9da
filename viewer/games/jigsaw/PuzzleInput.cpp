/*
 * Turns presses, drags and releases into the state that the puzzle should enter next, if any.
 * `press`, `drag` and `release` note the chosen pieces as source and target in the shared
 * `PuzzlePlay`, and the state passed in decides what a slot means. An exchange is only prepared
 * here, without swapping anything on the board, whereas a turn changes the board at once. Sliding
 * puzzles and those of neighbours act on the press, the others on the release.
 */
#include "viewer/games/jigsaw/PuzzleInput.h"

namespace tessarine::viewer::jigsaw {

using enum PuzzleState;

PuzzleInput::Reaction PuzzleInput::press(PuzzleState state, GVec2f point, bool mayDrag) {
    m_pressed = true;
    // One that was solved before this visit stays whole. During the intro a press begins the game.
    if (state == AwaitSource && m_play.board.isSolved())
        return {};
    const GridPos slot = m_play.geometry.slotAt(point);
    if (m_settings.slides)
        return choose(state, slot);
    if (m_settings.neighboursOnly)
        return pressNeighbour(state, slot);
    // The piece is merely held for now: `drag` may take it along, or `release` chooses it where it
    // lies.
    if (state == AwaitSource && mayDrag && !m_play.board.isPlaced(slot)) {
        m_play.source = m_play.lift(slot);
        m_holding = true;
        m_pressPoint = point;
    }
    return {};
}

PuzzleInput::Reaction PuzzleInput::pressNeighbour(PuzzleState state, GridPos slot) {
    if (state != AwaitSource && state != AwaitTarget)
        return {};
    const GridPos way = m_play.source ? slot - m_play.source->slot : GridPos();
    // Without a source the way is (0, 0) and its sum 0. From slot (2, 1) to (2, 2) the sum is 1,
    // but a diagonal gives 2 and selects the new slot instead.
    if (state == AwaitTarget && std::abs(way.col) + std::abs(way.row) == 1) {
        m_play.target = m_play.lift(slot);
        return {Move};
    }
    m_play.source = m_play.lift(slot);
    return {AwaitTarget};
}

std::optional<PuzzleInput::Reaction> PuzzleInput::drag(PuzzleState state, GVec2f point) {
    if (!m_holding || !m_play.source || (state != AwaitSource && state != Drag))
        return std::nullopt;
    const GVec2f way = point - m_pressPoint;
    // A way of 6 and 3 pixels adds up to 9 and is still a press, while 6 and 4 begin a drag. Once
    // dragging, the piece may come back closer than that.
    if (state == AwaitSource && std::abs(way.x) + std::abs(way.y) < kDragDistance)
        return Reaction();
    // Adding the way to the slot's centre, not taking the pointer itself, keeps the piece from
    // jumping to the pointer.
    m_play.source->centre = m_play.geometry.keepOnBoard(m_play.geometry.centreOf(m_play.source->slot) + way);
    return Reaction{Drag};
}

PuzzleInput::Reaction PuzzleInput::release(PuzzleState state, GVec2f point) {
    letGo();
    // There the press has moved the piece, and whoever drags it to the hole would send it back.
    return m_settings.slides ? Reaction() : choose(state, m_play.geometry.slotAt(point));
}

PuzzleInput::Reaction PuzzleInput::choose(PuzzleState state, GridPos slot) {
    if (state == Open || state == Start)
        return {Mix};
    if (state == Drag && m_play.source)
        return drop(slot);
    // A placed piece can't be chosen, except in a sliding puzzle, where it may have to make way.
    if (m_settings.neighboursOnly || (m_play.board.isPlaced(slot) && !m_settings.slides))
        return {};
    if (state == AwaitSource)
        return chooseSource(slot);
    return state == AwaitTarget && m_play.source ? chooseTarget(slot) : Reaction();
}

PuzzleInput::Reaction PuzzleInput::chooseSource(GridPos slot) {
    m_play.source = m_play.lift(slot);
    if (!m_settings.slides)
        return {movesPieces() ? AwaitTarget : turnSource(), true};
    const std::optional<GridPos> hole = m_play.board.findEmptyNeighbour(slot);
    if (hole)
        m_play.target = m_play.lift(*hole);
    return {hole ? Move : AwaitSource, true};
}

PuzzleInput::Reaction PuzzleInput::chooseTarget(GridPos slot) {
    // Choosing the same piece twice turns it, or drops the selection if pieces can't turn.
    if (slot == m_play.source->slot)
        return {m_play.board.rots() > 0 ? turnSource() : AwaitSource, true};
    m_play.target = m_play.lift(slot);
    return {m_settings.fadesSwaps ? FadeMove : Move, true};
}

PuzzleInput::Reaction PuzzleInput::drop(GridPos slot) {
    // In the game of turning alone, a piece that left its slot could only be dragged back.
    if (m_play.board.isPlaced(slot) || slot == m_play.source->slot || !movesPieces())
        return {Return};
    m_play.target = m_play.lift(slot);
    return {Move};
}

PuzzleState PuzzleInput::turnSource() {
    // The board holds the new step before the turn is shown, so `PuzzlePainter::drawTurn` starts
    // one step back.
    m_play.board.rotateStep(m_play.source->slot);
    return m_settings.fadesTurns ? FadeTurn : Turn;
}

} // namespace tessarine::viewer::jigsaw
