/*
 * Draws the whole board from back to front, so the order of the calls in paint() decides what
 * covers what. Each bubble goes through paintBubble(), which works out its size, turn and fading,
 * and asks pictureOf() for its picture. Nothing on the board is changed.
 */
#include "viewer/games/bubbles/scene/BoardPainter.h"

#include "viewer/core/DrawScope.h"
#include "viewer/media/render/IGRender.h"

namespace tessarine::viewer::bubbles {

void BoardPainter::paint(const GClip& dot, std::optional<GVec2f> marker) const {
    paintAll(m_board.particles.bursts().slots());
    paintAll(m_board.particles.falls().slots());
    paintAll(m_board.field.cells());
    for (const GBSCursor::Dot& each : m_board.cursor.dots())
        paintClip(dot, each.position, each.scale);
    paintBubble(m_board.gun.current);
    paintAll(m_board.flight.spares());
    paintBubble(m_board.gun.next);
    paintBubble(m_board.gun.third);
    for (const auto& animation : m_animations.running()) {
        if (const GBSBubble* bubble = animation->carried())
            paintBubble(*bubble);
    }
    if (marker)
        paintClip(m_resources.marker, *marker, 1);
}

void BoardPainter::paintAll(std::span<const GBSBubble> bubbles) const {
    for (const GBSBubble& bubble : bubbles)
        paintBubble(bubble);
}

// The first source that has a picture wins: a running animation, in the order of their start, then
// the label, then the resources.
const GClip& BoardPainter::pictureOf(const GBSBubble& bubble) const {
    for (const auto& animation : m_animations.running()) {
        if (const GClip* lent = animation->pictureOf(bubble))
            return *lent;
    }
    if (const GClip* lent = bubble.label != 0 ? m_labelPicture(bubble.label) : nullptr)
        return *lent;
    // Compares addresses, so the bubble must be passed on by reference; a copy of the gun's bubble
    // would never count as flying.
    const bool flies = &bubble == &m_board.gun.current && !m_board.gun.isLoaded();
    return flies ? m_resources.flyingPicture(bubble) : m_resources.pictureOf(bubble);
}

void BoardPainter::paintBubble(const GBSBubble& bubble) const {
    constexpr int kDegreesPerSide = kFullTurn / 6;
    if (!bubble.isDrawn())
        return;
    const Geometry& geometry = m_board.field.geometry();
    const float scale = bubble.scale(geometry) * m_resources.fitTo(static_cast<float>(2 * geometry.radius));
    // Directions count in sixths of a turn, so direction 2 is a third of a turn.
    const auto degrees =
        static_cast<float>(bubble.kind == BSFunc::Directional ? bubble.direction * kDegreesPerSide : 0);
    float alpha = 1;
    // The old number fades out under the new picture: 50 ms into a bump of 200, the old one is
    // drawn at 0.75 and the new one at 0.25.
    if (bubble.previousNumber > 0) {
        alpha = static_cast<float>(bubble.elapsed) / static_cast<float>(m_board.field.rules.bump.duration);
        paintClip(m_resources.colorPicture(bubble.previousNumber), bubble.position, scale, 0, 1 - alpha);
    }
    paintClip(pictureOf(bubble), bubble.position, scale, degrees, alpha);
}

void BoardPainter::paintClip(const GClip& clip, GVec2f position, float scale, float degrees, float alpha) const {
    const DrawScope scope(m_render);
    m_render.translate(position.x, position.y);
    m_render.scale(scale, scale);
    m_render.rotate(degrees);
    // Multiplied with the alpha already set, so that a fading bubble on a half transparent board
    // fades from there: 0.5 * 0.25 gives 0.125.
    m_render.setAlpha(m_render.alpha() * alpha);
    clip.draw(m_render);
}

} // namespace tessarine::viewer::bubbles
