#pragma once

#include "viewer/games/bubbles/scene/Scenery.h"

namespace tessarine::viewer::bubbles {

/// Limits the aim, and tells the objects that show the gun into which of their sectors it points.
class AimSectors {
public:
    explicit AimSectors(Scenery& scenery) : m_scenery(scenery) {}

    /// `aim` is from the gun. False when it is too flat.
    [[nodiscard]] bool checkFBubAngle(GVec2f aim);
    void announceThrow();
    void reset() { m_sector = -1; }

private:
    Scenery& m_scenery;
    int m_sector = -1;
};

} // namespace tessarine::viewer::bubbles
