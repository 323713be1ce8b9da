/*
 * Matches the game's own achievement and leaderboard ids with those of each platform, and keeps
 * the player's progress as percentages in the options. The "ach" and "lid" elements of the owning
 * object are searched anew at each call, so no list is held here. Progress reported by the game
 * and progress brought by a platform meet in one value, stored under the game's own id wherever an
 * element links the two ids.
 */
#include "viewer/social/gamecenter/Achievements.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/media/GameConfig.h"
#include "viewer/social/common/Numbers.h"

namespace tessarine::viewer::social {
namespace {

/// What follows the tag in the name of the attribute that holds a kind's id.
const char* idSuffix(GameServiceKind kind) {
    // Every kind but Ios and Amazon ends up with GoogleID, None too, which is why platformId rules
    // None out before it asks.
    return kind == GameServiceKind::Ios ? "IOSID" : kind == GameServiceKind::Amazon ? "AmazonID" : "GoogleID";
}

std::string progressKey(const std::string& id) {
    return "gamecenter." + id;
}

void logAchievementName(const std::string& id, const std::string& platformId) {
    logMessage("\nGGameCenter::platformAchievementName internalAchievementName = %s -> plAchievementName = %s",
               id.c_str(), platformId.c_str());
}

} // namespace

GDataPtr Achievements::findEntry(const std::string& tag, const std::string& key, const std::string& value) const {
    const GDataGroup entries = m_owner.params().findGroup(tag);
    const auto found = std::ranges::find_if(entries, [&](const GDataPtr& each) { return each->getStr(key) == value; });
    return found != entries.end() ? *found : nullptr;
}

std::optional<std::string> Achievements::platformId(GameServiceKind kind, const std::string& tag,
                                                    const std::string& id) const {
    // With tag "ach", id "win" and kind Amazon this looks for achID="win" and then reads
    // achAmazonID. Only kind None or a missing element gives nothing; an element that is found
    // passes on its attribute as it stands, so the callers do not fall back on the game's own id.
    const GDataPtr entry = kind != GameServiceKind::None ? findEntry(tag, tag + "ID", id) : nullptr;
    return entry ? std::optional(entry->getStr(tag + idSuffix(kind))) : std::nullopt;
}

std::string Achievements::platformCategoryName(GameServiceKind kind) const {
    const std::string id = m_owner.getParamStr("category");
    const std::optional<std::string> found = platformId(kind, "lid", id);
    if (found) {
        logMessage("\nGGameCenter::platformCategoryName internalCategoryName = %s -> platformCategoryName = %s",
                   id.c_str(), found->c_str());
    } else {
        logMessage("\nGGameCenter::platformCategoryName ERROR platform category name not found for "
                   "internalCategoryName = %s, so will use internal!",
                   id.c_str());
    }
    return found.value_or(id);
}

std::string Achievements::platformAchievementName(GameServiceKind kind, const std::string& id) const {
    const std::optional<std::string> found = platformId(kind, "ach", id);
    if (found) {
        logAchievementName(id, *found);
    } else {
        logMessage("\nGGameCenter::platformAchievementName ERROR platform achievement name not found for "
                   "internalAchievementName = %s, so will use internal!",
                   id.c_str());
    }
    return found.value_or(id);
}

std::optional<std::string> Achievements::marketAchievementName(const std::string& id) const {
    constexpr std::pair<std::string_view, std::string_view> kMarkets[] = {
        {"webok", "achWebokID"}, {"webvk", "achWebvkID"}, {"webya", "achWebyaID"}, {"webfb", "achWebfbID"}};
    const GDataPtr entry = findEntry("ach", "achID", id);
    // A market outside this table, or an id without an element, gives no result, and
    // GGameCenter::reportAchievement then posts no story.
    for (const auto& [market, key] : kMarkets) {
        if (entry && market == m_owner.engine().config.getIcfValue("Game", "Market")) {
            logAchievementName(id, entry->getStr(key));
            return entry->getStr(key);
        }
    }
    return std::nullopt;
}

int Achievements::progressOf(const std::string& id) const {
    const GOptions* options = m_owner.engine().options();
    return options ? options->getInt(progressKey(id)) : 0;
}

int Achievements::addProgress(const std::string& id, int percent) const {
    // Steps add up and stop at 100: 80 stored and 30 reported give 100, not 110. Without options
    // nothing is stored, and the total counts from 0.
    const int total = std::min(addClamped(progressOf(id), percent), IGameCenter::kComplete);
    if (GOptions* options = m_owner.engine().options())
        options->setInt(progressKey(id), total);
    countCompleted();
    return total;
}

void Achievements::countCompleted() const {
    constexpr const char* kCount = "public.GamecenterAchivementsCompleted";
    GOptions* options = m_owner.engine().options();
    if (!options)
        return;
    const auto isComplete = [this](const GDataPtr& entry) {
        return progressOf(entry->getStr("achID")) >= IGameCenter::kComplete;
    };
    const auto count = std::ranges::count_if(m_owner.params().findGroup("ach"), isComplete);
    // GGameCenter::advance comes here at each step, so the count is written only when it has
    // changed.
    if (count != options->getPlayerInt(kCount))
        options->setPlayerInt64(kCount, count);
}

// The percentage replaces the stored one instead of being added to it, unlike in addProgress. An
// id that no element lists, or whose element has no achID, serves as the key itself, so its
// progress is still kept.
void Achievements::storePlatformProgress(GameServiceKind kind, const std::string& platformId, int percent) const {
    const GDataPtr entry = findEntry("ach", std::string("ach") + idSuffix(kind), platformId);
    if (GOptions* options = m_owner.engine().options())
        options->setInt(progressKey(entry ? entry->getStr("achID", platformId) : platformId), percent);
}

} // namespace tessarine::viewer::social
