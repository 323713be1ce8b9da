/*
 * Builds an act from its data element. The waiting and the acting phase go through the same reader
 * with different key prefixes, and so do the cues for failure and success with their suffixes.
 */
#include "viewer/games/puzzles/isomap/GActing.h"

#include "viewer/base/GData.h"
#include "viewer/media/resources/GResTxt.h"

namespace tessarine::viewer::isomap {
namespace {

constexpr int kIconVariant = 1;

GActing::Cue readCue(const GData& element, const std::string& suffix) {
    return {element.getInt("obj" + suffix, kNoId), element.getStr("st" + suffix)};
}

// Waiting reads "stime", "slife", "slife_o", "obj" and "st"; acting reads "atime", "alife",
// "alife_o", "obj_s" and "st_s".
GActing::Phase readPhase(const GData& element, const std::string& prefix, std::string_view soundKey,
                         const std::string& cueSuffix) {
    return {element.getInt(prefix + "time"), element.getFloat(prefix + "life"), element.getFloat(prefix + "life_o"),
            element.getInt(soundKey, kNoId), readCue(element, cueSuffix)};
}

} // namespace

// "atype" needs a default of its own, because ActEnd has no enumerator for 0.
GActing::GActing(const GData& element, const GResTxt* texts)
    : partnerKind(element.getInt("mtype", -1)), rescuerKind(element.getInt("mtype_a", -1)),
      minPower(element.getFloat("minlife", -1)), maxPower(element.getFloat("maxlife", -1)),
      waitImage(element.getInt("res_a", kNoId)), item(element.getInt("item", kNoId)),
      icon(element.getInt("ico", kNoId)), iconShift(element.getFloat("ico_shift")),
      waitEnd(static_cast<WaitEnd>(element.getInt("stype"))),
      actEnd(static_cast<ActEnd>(element.getInt("atype", static_cast<int>(ActEnd::Countdown)))),
      waiting(readPhase(element, "s", "snd_wait", "")), acting(readPhase(element, "a", "snd_act", "_s")),
      failed(readCue(element, "_f")), succeeded(readCue(element, "_w")), reward(element.getFloat("deltalife")),
      partnerFails(element.getBool("o_fail")), partnerMovesOn(element.getBool("o_move")),
      canSpeed(element.getBool("canspeed")) {
    // Runs after `item` has been read, as the lookup depends on it. With null `texts` the icon
    // stays negative.
    if (icon < 0 && texts)
        icon = texts->getVariantId(item, kIconVariant);
}

} // namespace tessarine::viewer::isomap
