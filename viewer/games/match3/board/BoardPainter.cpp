/*
 * Draws a board in layers: links, edges, cells, tokens and last the tops of the locks. Each part
 * moves the origin to its cell or token and draws around that point, so the helpers for images,
 * squares and bars work in coordinates centred on the cell. Where an image is missing, most parts
 * fall back to plain shapes. The clips are shared by all cells, which is why the frame is set
 * right before a clip is drawn.
 */
#include "viewer/games/match3/board/BoardPainter.h"

#include "viewer/core/DrawScope.h"
#include "viewer/games/match3/rules/Points.h"
#include "viewer/media/render/IGRender.h"

namespace tessarine::viewer::match3 {
namespace {

/// In the order of `BoardPainter::Image`.
constexpr std::array<std::string_view, 9> kImageKeys{"token",    "cell",     "cursor",       "edge",   "nt_lock",
                                                     "nt_lock_", "nt_brick", "nt_chocolate", "nt_trap"};
/// For tokens without an image, by their number.
constexpr std::array<std::uint32_t, 10> kColours{0xFF0000, 0x00FF00, 0x0000FF, 0x00FFFF, 0xFF00FF,
                                                 0xFFFF00, 0xFFFFFF, 0xCCCCCC, 0x999999, 0x555555};
/// For obstacles without an image.
constexpr std::uint32_t kBrickColour = 0xA0522D;
constexpr std::uint32_t kChocolateColour = 0x4E2A12;
constexpr std::uint32_t kLockColour = 0x708090;
constexpr IGColor kLinkColour = IGColor::fromRgb(0xAAAAAA);

/// Draws around a point while it lives.
class At {
public:
    // The matrix pushed here is popped by the destructor, so an early return from a drawing method
    // leaves the renderer as it was.
    At(IGRender& render, GVec2f point) : m_render(render) {
        render.pushMatrix();
        render.translate(point.x, point.y);
    }
    ~At() { m_render.popMatrix(); }
    At(const At&) = delete;
    At& operator=(const At&) = delete;

private:
    IGRender& m_render;
};

void drawScaled(IGRender& render, const GClip& clip, float scale) {
    if (scale == 1)
        return clip.draw(render);
    const At own(render, {});
    render.scale(scale, scale);
    clip.draw(render);
}

} // namespace

BoardPainter::BoardPainter(IGResImg& images, const Board& board, const TokenLooks& looks, const Style& style)
    : m_board(board), m_looks(looks), m_style(style), m_clips(kImageKeys.size(), GClip(images)) {}

void BoardPainter::read(const GData& params) {
    // The keys stand in the order of the enum, so the index serves both. From `Edge` on the images
    // belong to jewel boards. Elsewhere they are set to no image, and locks and obstacles get
    // their plain shapes.
    for (std::size_t image = 0; image < kImageKeys.size(); ++image)
        m_clips[image].setRes(image < Edge || m_style.jewels ? params.getInt(kImageKeys[image], kNoId) : kNoId);
    m_drawsLinks = !m_style.showsChain && params.getBool("g", true);
    m_fitsCells = params.getBool("fit");
}

void BoardPainter::addImages(const GData& params, ResourceLists& lists) {
    for (const std::string_view key : kImageKeys)
        lists.addImage(params, key);
}

// Works on each axis by itself: a cell image of 40 by 60 and a token image of 50 by 40 give 50 by
// 60. Without a cell image the fallback takes its place in the comparison.
GVec2f BoardPainter::sizeOfImages(GVec2f fallback) const {
    GVec2f size = fallback;
    if (const GClip& cell = m_clips[CellImage]; cell.hasImage())
        size = {cell.w(), cell.h()};
    if (const GClip& token = m_clips[TokenImage]; token.hasImage())
        size = {std::max(size.x, token.w()), std::max(size.y, token.h())};
    return size;
}

float BoardPainter::fitOf(GVec2f size) const {
    const GVec2f cell = m_board.grid.cellSize();
    // The smaller ratio keeps the proportions: an image of 50 by 80 in a cell of 40 by 40 gets
    // min(0.8, 0.5) = 0.5. A size of zero, as from a board without images, leaves the scale at 1
    // instead of dividing by it.
    return size.x > 0 && size.y > 0 ? std::min(cell.x / size.x, cell.y / size.y) : 1;
}

void BoardPainter::drawImage(IGRender& render, const GClip& clip) const {
    drawScaled(render, clip, m_fitsCells ? fitOf(sizeOfImages({})) : 1);
}

void BoardPainter::drawFrame(IGRender& render, GClip& clip, int frame) const {
    clip.setFrame(frame);
    drawImage(render, clip);
}

void BoardPainter::advance(float dt) {
    // The cursor is animated for the chain style alone.
    if (m_style.showsChain)
        m_clips[Cursor].timer(dt);
}

void BoardPainter::draw(IGRender& render, const Chain& chain, bool outlinesMoves) {
    const Grid& grid = m_board.grid;
    if (m_drawsLinks)
        drawLinks(render);
    if (m_clips[Edge].hasImage())
        drawEdges(render);
    for (const Cell& cell : grid) {
        if (cell.kind != CellKind::Plain || m_clips[CellImage].hasImage())
            drawCell(render, cell);
    }
    for (int cell = 0; cell < grid.size(); ++cell)
        drawToken(render, cell, chain, outlinesMoves);
    // The tops of the locks need a pass of their own after all tokens. Drawn with their cells,
    // they would be covered by the tokens.
    for (const Cell& cell : grid) {
        if (cell.kind == CellKind::Lock) {
            const At home(render, cell.home);
            if (m_clips[Lock].hasImage() || m_clips[LockTop].hasImage())
                drawImage(render, m_clips[LockTop]);
            else
                drawBars(render);
        }
    }
}

void BoardPainter::drawLinks(IGRender& render) const {
    render.setHighlight(kLinkColour);
    for (const Cell& cell : m_board.grid) {
        for (const int link : cell.links) {
            if (link == kNoCell)
                continue;
            const GVec2f other = m_board.grid[link].home;
            render.drawLine3D(cell.home.x, cell.home.y, 0, other.x, other.y, 0);
        }
    }
}

void BoardPainter::drawEdges(IGRender& render) {
    for (const Cell& cell : m_board.grid) {
        const At home(render, cell.home);
        for (int slot = 0; slot < m_board.grid.slotCount() && !cell.isBlocked(); ++slot) {
            // The slot is also the frame, so the edge image needs one frame for each direction in
            // which a neighbour can be absent. Blocked cells get no edge.
            if (cell.links[slot] == kNoCell)
                drawFrame(render, m_clips[Edge], slot);
        }
    }
}

void BoardPainter::drawCell(IGRender& render, const Cell& cell) {
    // Jewel boards cut the fraction off the cell's place, so 12.7 is drawn at 12. Tokens do not
    // take part in this.
    const At home(render, m_style.jewels ? GVec2f{std::trunc(cell.home.x), std::trunc(cell.home.y)} : cell.home);
    switch (cell.kind) {
    case CellKind::Plain:
        return drawLayer(render, cell);
    case CellKind::Lock:
        // The lower part of the lock, under the token. The top follows at the end of `draw`.
        return drawImage(render, m_clips[Lock]);
    case CellKind::Brick:
        return drawObstacle(render, m_clips[Brick], kBrickColour);
    case CellKind::Chocolate:
        return drawObstacle(render, m_clips[Chocolate], kChocolateColour);
    case CellKind::Gap:
        break;
    }
}

void BoardPainter::drawSquare(IGRender& render, std::uint32_t colour) const {
    render.setRGB(IGColor::fromRgb(colour));
    const GVec2f size = m_board.grid.cellSize();
    render.drawStateRect(-size.x / 2, -size.y / 2, size.x, size.y);
    drawOutline(render, kBlack);
}

void BoardPainter::drawOutline(IGRender& render, IGColor colour) const {
    const GVec2f size = m_board.grid.cellSize();
    render.setHighlight(colour);
    render.drawRectFrame(-size.x / 2, -size.y / 2, size.x, size.y);
}

void BoardPainter::drawBars(IGRender& render) const {
    constexpr float kWidth = 0.1F;
    const GVec2f size = m_board.grid.cellSize();
    render.setRGB(IGColor::fromRgb(kLockColour));
    // The bars start at -0.3, -0.05 and 0.2 of the width and are 0.1 wide, which puts them evenly
    // about the centre of the cell.
    for (const float place : {-0.3F, -kWidth / 2, 0.2F})
        render.drawStateRect(place * size.x, -size.y / 2, kWidth * size.x, size.y);
}

void BoardPainter::drawObstacle(IGRender& render, const GClip& clip, std::uint32_t colour) const {
    clip.hasImage() ? drawImage(render, clip) : drawSquare(render, colour);
}

void BoardPainter::drawLayer(IGRender& render, const Cell& cell) {
    constexpr float kEdgeOn = 0.5F;
    // Jewel boards count the other way: with 3 layers in the rules, a cell at layer 3 shows frame
    // 0 and one at layer 1 shows frame 2. The 64-bit difference cannot overflow before it is
    // saturated.
    const auto frameOf = [&](std::int64_t layer) {
        return saturated(m_style.jewels ? m_board.rules.layers - layer : layer);
    };
    GClip& clip = m_clips[CellImage];
    const int frame = frameOf(cell.layer);
    // A frame below 0 draws nothing, which on a jewel board means more layers than the rules have.
    // One past the end does so too, unless the style repeats the last.
    if (frame < 0 || (frame >= clip.getFrameCount() && !m_style.repeatsLastCellFrame))
        return;
    // The old layer folds away, then the new one unfolds.
    if (cell.flip >= 0)
        render.scale(1, std::abs(cell.flip - kEdgeOn) / kEdgeOn);
    // During the first half of a flip the cell already holds its new layer, so the old picture is
    // that of the layer before. The height goes from 1 at flip 0 through 0.5 at 0.25 to 0 at 0.5,
    // and grows back after that. A negative flip means that none is running.
    drawFrame(render, clip, cell.flip >= 0 && cell.flip < kEdgeOn ? frameOf(std::int64_t{cell.layer} - 1) : frame);
}

void BoardPainter::drawToken(IGRender& render, int cell, const Chain& chain, bool outlinesMoves) {
    const Token& token = m_board.token(cell);
    // An empty cell that is selected still has to show its cursor, and does so at its home.
    if (!token.exists() && !token.selected)
        return;
    const At place(render, token.exists() ? token.position : m_board.grid[cell].home);
    if (token.angle != 0)
        render.rotate(token.angle);
    if (token.scale != 1)
        render.scale(token.scale, token.scale);
    // The chain's cursor lies under the face, the ordinary one on top of it. Both come after the
    // token's turn and scale and so follow them.
    if (token.selected && m_style.showsChain)
        drawPointingCursor(render, cell, chain);
    if (token.exists())
        drawFace(render, token, outlinesMoves);
    if (token.selected && !m_style.showsChain)
        drawImage(render, m_clips[Cursor]);
}

void BoardPainter::drawFace(IGRender& render, const Token& token, bool outlinesMoves) {
    const auto lighten = [&](const auto& drawClip) {
        const DrawScope scope(render);
        render.setAlphaMode(AlphaMode::Add);
        drawClip();
    };
    // A token with a look of its own is fitted by its own image and not by the common scale. It
    // returns before the debug outline.
    if (const TokenLooks::Clips* own = m_looks.clipsOf(token)) {
        const float scale = m_fitsCells ? fitOf({own->image.w(), own->image.h()}) : 1;
        drawScaled(render, own->underlay, scale);
        drawScaled(render, own->image, scale);
        if (own->overlay.hasImage())
            lighten([&] { drawScaled(render, own->overlay, scale); });
        return;
    }

    const Rules& rules = m_board.rules;
    const bool isTrap = m_style.jewels && rules.isTrap(token.number);
    if (isTrap && m_clips[Trap].hasImage())
        return drawImage(render, m_clips[Trap]);
    GClip& tokens = m_clips[TokenImage];
    const int plainFrame = token.number % rules.numbers;
    // The image holds one block of frames for each type: with 5 numbers, type 2 and number 3 give
    // frame 2 * 5 + 3 = 13. A negative type counts as 0, and types beyond the rules wrap round.
    const int frame = std::max(token.type, 0) % rules.types * rules.numbers + plainFrame;
    // Whatever is no ordinary jewel must not look like one.
    const bool isLighter = m_style.jewels && plainFrame < tokens.getFrameCount() &&
                           (frame >= tokens.getFrameCount() || token.number >= rules.numbers);
    if (!isTrap && (isLighter || frame < tokens.getFrameCount())) {
        drawFrame(render, tokens, isLighter ? plainFrame : frame);
        if (isLighter)
            lighten([&] { drawImage(render, tokens); });
        if (outlinesMoves && token.hasMove)
            drawOutline(render, kWhite);
    } else {
        // Reached by a trap without an image and by tokens for which the image has no frame.
        drawSquare(render, kColours[token.number % kColours.size()]);
    }
}

void BoardPainter::drawPointingCursor(IGRender& render, int cell, const Chain& chain) const {
    // Keeps the turn below to the cursor, as the face is drawn after it with the token's own
    // matrix.
    const At token(render, {});
    // Points at the next cell of the chain. The last cell, or one outside the chain, keeps the
    // cursor unturned. A next cell straight along positive y gives 90 degrees.
    if (auto next = std::ranges::find(chain, cell); next != chain.end() && ++next != chain.end()) {
        const GVec2f way = m_board.grid[*next].home - m_board.grid[cell].home;
        render.rotate(std::atan2(way.y, way.x) / kRadiansPerDegree);
    }
    drawImage(render, m_clips[Cursor]);
}

} // namespace tessarine::viewer::match3
