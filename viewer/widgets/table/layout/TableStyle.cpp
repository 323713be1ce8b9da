/*
 * Reads a table's look from its parameters, with a default where one is given. The constructor
 * reads everything, partly through `readDisplay`, which can be called again later to refresh only
 * its own share. Font, line skip, cut, fit, strike colors and the images other than the cursor
 * keep their first values.
 */
#include "viewer/widgets/table/layout/TableStyle.h"

#include "viewer/widgets/basic/Look.h"

namespace tessarine::viewer {
namespace {

constexpr float kDefaultMargin = 2;
constexpr float kDefaultLineSkip = 16;
constexpr int kDefaultStrikeThickness = 2;
constexpr float kDefaultCrossedAlpha = 0.5F;
constexpr std::uint32_t kDefaultColor = 0xFF5555FF;
constexpr std::uint32_t kDefaultAlternateColor = 0xFF000055;

// Starts from a copy of the table's own clip, over which `readLook` applies what the key names.
GClip imageOf(const GObject& table, std::string_view key) {
    GClip image = table.clip;
    readLook(image, table, key);
    return image;
}

} // namespace

// Numbers are cast straight to enumerators, so the order in `Fit` is part of the parameter's
// meaning: 1 is `Spread` and 2 is `Centre`.
TableStyle::TableStyle(const GObject& table)
    : font(table.getParamInt("fn", 1)), lineSkip(table.getParamFloat("skip", kDefaultLineSkip)),
      strikeThickness(static_cast<float>(table.getParamInt("str_s", kDefaultStrikeThickness))),
      cut(static_cast<Cut>(table.getParamInt("cut", 1))), fit(static_cast<Fit>(table.getParamInt("cntr"))),
      cursor(table.clip), background(imageOf(table, "resCBg")), strikeImage(imageOf(table, "crRes")),
      verticalSeparator(imageOf(table, "resVSplit")), horizontalSeparator(imageOf(table, "resHSplit")) {
    readDisplay(table);
    // The strike colors fall back to the text colors, so `readDisplay` must have run.
    strikeColor = table.getParamColor("str_c1", color.argb());
    alternateStrikeColor = table.getParamColor("str_c2", alternateColor.argb());
}

void TableStyle::readDisplay(const GObject& table) {
    const auto pair = [&](std::string_view xKey, std::string_view yKey, float fallback) {
        return GVec2f{table.getParamFloat(xKey, fallback), table.getParamFloat(yKey, fallback)};
    };
    margin = pair("dx", "dy", kDefaultMargin);
    cellMargin = pair("dxC", "dyC", kDefaultMargin);
    contentShift = pair("shCX", "shCY", 0);
    backgroundShift = pair("shBX", "shBY", 0);
    strikeShift = pair("shCrX", "shCrY", 0);
    color = table.getParamColor("fc1", kDefaultColor);
    alternateColor = table.getParamColor("fc2", kDefaultAlternateColor);
    horizontal = static_cast<CellText::Align>(table.getParamInt("cellAlHor"));
    vertical = static_cast<CellText::Align>(table.getParamInt("cellAlVer"));
    fontSize = readFontSize(table);
    shrinksContent = table.getParamBool("press", true);
    crossedAlpha = table.getParamFloat("al2", kDefaultCrossedAlpha);
    readLook(cursor, table, "cursor");
    // Follows `readLook`, so the alternate color has the last word on the cursor.
    cursor.colors = alternateColor;
}

} // namespace tessarine::viewer
