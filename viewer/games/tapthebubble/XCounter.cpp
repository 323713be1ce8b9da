/*
 * Draws a counter's number followed by the multiplier, as text with a leading "x" when a digit
 * font is in use, else from the frames of the counter's clip.
 */
#include "viewer/games/tapthebubble/XCounter.h"

namespace tessarine::viewer::tapbubble {

void XCounter::draw(IGRender& render) {
    GCounter::draw(render);
    const DrawScope scope(render, *this);
    if (const DigitFont font(*this); font.isUsed()) {
        font.select(render);
        render.drawText("x" + std::to_string(multiplier), render.textWidth("0"), 0);
    } else {
        drawMultiplier(render);
    }
}

void XCounter::drawMultiplier(IGRender& render) const {
    constexpr int kSignFrame = 10;
    const float width = clip.w();
    GClip cell = clip;
    cell.setFrame(kSignFrame);
    if (clip.getFrameCount() > kSignFrame)
        drawAt(render, cell, {width, 0});
    // The sign's place stays free even when the clip lacks its frame. With a width of 20 and a
    // digShift of 2, the digits of 12 stand at 40 and 62.
    float offset = 2 * width;
    for (const char digit : std::to_string(multiplier)) {
        cell.setFrame(digit - '0');
        drawAt(render, cell, {offset, 0});
        offset += width + getParamFloat("digShift");
    }
}

} // namespace tessarine::viewer::tapbubble
