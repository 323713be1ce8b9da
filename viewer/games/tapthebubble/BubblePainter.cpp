/*
 * Draws the bubbles in the order of the list, so later ones cover earlier ones, which matches the
 * search from the end in bubbleAt(). Each bubble is drawn around its own centre by drawLook(), and
 * its bonus, if it has one, on top of it.
 */
#include "viewer/games/tapthebubble/BubblePainter.h"

#include "viewer/core/DrawScope.h"
#include "viewer/core/GClip.h"
#include "viewer/games/tapthebubble/BubbleField.h"
#include "viewer/media/render/IGRender.h"

namespace tessarine::viewer::tapbubble {
namespace {

/// An image as it looks at some age, or else a plain box.
struct Look {
    int image;
    float scale;
    IGColor plainColor;
    GVec2f plainHalfSize;
};

void drawLook(IGRender& render, GClip& clip, const Look& look, float age) {
    if (clip.setRes(look.image)) {
        clip.timer(age);
        render.scale(look.scale, look.scale);
        clip.draw(render);
    } else {
        // The half size is used as it is, since that of a bubble already includes its scale.
        const GVec2f half = look.plainHalfSize;
        render.setRGB(look.plainColor);
        render.drawStateRect(-half.x, -half.y, 2 * half.x, 2 * half.y);
    }
}

} // namespace

void drawBubbles(IGRender& render, IGResImg& images, std::span<const Bubble> bubbles) {
    constexpr IGColor kPlainBonusColor = IGColor::fromRgb(0xFF0000);
    constexpr GVec2f kPlainBonusHalfSize{25, 25};
    GClip clip(images);
    for (const Bubble& bubble : bubbles) {
        const DrawScope scope(render);
        render.translate(bubble.position.x, bubble.position.y);
        drawLook(render, clip, {bubble.type->image, bubble.size->scale, kBlack, bubble.halfSize()}, bubble.age);
        if (const BubbleBonus* bonus = bubble.bonus) {
            // After an image the bubble's scale is still in force, so the offset and the size of
            // the bonus follow it: at 0.5 an offset of 20 becomes 10.
            render.translate(bonus->offset.x, bonus->offset.y);
            drawLook(render, clip, {bonus->image, bonus->scale, kPlainBonusColor, kPlainBonusHalfSize}, bubble.age);
        }
    }
}

} // namespace tessarine::viewer::tapbubble
