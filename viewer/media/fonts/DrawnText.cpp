/*
 * Puts a line into the order in which a font sets its characters, unless it is marked as standing
 * in that order already. Only lines that may run from the right are decoded.
 */
#include "viewer/media/fonts/DrawnText.h"

#include "common/bidi/WritingOrder.h"
#include "viewer/base/Text.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

constexpr std::string_view kOverride = "\u202D";

} // namespace

std::string markedAsDrawn(std::string_view text) {
    return std::string(kOverride).append(text);
}

std::string drawnText(std::string_view line) {
    // Nothing that runs from right to left begins with a lower byte.
    constexpr unsigned char kFirstFromRight = 0xD6;
    // Hebrew starts at U+0590, which is D6 90 in UTF-8. The override begins with E2, so marked
    // lines go on to the next test.
    if (std::ranges::all_of(line, [](char byte) { return static_cast<unsigned char>(byte) < kFirstFromRight; }))
        return std::string(line);
    if (line.starts_with(kOverride))
        return std::string(line.substr(kOverride.size()));
    const std::u32string written = decodeUtf8(line);
    return runsFromRight(written) && !isDisplayForm(written) ? encodeUtf8(drawnLine(written).text) : std::string(line);
}

} // namespace tessarine::viewer
