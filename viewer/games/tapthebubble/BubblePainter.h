#pragma once

#include <span>

namespace tessarine::viewer {
class IGRender;
class IGResImg;
} // namespace tessarine::viewer

namespace tessarine::viewer::tapbubble {

struct Bubble;

/// A bubble without an image is a black box, and a bonus without one a red square.
void drawBubbles(IGRender& render, IGResImg& images, std::span<const Bubble> bubbles);

} // namespace tessarine::viewer::tapbubble
