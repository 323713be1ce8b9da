/*
 * Paints one level of the board in layers: grid, ground, tokens, then the hint's frames. The level
 * is held by reference and read afresh at each draw, while the geometry is a copy, so a new size
 * takes a new painter. Cell positions become pixels counted from the board's top left corner, and
 * draw() moves the origin there once for the layers it calls. timer() has to run for the token and
 * hint images to move on.
 */
#include "viewer/games/puzzles/dragbox/BoardPainter.h"

#include "viewer/widgets/basic/Look.h"

namespace tessarine::viewer::dragbox {
namespace {

constexpr IGColor kGridColour = IGColor::fromRgb(0xAAAAAA);
constexpr float kUpright = 90;

// Steps across plus steps down must make exactly 1: a diagonal cell gives 2 and the cell itself 0,
// so neither is a neighbour.
bool areNeighbours(GridPos one, GridPos other) {
    return std::abs(one.col - other.col) + std::abs(one.row - other.row) == 1;
}

} // namespace

BoardPainter::BoardPainter(const GObject& owner, const BoardGeometry& geometry, const Level& level)
    : m_geometry(geometry), m_level(level), m_tokens(owner, geometry, level.params.appearance), m_ground(owner.clip),
      m_pairFrame(owner.clip), m_cellFrame(owner.clip), m_showsGrid(owner.getParamBool("g", true)) {
    readLook(m_ground, owner, "cell_bg");
    readLook(m_pairFrame, owner, "border_hint");
    readLook(m_cellFrame, owner, "border_hint_box");
}

void BoardPainter::timer(float dt) {
    m_tokens.timer(dt);
    // The hint's frames stand still while no hint is shown; the tokens' clock runs on regardless.
    if (!m_level.hint.isShown())
        return;
    m_pairFrame.timer(dt);
    m_cellFrame.timer(dt);
}

float BoardPainter::opacity() const {
    // A time of zero or less counts as already over, which also avoids dividing by it. With an
    // appearTime of 0.5, a phaseTime of 0.2 gives 0.4.
    const auto progress = [this](float time) { return time > 0 ? std::min(m_level.phaseTime() / time, 1.0F) : 1; };
    switch (m_level.phase()) {
    case Phase::PreAppear:
    case Phase::PreAppearFast:
        return 0;
    case Phase::Appear:
        return progress(m_level.params.appearTime);
    case Phase::Disappear:
        return 1 - progress(m_level.params.disappearTime);
    default:
        return 1;
    }
}

GVec2f BoardPainter::centreOf(GridPos at) const {
    // Half a cell is rounded down to whole pixels: with cells 45 wide, column 2 has its centre at
    // 90 + 22 = 112.
    const GVec2f cell = m_geometry.cell;
    return {static_cast<float>(at.col) * cell.x + std::floor(cell.x / 2),
            static_cast<float>(at.row) * cell.y + std::floor(cell.y / 2)};
}

void BoardPainter::draw(IGRender& render, GridPos held) const {
    const DrawScope scope(render);
    render.translate(-m_geometry.pivot.x, -m_geometry.pivot.y);
    // Drawn before the alpha is changed, so the grid doesn't fade with the board.
    if (m_showsGrid)
        drawGrid(render);
    const float alpha = render.alpha();
    const bool dropsIn = m_level.phase() == Phase::Appear && m_level.params.appearance == Appearance::Drop;
    render.setAlpha(alpha * opacity());
    drawGround(render);
    // Tokens that drop in show themselves by moving, so they keep the full alpha while ground and
    // hint still fade in.
    render.setAlpha(dropsIn ? alpha : alpha * opacity());
    if (!m_level.frozen)
        drawTokens(render, held);
    render.setAlpha(alpha * opacity());
    drawHint(render);
}

void BoardPainter::drawGrid(IGRender& render) const {
    render.setRGB(kGridColour);
    render.setHighlight(kGridColour);
    render.drawStateRect(-1, -1, 2, 2);
    const auto x = [this](int col) { return static_cast<float>(col) * m_geometry.cell.x; };
    const auto y = [this](int row) { return static_cast<float>(row) * m_geometry.cell.y; };
    const Board& board = m_level.board;
    for (int row = 0; row < board.rows(); ++row)
        render.drawLine3D(0, y(row), 0, x(board.cols()), y(row), 0);
    for (int col = 0; col < board.cols(); ++col)
        render.drawLine3D(x(col), 0, 0, x(col), y(board.rows()), 0);
}

void BoardPainter::drawGround(IGRender& render) const {
    // The scale below divides by both sizes.
    if (m_ground.w() <= 0 || m_ground.h() <= 0)
        return;
    for (int index = 0; index < m_level.board.count(); ++index) {
        const GVec2f centre = centreOf(m_level.board.positionOf(index));
        const DrawScope scope(render);
        render.translate(centre.x, centre.y);
        render.scale(m_geometry.cell.x / m_ground.w(), m_geometry.cell.y / m_ground.h());
        m_ground.draw(render);
    }
}

void BoardPainter::drawTokens(IGRender& render, GridPos held) const {
    using State = GDragBoxCell::State;
    render.setHighlight(kBlack);
    const Board& board = m_level.board;
    // Resting tokens come first, then the pressed and rolling ones, which would otherwise pass
    // beneath cells of a higher index.
    for (const bool onTop : {false, true}) {
        for (int index = 0; index < board.count(); ++index) {
            const GridPos at = board.positionOf(index);
            const State state = board[at].state;
            if ((state == State::Pressed || state == State::Rolling || state == State::RollingBack) == onTop)
                m_tokens.drawCell(render, board, at, centreOf(at), at == held);
        }
    }
}

void BoardPainter::drawHint(IGRender& render) const {
    const Board& board = m_level.board;
    const GDragBoxHint& hint = m_level.hint;
    const auto single = [&](GridPos at) { drawFrame(render, m_cellFrame, centreOf(at)); };
    if (board.transit.awaitsPick && board.contains(hint.teleportCell))
        return single(hint.teleportCell);
    auto [first, second, third] = hint.currentStep();
    if (!hint.isShown() || !board.contains(first) || !board.contains(second))
        return;
    if (!board.contains(third))
        return drawFrames(render, first, second);
    if (board.transit.awaitsPick)
        return single(first);
    // The pair to be framed should be neighbours and include the third cell. With first (1,0),
    // second (0,0) and third (2,0), the second is two steps from the third and the first is one,
    // so they change places: one frame covers (1,0) and (2,0), and (0,0) gets its own.
    if (!areNeighbours(second, third) && areNeighbours(first, third))
        std::swap(first, second);
    drawFrames(render, second, third);
    single(first);
}

void BoardPainter::drawFrames(IGRender& render, GridPos one, GridPos other) const {
    if (!areNeighbours(one, other)) {
        drawFrame(render, m_cellFrame, centreOf(one));
        return drawFrame(render, m_cellFrame, centreOf(other));
    }
    GVec2f between = centreOf(one);
    const bool sideBySide = one.row == other.row;
    // The frame is centred on the border that the two cells share: for columns 2 and 3 with cells
    // 40 wide, x is 3 * 40 = 120.
    if (sideBySide)
        between.x = static_cast<float>(std::max(one.col, other.col)) * m_geometry.cell.x;
    else
        between.y = static_cast<float>(std::max(one.row, other.row)) * m_geometry.cell.y;
    drawFrame(render, m_pairFrame, between, sideBySide ? 0 : kUpright);
}

void BoardPainter::drawFrame(IGRender& render, const GClip& image, GVec2f centre, float angle) const {
    const DrawScope scope(render);
    render.translate(centre.x, centre.y);
    render.rotate(angle);
    render.scale(m_geometry.tokenScale.x, m_geometry.tokenScale.y);
    image.draw(render);
}

} // namespace tessarine::viewer::dragbox
