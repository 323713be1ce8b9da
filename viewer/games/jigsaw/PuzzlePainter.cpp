/*
 * Paints the puzzle for its current state, from the margins up through the resting pieces and the
 * lifted ones to the grid. `draw` picks the layers; `drawCells` leaves out the source and target
 * of the shared `PuzzlePlay`, which the drawing of play, moves and turns then puts on top. Pieces
 * pass through `drawCell`, which cuts them from the picture by their home slot and places them by
 * a centre and an angle. Nothing here changes the play: movement comes from its progress and the
 * lifted centres.
 */
#include "viewer/games/jigsaw/PuzzlePainter.h"

#include "viewer/widgets/basic/Look.h"

namespace tessarine::viewer::jigsaw {
namespace {

using enum PuzzleState;

GVec2f pivotOf(const GClip& image) {
    return {image.getDx(), image.getDy()};
}

} // namespace

PuzzleImages::PuzzleImages(const GData& params, IGResImg& images)
    : mask(images), frame(images), selection(images), neighbour(images) {
    mask.setRes(params.getInt("msk", kNoId));
    frame.setRes(params.getInt("fr", kNoId));
    selection.setRes(params.getInt("fra", kNoId));
    neighbour.setRes(params.getInt("frn", kNoId));
}

void PuzzlePainter::draw(PuzzleState state, float mixAlpha) const {
    const DrawScope scope(m_render);
    // From here on coordinates are the picture's pixels, as in `PuzzleGeometry`, with the
    // picture's corner at 0.
    m_render.translate(-m_picture.getDx(), -m_picture.getDy());
    if (state != Open)
        drawMargins();
    switch (state) {
    case Start:
        return drawCells();
    case Mix:
        // The whole picture stays beneath while the pieces appear over it: at progress 0.5 and a
        // `mixAlpha` of 0.8 their opacity is 0.4.
        drawPart({0, 0, m_picture.w(), m_picture.h()}, {});
        return drawCells(m_play.progress * mixAlpha);
    case AwaitSource:
    case Drag:
    case AwaitTarget:
    case Return:
        return drawPlay(state);
    case Turn:
    case FadeTurn:
        return drawTurn(state);
    case Move:
    case FadeMove:
        return drawMove(state);
    case HintIn:
    case HintHold:
    case HintOut:
        drawCells();
        drawGrid();
        // At progress 0.25 the picture has an opacity of 0.25 on its way in and of 0.75 on its way
        // out.
        return drawPicture(state == HintIn ? m_play.progress : (state == HintOut ? 1 - m_play.progress : 1));
    default:
        drawPicture();
    }
}

void PuzzlePainter::drawPlay(PuzzleState state) const {
    drawCells();
    if (m_play.source) {
        // Drawn after the resting pieces, so that a dragged piece passes over them.
        drawLifted(*m_play.source, m_play.source->centre, state == AwaitTarget ? m_settings.selectedAlpha : 1);
        if (m_settings.neighboursOnly)
            drawNeighbourMarks();
    }
    drawGrid();
}

void PuzzlePainter::drawMove(PuzzleState state) const {
    drawCells();
    if (state == Move)
        drawGrid();
    if (!m_play.source || !m_play.target)
        return;
    // The source comes second and so lies on top where the two cross.
    drawLifted(*m_play.target, m_play.target->centre);
    drawLifted(*m_play.source, m_play.source->centre);
    if (state == FadeMove) {
        // Each piece fades in over the other, which keeps its full opacity below. Fading both at
        // once would let the background show through.
        drawLifted(*m_play.target, m_play.source->centre, m_play.progress);
        drawLifted(*m_play.source, m_play.target->centre, m_play.progress);
        drawGrid();
    }
}

void PuzzlePainter::drawTurn(PuzzleState state) const {
    drawCells();
    if (!m_play.source)
        return;
    const Piece& piece = m_play.board.pieces[m_play.source->slot];
    const GVec2f centre = m_play.source->centre;
    // The board already has the new step. Going from step 3 to 0 of four, this gives -90 and not
    // 270, so the piece turns on by a quarter instead of three quarters back.
    const float from = m_play.board.angleOf(piece.step - 1);
    const float to = m_play.board.angleOf(piece.step);
    if (state == Turn) {
        drawGrid();
        return drawCell(piece, centre, std::lerp(from, to, m_play.progress), true);
    }
    drawCell(piece, centre, from, true);
    drawCell(piece, centre, to, true, m_play.progress);
    drawGrid();
}

void PuzzlePainter::drawMargins() const {
    const GRectf board = m_play.geometry.board();
    // Left and right take the full height, top and bottom only the board's width, so no corner is
    // painted twice. A picture 800 wide in 3 columns has cells of 266 and a board of 798, which
    // leaves a margin of 1 on either side.
    const GRectf margins[] = {{0, 0, board.x, m_picture.h()},
                              {board.right(), 0, m_picture.w() - board.right(), m_picture.h()},
                              {board.x, 0, board.w, board.y},
                              {board.x, board.bottom(), board.w, m_picture.h() - board.bottom()}};
    for (const GRectf margin : margins)
        drawPart(margin, {margin.x, margin.y});
}

void PuzzlePainter::drawPicture(float alpha) const {
    const DrawScope scope(m_render);
    // Multiplied, not set, so that an opacity already in force on the renderer still counts.
    m_render.setAlpha(m_render.alpha() * alpha);
    drawAt(m_render, m_picture, pivotOf(m_picture));
}

/// A part of the picture, and over it the same part of the mask.
void PuzzlePainter::drawPart(GRectf part, GVec2f corner) const {
    for (const GClip* image : {&m_picture, &m_images.mask}) {
        // Margins are empty where the board reaches the picture's edge, and a puzzle may have no
        // mask.
        if (!image->hasImage() || part.w <= 0 || part.h <= 0)
            continue;
        const DrawScope scope(m_render);
        if (image == &m_images.mask)
            m_render.setAlphaMode(AlphaMode::Blend);
        m_render.translate(corner.x + image->getDx(), corner.y + image->getDy());
        image->drawEx(m_render, part, {});
    }
}

void PuzzlePainter::drawStretched(const GClip& image, GRectf area) const {
    // The sizes are divisors below, so an image without extent has to be turned away first.
    if (image.w() <= 0 || image.h() <= 0)
        return;
    const DrawScope scope(m_render);
    m_render.translate(area.x, area.y);
    // An image 50 wide over a cell 100 wide is scaled by 2; the two axes are independent, so its
    // proportions may change.
    m_render.scale(area.w / image.w(), area.h / image.h());
    drawAt(m_render, image, pivotOf(image));
}

void PuzzlePainter::drawCell(const Piece& piece, GVec2f centre, float angle, bool framed, float alpha) const {
    // The hole stays empty until the board is solved; then its piece is drawn too and completes
    // the picture.
    if (m_play.board.isHole(piece) && !m_play.board.isSolved())
        return;
    const GRectf part = m_play.geometry.rectOf(piece.home);
    // The centre becomes the origin before the rotation, so a piece turns about its middle. One of
    // 100 by 80 has its corner at (-50, -40).
    const GVec2f corner{-part.w / 2, -part.h / 2};
    const DrawScope scope(m_render);
    m_render.setAlpha(m_render.alpha() * alpha);
    m_render.translate(centre.x, centre.y);
    m_render.rotate(angle);
    drawPart(part, corner);
    if (framed)
        drawStretched(m_images.frame, {corner.x, corner.y, part.w, part.h});
}

void PuzzlePainter::drawLifted(const Lifted& lifted, GVec2f centre, float alpha) const {
    const Piece& piece = m_play.board.pieces[lifted.slot];
    drawCell(piece, centre, m_play.board.angleOf(piece.step), true, alpha);
}

/// All but the lifted ones.
void PuzzlePainter::drawCells(float alpha) const {
    const PuzzleBoard& board = m_play.board;
    for (const GridPos slot : board.pieces.positions()) {
        if ((m_play.source && m_play.source->slot == slot) || (m_play.target && m_play.target->slot == slot))
            continue;
        const Piece& piece = board.pieces[slot];
        // A resting piece loses its frame once it is home, even if it still has to be turned.
        drawCell(piece, m_play.geometry.centreOf(slot), board.angleOf(piece.step), !board.isHome(slot), alpha);
    }
}

// Needs a source, which `drawPlay` checks before calling.
void PuzzlePainter::drawNeighbourMarks() const {
    drawStretched(m_images.selection, m_play.geometry.rectOf(m_play.source->slot));
    for (const GridPos step : {kStepUp, kStepRight, kStepDown, kStepLeft}) {
        if (const GridPos slot = m_play.source->slot + step; m_play.board.pieces.contains(slot))
            drawStretched(m_images.neighbour, m_play.geometry.rectOf(slot));
    }
}

void PuzzlePainter::drawGrid() const {
    // Frames already set the pieces apart, so with a frame image only sliding puzzles get lines as
    // well.
    if (!m_settings.showsGrid || m_play.board.isSolved() || (m_images.frame.hasImage() && !m_settings.slides))
        return;
    const GRectf board = m_play.geometry.board();
    m_render.setHighlight(kBlack);
    // One line more than there are rows: with 3 rows, row 3 lies just past the board and its top
    // is the lower edge.
    for (int row = 0; row <= m_play.board.pieces.rows(); ++row) {
        const float y = m_play.geometry.rectOf({0, row}).y;
        m_render.drawLine3D(board.x, y, 0, board.right(), y, 0);
    }
    for (int col = 0; col <= m_play.board.pieces.cols(); ++col) {
        const float x = m_play.geometry.rectOf({col, 0}).x;
        m_render.drawLine3D(x, board.y, 0, x, board.bottom(), 0);
    }
}

} // namespace tessarine::viewer::jigsaw
