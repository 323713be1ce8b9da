/*
 * Reads the shape of a flight from a spline and fits it between two given points as a new spline
 * key.
 */
#include "viewer/games/words/SwapPath.h"

#include "viewer/base/GData.h"
#include "viewer/base/Log.h"

#include <algorithm>

namespace tessarine::viewer::words {

SwapPath::SwapPath(const GData& machine) {
    for (const GDataPtr& state : machine.findGroup("st")) {
        const std::vector<float> key = parseFloatList(state->getValue("spline.key"));
        if (state->getStr("id") != "swap" || key.size() < 4)
            continue;
        // The key is a flat list of x and y. For 10,20,60,0,110,25 the offsets are (0, 0), (50,
        // -20) and (100, 5), and the length, which is the greatest x, is 100. The last y then
        // becomes 0, so the shape ends level with its start.
        for (std::size_t i = 0; i + 1 < key.size(); i += 2)
            m_length = std::max(m_length, m_offsets.emplace_back(GVec2f{key[i] - key[0], key[i + 1] - key[1]}).x);
        m_offsets.back().y = 0;
    }
    if (m_length > 0)
        return;
    constexpr const char* kAdvice =
        "GWords::Level::newLetter -> Укажите в машине буквы (состояние swap) хотя бы две точки в сплайне";
    logMessage("\n%s\n", kAdvice);
    consoleLog("%s", kAdvice);
    m_length = 1;
    m_offsets = {{0, 0}, {m_length, 0}};
}

std::string SwapPath::between(GVec2f from, GVec2f to) const {
    const GVec2f way = to - from;
    std::string key;
    // From (40, 40) to (90, 40) that shape is halved and not turned, which gives 40,40, 65,30 and
    // 90,40.
    for (const GVec2f offset : m_offsets) {
        const GVec2f point = from + (offset * (way.length() / m_length)).rotated(std::atan2(way.y, way.x));
        key += (key.empty() ? "" : ",") + formatFixed(point.x, 2) + "," + formatFixed(point.y, 2);
    }
    logMessage("\nspline key = %s\n", key.c_str());
    return key;
}

} // namespace tessarine::viewer::words
