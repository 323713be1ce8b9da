/*
 * Turns the direction of the aim into a numbered sector, counted from the right, and sets the
 * matching state on the scenery's objects. An aim that is level, downward or too flat is refused
 * and leaves the remembered sector as it was. The announcement of a throw reads that sector, so a
 * successful check has to come first.
 */
#include "viewer/games/bubbles/second/AimSectors.h"

#include "viewer/base/Log.h"
#include "viewer/games/bubbles/scene/ShooterSettings.h"

namespace tessarine::viewer::bubbles {

bool AimSectors::checkFBubAngle(GVec2f aim) {
    const GData& params = m_scenery.game().params();
    const float least = readFloat(params, "minang", 0, 0, kStraightUp - 1);
    if (aim.y >= 0 || (aim.x != 0 && std::abs(aim.y / aim.x) <= std::tan(least * kRadiansPerDegree)))
        return false;

    const int degrees = aim.x == 0 ? kStraightUp : truncateToInt(std::atan2(-aim.y, aim.x) / kRadiansPerDegree);
    const int count = readInt(params, "numAngles", 1, 1, kHalfTurn);
    // With a least angle of 10 and 7 sectors, 160 / 7 gives a width of 22; an aim at 169 degrees
    // then computes as 159 / 22 + 1 = 8 and is clamped to 7.
    const int width = std::max(truncateToInt((kHalfTurn - 2 * least) / static_cast<float>(count)), 1);
    // The whole degrees of the sectors may not add up to the range, and there is no state beyond the last.
    const int sector = std::clamp((degrees - truncateToInt(least)) / width + 1, 1, count);
    if (std::exchange(m_sector, sector) != sector) {
        logMessage("\nGBS2Game::checkFBubAngle: new angle = %d", sector);
        m_scenery.setState("mouseMvList", formatText("st%d", sector));
    }
    return true;
}

void AimSectors::announceThrow() {
    m_scenery.setState("throwList", formatText("st%d", m_sector));
    logMessage("\nGBS2Game::mouseUp: throw with angle %d", m_sector);
}

} // namespace tessarine::viewer::bubbles
