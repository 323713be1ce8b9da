/*
 * Turns the bytes of a served advertisement configuration into a list of placements.
 * `readAdConfig` unscrambles, inflates and parses them, then walks the members of "placements";
 * each placement reads its rules and its channels, whose shares are scaled on the way. Missing
 * numbers become 0 and missing texts empty, so only a broken document or a lack of "placements"
 * gives no result.
 */
#include "viewer/social/ads/AdConfig.h"

#include "common/formats/ConfigScrambling.h"
#include "viewer/base/Log.h"
#include "viewer/media/services/IGHTTP.h"

#include <array>
#include <memory>

#define ZLIB_CONST
#include <cJSON.h>
#include <zlib.h>

namespace tessarine::viewer::social {
namespace {

/// Empty for a stream that is broken, cut or too long.
std::string inflated(const std::string& bytes) {
    constexpr std::size_t kChunkSize = 16384;
    z_stream stream{};
    stream.next_in = reinterpret_cast<const Bytef*>(bytes.data());
    stream.avail_in = static_cast<uInt>(bytes.size());
    std::string text;
    int result = inflateInit(&stream);
    // The limit is checked after each chunk, so a small input that unpacks to a huge text is
    // dropped at most one chunk past it. A stream that is cut short runs out of input, which makes
    // `inflate` return an error and ends the loop.
    for (std::array<char, kChunkSize> chunk{}; result == Z_OK && text.size() <= IGHTTP::kLargestAnswer;) {
        stream.next_out = reinterpret_cast<Bytef*>(chunk.data());
        stream.avail_out = kChunkSize;
        result = inflate(&stream, Z_NO_FLUSH);
        text.append(chunk.data(), kChunkSize - stream.avail_out);
    }
    inflateEnd(&stream);
    return result == Z_STREAM_END && text.size() <= IGHTTP::kLargestAnswer ? text : std::string();
}

int numberAt(const cJSON* object, const char* member) {
    const cJSON* value = cJSON_GetObjectItem(object, member);
    return cJSON_IsNumber(value) ? value->valueint : 0;
}

// The text belongs to the parsed document and is valid only as long as that lives.
const char* textAt(const cJSON* object, const char* member) {
    const char* text = cJSON_GetStringValue(cJSON_GetObjectItem(object, member));
    return text ? text : "";
}

/// Null unless it is an object that has one.
const cJSON* firstMemberOf(const cJSON* object) {
    // The elements of an array have no names, and the callers make a std::string of each name,
    // which must not be null.
    return cJSON_IsObject(object) ? object->child : nullptr;
}

std::vector<IGAdChannel> readChannels(const cJSON* object) {
    std::vector<IGAdChannel> channels;
    std::vector<int> shares;
    for (const cJSON* channel = firstMemberOf(object); channel; channel = channel->next) {
        channels.push_back({channel->string});
        shares.push_back(numberAt(channel, "prob"));
    }
    // The shares are gathered in a vector of their own because scaling needs them side by side;
    // index i is the same channel in both.
    scaleShares(shares);
    for (std::size_t i = 0; i < shares.size(); ++i)
        channels[i].prob = shares[i];
    return channels;
}

IGAdPlacement readPlacement(const cJSON* member) {
    return {member->string,
            {.startDays = numberAt(member, "startDays"),
             .startSession = numberAt(member, "startSession"),
             .startGameplayTime = numberAt(member, "startGameplayTime"),
             .showInterval = numberAt(member, "showInterval"),
             .showFirst = numberAt(member, "showFirst"),
             .showSkip = numberAt(member, "showSkip"),
             .showMax = numberAt(member, "showMax"),
             .events = numberAt(member, "events")},
            readChannels(cJSON_GetObjectItem(member, "channels"))};
}

} // namespace

std::optional<std::vector<IGAdPlacement>> readAdConfig(std::string_view served) {
    const std::string text = inflated(scrambledByLength(std::string(served)));
    // What couldn't be inflated arrives here as an empty text, which isn't JSON, so it ends in the
    // same branch as a parse error.
    const std::unique_ptr<cJSON, decltype(&cJSON_Delete)> document(cJSON_Parse(text.c_str()), cJSON_Delete);
    const cJSON* root = document.get();
    if (!root) {
        logMessage("\nIAdConfigService::OnComplete - JSON root not found");
        return std::nullopt;
    }
    logMessage("\nIAdConfigService::OnComplete(): date[%s], version[%s], game[%s], platform[%s]", textAt(root, "date"),
               textAt(root, "version"), textAt(root, "game"), textAt(root, "platform"));
    const cJSON* listed = cJSON_GetObjectItem(root, "placements");
    if (!listed)
        return std::nullopt;
    std::vector<IGAdPlacement> placements;
    // A "placements" that is empty or no object gives an empty list, which is not the same as no
    // result.
    for (const cJSON* member = firstMemberOf(listed); member; member = member->next)
        placements.push_back(readPlacement(member));
    return placements;
}

} // namespace tessarine::viewer::social
