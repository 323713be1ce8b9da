/*
 * Draws the content of one cell at a time: the token, then the cursor if it is selected, then the
 * deletion image if it is fading. drawCell() works out place, size and alpha from the cell's
 * state, and the other methods choose image and frame. Looping token images share m_clock, so they
 * run in step, while deletions follow the cell's own stateTime. Board and transit are handed in at
 * each call and not kept.
 */
#include "viewer/games/puzzles/dragbox/TokenPainter.h"

#include "viewer/widgets/basic/Look.h"

namespace tessarine::viewer::dragbox {
namespace {

using State = GDragBoxCell::State;

/// By a token's colour, for a board without images.
constexpr std::uint32_t kFallbackColours[] = {0x00FFFF, 0xFF00FF, 0xFFFF00, 0xFF0000, 0x00FF00, 0x0000FF,
                                              0x000000, 0x777777, 0xFFFFFF, 0xFFFFFF, 0xFFFFFF, 0x000000};
constexpr float kTravellerScale = 0.8F;
/// How much sooner than the row above it a row arrives from the top.
constexpr float kHeadStartPerRow = 0.25F;

GClip look(const GObject& owner, std::string_view key, int fallback = kNoId) {
    GClip image = owner.clip;
    readLook(image, owner, key, fallback);
    return image;
}

// Gives the index into m_letters and m_letterDeletions, where Rock is 0. Meant for tokens of
// kLetterColour alone: a kind before Rock would wrap round to a huge index.
std::size_t letterOf(Token token) {
    return static_cast<std::size_t>(token.kind) - static_cast<std::size_t>(Kind::Rock);
}

int framesPassed(const GClip& image, double time) {
    // An image without a frame time stays at its first frame, and nothing is divided by zero. At
    // 0.1 a frame, 0.25 gives 2.
    return image.frameTime > 0 ? truncateToInt(time / image.frameTime) : 0;
}

} // namespace

TokenPainter::TokenPainter(const GObject& owner, const BoardGeometry& geometry, Appearance appearance)
    : m_geometry(geometry), m_appearance(appearance), m_boxes(look(owner, "token")),
      m_teleport(look(owner, "token_tele_c")), m_teleportTarget(look(owner, "token_tele_t")),
      m_cursor(look(owner, "cursor")), m_deletion(look(owner, "token_del")),
      m_framesPerColour(owner.getParamInt("token_count", 1)), m_deletionFrames(owner.getParamInt("token_del_c")),
      m_sharesDeletion(owner.getParamInt("token_del_sh") != 0), m_crops(owner.getParamBool("use_range")),
      m_selectedAlpha(owner.getParamFloat("sel_al", 1)) {
    for (const std::string key : {"token_a", "token_b", "token_c", "token_d"}) {
        m_letters.push_back(look(owner, key));
        // A letter without a deletion image of its own falls back to the common one;
        // drawDeletion() recognises this by the equal res().
        m_letterDeletions.push_back(look(owner, key + "_del", m_deletion.res()));
    }
}

void TokenPainter::drawCell(IGRender& render, const Board& board, GridPos at, GVec2f centre, bool selected) const {
    const GDragBoxCell& cell = board[at];
    if (cell.token.isEmpty())
        return;
    centre = centre + GVec2f{std::round(cell.offset.x), std::round(cell.offset.y)};
    // Taken before the drop changes centre.y, so the crop is that of the token's place in its slot
    // and not of its way there.
    const Crop crop = m_crops ? cropAt(centre) : Crop{};
    const float share = cell.appearPercent / GDragBoxCell::kWhole;
    const bool comesFromTop = cell.state == State::Growing && m_appearance != Appearance::GrowInPlace;
    // The height grows from 0, the board's top, to the token's own. Row 0 has the factor 1 and
    // arrives at a share of 1; row 4 has 4 * 0.25 + 1 = 2 and arrives at 0.5. The clamp keeps it
    // there afterwards.
    if (comesFromTop)
        centre.y *= std::clamp((static_cast<float>(at.row) * kHeadStartPerRow + 1) * share, 0.0F, 1.0F);
    const GVec2f scale = m_geometry.tokenScale * (comesFromTop || cell.state == State::Fading ? 1 : share);

    const DrawScope scope(render);
    render.translate(centre.x, centre.y);
    render.scale(scale.x, scale.y);
    if (cell.state != State::InTeleport) {
        // This inner scope ends the fading, and the smaller scale set by drawTeleport(), before
        // cursor and deletion are drawn.
        const DrawScope faded(render);
        if (selected || cell.state == State::Fading)
            render.setAlpha(render.alpha() * m_selectedAlpha * share);
        if (cell.token.kind == Kind::Teleport)
            drawTeleport(render, cell, board.transit, crop);
        else
            drawToken(render, cell.token, cell.token.colour, crop);
    }
    if (selected)
        m_cursor.draw(render);
    if (cell.state == State::Fading && cell.stateTime > cell.fadeDelay)
        drawDeletion(render, cell);
}

TokenPainter::Crop TokenPainter::cropAt(GVec2f centre) const {
    const GVec2f size{m_boxes.w(), m_boxes.h()};
    const GVec2f pivot{m_boxes.getDx(), m_boxes.getDy()};
    Crop crop;
    for (const auto part : {&GVec2f::x, &GVec2f::y}) {
        if (size.*part <= 0)
            continue;
        // The image's near edge, in unscaled image pixels like the range. With a centre of 100, a
        // scale of 2 and a pivot of 20 it is 30; for an image 40 wide and a range from 40 to 50,
        // the crop runs from 0.25 to 0.5.
        const float edge = std::trunc(centre.*part / m_geometry.tokenScale.*part - pivot.*part);
        crop.end.*part = std::clamp((m_geometry.rangeEnd.*part - edge) / size.*part, 0.0F, 1.0F);
        // Held at or below the end, so a token outside the range gets an empty crop and not a
        // negative one.
        crop.start.*part = std::min(std::max((m_geometry.rangeStart.*part - edge) / size.*part, 0.0F), crop.end.*part);
    }
    return crop;
}

int TokenPainter::animationFrame(const GClip& image, int frames, double time) const {
    return frames > 1 ? framesPassed(image, time) % frames : 0;
}

void TokenPainter::drawFrame(IGRender& render, GClip image, int frame, const Crop& crop) const {
    // The clip is passed by value, so setting its frame leaves the painter's own image alone.
    image.setFrame(frame);
    if (!m_crops || !image.hasImage())
        return image.draw(render);
    const GVec2f start{std::trunc(crop.start.x * image.w()), std::trunc(crop.start.y * image.h())};
    image.drawEx(render, {start.x, start.y, crop.end.x * image.w() - start.x, crop.end.y * image.h() - start.y}, start);
}

void TokenPainter::drawAnimated(IGRender& render, const GClip& image, const Crop& crop) const {
    drawFrame(render, image, animationFrame(image, image.getFrameCount(), m_clock), crop);
}

void TokenPainter::drawToken(IGRender& render, Token token, int fallbackColour, const Crop& crop) const {
    if (token.colour == Token::kLetterColour)
        return drawAnimated(render, m_letters[letterOf(token)], crop);
    if (!token.formsRuns())
        return;
    // Each colour has its own stretch of frames: with 4 per colour, colour 3 at animation frame 2
    // shows frame 14. With a single frame per colour, kNoColour itself wraps to frame 0.
    const int frame = m_framesPerColour > 1 ? truncateToInt(static_cast<double>(token.colour) * m_framesPerColour +
                                                            animationFrame(m_boxes, m_framesPerColour, m_clock))
                                            : token.colour % Token::kNoColour;
    if (frame < m_boxes.getFrameCount())
        return drawFrame(render, m_boxes, frame, crop);
    const GVec2f size = m_geometry.cell;
    // Reached when the image lacks the frame. The index must be from 0 to 11, as the table has
    // twelve entries.
    render.setRGB(IGColor::fromRgb(kFallbackColours[fallbackColour]));
    render.drawStateRect(-size.x / 2, -size.y / 2, size.x, size.y);
    render.drawRectFrame(-size.x / 2, -size.y / 2, size.x, size.y);
}

void TokenPainter::drawTeleport(IGRender& render, const GDragBoxCell& cell, const Transit& transit,
                                const Crop& crop) const {
    // A teleport keeps its usual look unless a target is being picked or a token is arriving or
    // left over. Otherwise the target image is drawn with that token on it, at 0.8 of its size.
    if (!transit.awaitsPick && cell.state != State::Arrival && cell.state != State::SpentTeleport)
        return drawAnimated(render, m_teleport, crop);
    drawAnimated(render, m_teleportTarget, crop);
    render.scale(kTravellerScale, kTravellerScale);
    drawToken(render, cell.state == State::SpentTeleport ? transit.remainder : transit.traveller, cell.token.colour,
              crop);
}

void TokenPainter::drawDeletion(IGRender& render, const GDragBoxCell& cell) const {
    const float time = cell.stateTime - cell.fadeDelay;
    const bool isLetter = cell.token.colour == Token::kLetterColour;
    GClip image = isLetter ? m_letterDeletions[letterOf(cell.token)] : m_deletion;
    // Stays -1, which draws nothing, for a coloured token when no deletion frames are set.
    int frame = -1;
    if (isLetter) {
        frame =
            animationFrame(image, image.res() == m_deletion.res() ? m_framesPerColour : image.getFrameCount(), time);
    } else if (m_deletionFrames > 0) {
        const double first = m_sharesDeletion ? 0 : static_cast<double>(cell.token.colour) * m_deletionFrames;
        // Unlike a letter's, this animation stops at its last frame. With 5 frames per colour,
        // colour 2 starts at 10 and ends at 14; a shared image starts at 0 for any colour.
        frame = truncateToInt(first + std::min(framesPassed(image, time), m_deletionFrames - 1));
    }
    if (frame < 0 || frame >= image.getFrameCount())
        return;
    image.setFrame(frame);
    image.draw(render);
}

} // namespace tessarine::viewer::dragbox
