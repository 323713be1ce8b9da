/*
 * Keeps a drawn curve as offsets from its first point, and lays it between two others by scaling
 * and turning these offsets.
 */
#include "viewer/games/hiddenobject/rules/FlightPath.h"

#include "viewer/base/Text.h"

#include <algorithm>

namespace tessarine::viewer::hidden {

FlightPath::FlightPath(std::string_view key) {
    const std::vector<float> numbers = parseFloatList(key);
    for (std::size_t i = 1; i < numbers.size(); i += 2) {
        m_offsets.push_back({numbers[i - 1] - numbers[0], numbers[i] - numbers[1]});
        m_reach = std::max(m_reach, std::trunc(m_offsets.back().x));
    }
    // Levels the end with the start, so that turning by the angle of the way is enough to aim it.
    if (!m_offsets.empty())
        m_offsets.back().y = 0;
}

std::string FlightPath::buildSplineKey(GVec2f from, GVec2f to) const {
    const GVec2f way = to - from;
    // A reach of 200 laid over 100 pixels halves the offsets; a curve without reach keeps its
    // size.
    const float scale = m_reach > 0 ? way.length() / m_reach : 1;
    std::string key;
    for (const GVec2f offset : m_offsets) {
        const GVec2f point = from + (offset * scale).rotated(std::atan2(way.y, way.x));
        key += (key.empty() ? "" : ",") + formatFixed(point.x, 2) + ',' + formatFixed(point.y, 2);
    }
    return key;
}

} // namespace tessarine::viewer::hidden
