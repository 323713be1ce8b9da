#pragma once

#include "viewer/games/memory/rules/Card.h"

namespace tessarine::viewer {
class IGRender;
class IGResImg;
} // namespace tessarine::viewer

namespace tessarine::viewer::memo {

/// How the cards of one game are drawn: all backs, then all faces, each scaled as the animation has it.
struct CardPainter {
    /// The rule sets show the same animations a little differently.
    enum class Style { Classic, FindOwn, FacesOnly };

    /// The cards of `raised` come last, in that order.
    void draw(IGRender& render, IGResImg& images, const MemoSettings& settings, const std::vector<Card>& cards,
              const CardList& raised) const;

    Style style = Style::Classic;
    int backs = kNoId;
    /// Under every face.
    int faceBackground = kNoId;
    float scale = 1;
};

} // namespace tessarine::viewer::memo
