/*
 * Reads a board's look, timing and sounds from the game's parameters, and looks up what differs by
 * tile value.
 */
#include "viewer/games/twentyfourtyeight/TileSettings.h"

#include "viewer/base/GData.h"

namespace tessarine::viewer::tfe {

TileSettings::TileSettings(const GData& params)
    : cellImage(params.getInt("cell_res", kNoId)), borderImage(params.getInt("cell_border_res", kNoId)),
      swipeSound(params.getInt("swipe_sound", kNoId)), appearSound(params.getInt("appear_sound", kNoId)),
      mergeSound(params.getInt("match_sound", kNoId)), popsNumberOnAppear(params.getBool("scale_number_on_appear")),
      popsNumberOnMerge(params.getBool("scale_number_on_match")), fontSize(params.getInt("font_size", 16)),
      movingTime(params.getFloat("item_moving_time", 200)), scalingStart(params.getFloat("item_scaling_start", 0.8F)),
      scalingEnd(params.getFloat("item_scaling_end", 1.2F)), scalingTime(params.getFloat("item_scaling_time", 100)),
      numberDelay(params.getFloat("number_scaling_delay", 10)),
      maxTextRatio(params.getFloat("max_cell_text_ratio", 0.65F)) {
    for (const GDataPtr& element : params.findGroup("color_list")) {
        TileStyle style{.mergeSound = element->getInt("item_match_sound", kNoId)};
        // A colour of 0 counts as not given, here and for the number below: the tile stays white
        // and its number black.
        if (const std::uint32_t rgb = element->getHex("item_color"))
            style.tint = IGColor::fromRgb(rgb);
        if (const std::uint32_t argb = element->getHex("item_font_color"))
            style.numberColor = IGColor::fromArgb(argb);
        // When a value is listed twice, the first entry counts. An entry for 0 styles the empty
        // cells, which are drawn as tiles of that value.
        styles.emplace(element->getInt("item_value"), style);
    }
}

// A value without an entry gets the default style, so tiles can grow past the end of the list.
TileStyle TileSettings::styleOf(int value) const {
    const auto found = styles.find(value);
    return found != styles.end() ? found->second : TileStyle();
}

int TileSettings::mergeSoundOf(int value) const {
    // The value is that of the merged tile: two 4s play the sound listed for 8, or the common one
    // if 8 has none.
    const int own = styleOf(value).mergeSound;
    return own != kNoId ? own : mergeSound;
}

} // namespace tessarine::viewer::tfe
