#pragma once

#include "viewer/widgets/basic/displays/GCounter.h"

namespace tessarine::viewer::tapbubble {

/// The number of a score pop-up: a counter that is followed by a multiplication sign and the multiplier.
class XCounter : public GCounter {
public:
    using GCounter::GCounter;

    void draw(IGRender& render) override;

    int multiplier = 1;

private:
    void drawMultiplier(IGRender& render) const;
};

} // namespace tessarine::viewer::tapbubble
