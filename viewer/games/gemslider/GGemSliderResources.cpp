/*
 * Collects the image, flyer and sound ids of the pieces from the game's parameters into a map by
 * kind. The constructor first enters the gray gem and the bonuses under fixed keys, then numbers
 * the colours in the order in which it meets them. Lookups afterwards read the map without
 * changing it, and a missing image mostly falls back on a more general one of the same piece.
 */
#include "viewer/games/gemslider/GGemSliderResources.h"

#include "viewer/base/GData.h"

namespace tessarine::viewer::gemslider {
namespace {

int imageOr(int fallback, const GData& element, const std::string& key) {
    const int image = element.getInt(key, kNoId);
    return image != kNoId ? image : fallback;
}

// The fallbacks form a chain: without a moving image the normal one serves, and the matching image
// starts out as the moving one. Gray passes the same key twice, so its three images are equal.
KindLook imagesOf(const GData& element, const std::string& normalKey, const std::string& movingKey) {
    const int normal = element.getInt(normalKey, kNoId);
    const int moving = imageOr(normal, element, movingKey);
    return {.normal = normal, .moving = moving, .matching = moving};
}

/// Reads the flyers and sounds of a piece that is shot.
void readShotMoments(KindLook& look, const GData& params, const std::string& prefix) {
    const auto id = [&](const char* ending) { return params.getInt(prefix + ending, kNoId); };
    // The order must be that of `Moment`: Idle, Launch, Bump, Match, Unlock. A bump has no flyer
    // and an unlocking no sound, so their places hold kNoId to keep the others in step.
    look.flyers = {id("_idle_flyer"), id("_move_flyer"), kNoId, id("_match_flyer"), id("_unlock_flyer")};
    look.sounds = {id("_idle_sound"), id("_launch_sound"), id("_bump_sound"), id("_match_sound"), kNoId};
}

KindLook shotBonus(const GData& params, const std::string& prefix) {
    KindLook look = imagesOf(params, prefix + "_res", prefix + "_moving_res");
    readShotMoments(look, params, prefix);
    return look;
}

// Such a piece is not shot, so only its Match moment has a flyer and a sound. The two prefixes
// differ for the unlocker, whose images are under "unlock" and whose flyer is under "unlocker".
KindLook placedBonus(const GData& params, const std::string& imagePrefix, const std::string& prefix) {
    KindLook look = imagesOf(params, imagePrefix + "_res", imagePrefix + "_moving_res");
    look.matching = imageOr(look.moving, params, imagePrefix + "_matching_res");
    look.flyers[static_cast<std::size_t>(Moment::Match)] = params.getInt(prefix + "_flyer", kNoId);
    look.sounds[static_cast<std::size_t>(Moment::Match)] = params.getInt(prefix + "_sound", kNoId);
    return look;
}

} // namespace

GGemSliderResources::GGemSliderResources(const GData& params)
    : m_looks{{Kind::Gray, imagesOf(params, "gray_res", "gray_res")},
              {Kind::Bomb, shotBonus(params, "bomb")},
              {Kind::Tile, shotBonus(params, "tile")},
              {Kind::LineRemover, shotBonus(params, "line_remover")},
              {Kind::Unlocker, placedBonus(params, "unlock", "unlocker")},
              {Kind::GrayBreaker, placedBonus(params, "break_gray", "break_gray")},
              {Kind::CrossBomb, placedBonus(params, "cross_bomb", "cross_bomb")},
              {Kind::Spray, placedBonus(params, "spray", "spray")}} {
    addColor(params, params, "color_1_res");
    addColor(params, params, "color_2_res");
    for (const GDataPtr& element : params.findGroup("color_list"))
        addColor(params, *element, "res");
}

void GGemSliderResources::addColor(const GData& params, const GData& element, const std::string& imageKey) {
    // Colours beyond Kind::LastColor are dropped silently.
    if (m_colorCount == static_cast<int>(Kind::LastColor))
        return;
    // The count goes up first, so color_1_res becomes kind 1, color_2_res kind 2 and the first
    // entry of color_list kind 3. Reordering the list changes which look a number in a level's
    // field gets.
    KindLook& look = m_looks[static_cast<Kind>(++m_colorCount)] = imagesOf(element, imageKey, imageKey + "_moving");
    look.locked = element.getInt(imageKey + "_locked", kNoId);
    look.lockedTwice = element.getInt(imageKey + "_locked_2", kNoId);
    // Read from the game's parameters and not from the element: all colours share these flyers and
    // sounds.
    readShotMoments(look, params, "general");
}

const KindLook& GGemSliderResources::operator[](Kind kind) const {
    static constexpr KindLook kUnknown{0, 0, 0, 0, 0};
    const auto found = m_looks.find(kind);
    return found != m_looks.end() ? found->second : kUnknown;
}

std::vector<int> GGemSliderResources::images() const {
    std::vector<int> images;
    for (const auto& [kind, look] : m_looks)
        images.insert(images.end(), {look.normal, look.locked, look.lockedTwice, look.moving, look.matching});
    // Drops the ids of images that are not set. An id may still occur more than once, as gray's
    // does.
    std::erase_if(images, [](int image) { return image < 0; });
    return images;
}

} // namespace tessarine::viewer::gemslider
