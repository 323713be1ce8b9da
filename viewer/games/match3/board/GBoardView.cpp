/*
 * Ties a board's model to its place in the scene: pointer positions become cells, queued effects
 * become sounds and visuals, and the cells are painted. Each visible tick passes through the base
 * object, the effects and the painter before the derived class's `step` changes the board. Drawing
 * and hit testing share the origin of `m_space`, so they must change together.
 */
#include "viewer/games/match3/board/GBoardView.h"

#include "viewer/core/DrawScope.h"
#include "viewer/core/Engine.h"
#include "viewer/media/render/IGRender.h"

namespace tessarine::viewer::match3 {
namespace {

constexpr GVec2f kUsualCellSize{64, 64};
constexpr float kLargestCell = 100'000;

} // namespace

// Members are built in the order of their declaration, so `m_board` and `m_looks` must stay
// declared before those that take them. `style` is kept by reference and has to outlive the board.
GBoardView::GBoardView(Engine& engine, GDataPtr params, const Variant& variant, const Style& style)
    : GObject(engine, std::move(params)), m_style(style), m_board(variant), m_space(*this, m_board.grid, style.centred),
      m_looks(engine.images, style), m_sounds(engine, style), m_painter(engine.images, m_board, m_looks, style) {}

void GBoardView::readParams() {
    m_looks.read(params());
    m_painter.read(params());
    m_effects.read(params());
    m_sounds.read(params());
}

void GBoardView::getResources(ResourceLists& lists) {
    GObject::getResources(lists);
    BoardPainter::addImages(params(), lists);
    TokenLooks::addImages(params(), lists);
}

GVec2f GBoardView::cellSize(int columns, int rows) const {
    GVec2f size{w / static_cast<float>(columns), h / static_cast<float>(rows)};
    if (getParamBool("autosize"))
        size = m_painter.sizeOfImages(size);
    // If either side is below 1 or not a number, both are replaced: 640 by 0 over 8 columns gives
    // 80 by 0, hence 64 by 64.
    return size.x >= 1 && size.y >= 1 ? GVec2f{std::min(size.x, kLargestCell), std::min(size.y, kLargestCell)}
                                      : kUsualCellSize;
}

int GBoardView::cellUnder(GVec2f local) const {
    return m_board.grid.cellAt(local + m_space.origin(), 2 * m_board.grid.pitch());
}

int GBoardView::cellPressedAt(GVec2f local) const {
    const Grid& grid = m_board.grid;
    const int cell = cellUnder(local);
    if (cell == kNoCell || grid[cell].kind == CellKind::Gap)
        return kNoCell;
    // Measured from the cell's home: with a pitch of 64, 32 aside on either axis still counts, 33
    // does not.
    const GVec2f aside = local + m_space.origin() - grid[cell].home;
    return std::max(std::abs(aside.x), std::abs(aside.y)) <= grid.pitch() / 2 ? cell : kNoCell;
}

void GBoardView::sayToAll(Broadcast message) {
    if (message == Broadcast::Leave)
        clearCopies();
    GObject::sayToAll(message);
}

void GBoardView::timer(float dt) {
    if (!visible)
        return;
    GObject::timer(dt);
    showEffects();
    m_effects.advance(dt);
    m_painter.advance(dt);
    // The calls above may have destroyed the object or left it without a grid.
    if (isLaidOut() && !isDestroyed())
        step(dt);
    // After the step, so that a new token is never drawn in the look of the one before it.
    m_looks.advance(m_board.grid, dt);
}

void GBoardView::showEffects() {
    for (const Effect& effect : m_board.effects.take()) {
        if (effect.kind != Effect::Kind::CellChange)
            m_sounds.remove(effect.ownNumber);
        m_effects.show(effect, m_style.jewels ? m_looks.of(effect.number) : nullptr);
    }
}

void GBoardView::draw(IGRender& render) {
    if (!visible || !isShown())
        return;
    const DrawScope outer(render);
    render.translate(m_space.pivot().x, m_space.pivot().y);
    const DrawScope own(render, *this);
    {
        const DrawScope cells(render);
        const GVec2f origin = m_space.origin();
        // Undoes the origin that `cellUnder` adds; the overlay is drawn outside this shift.
        render.translate(-origin.x, -origin.y);
        m_painter.draw(render, m_selection.chain(), m_style.jewels && engine().showFrames);
    }
    render.setColor(kWhite);
    drawOverlay(render);
    GObject::draw(render);
}

} // namespace tessarine::viewer::match3
