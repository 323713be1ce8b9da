#include "viewer/social/common/SaveRecord.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"

#include <algorithm>

namespace tessarine::viewer::social {
namespace {

std::string playerTag(int player) {
    return 'p' + std::to_string(player);
}

/// -1 for an element that is no player's.
int indexOf(const GData& element) {
    const std::string& tag = element.tag();
    const bool isPlayer = tag.size() > 1 && tag[0] == 'p' && tag.find_first_not_of("0123456789", 1) == tag.npos;
    return isPlayer ? toInt(tag.substr(1)) : -1;
}

/// Deleted players are kept too.
bool isOfSomePlayer(const GData& element) {
    return element.tag() == "deleted" || indexOf(element) >= 0;
}

bool isAlone(const GOptions& local) {
    return std::ranges::all_of(local.players(), [&](int each) { return each == local.currentPlayer(); });
}

} // namespace

Standing Standing::of(const GData* record, const std::string& majorPath, int player) {
    constexpr std::string_view kOfPlayer = "p.";
    constexpr std::int64_t kStep = 1000;
    Standing standing;
    if (!record)
        return standing;
    for (const char* part : {"VersionMain", "VersionGraphic", "VersionLogic"})
        standing.version = standing.version * kStep + record->getInt(part);
    const bool onlyOfPlayer = majorPath.starts_with(kOfPlayer);
    const std::string path = onlyOfPlayer ? majorPath.substr(kOfPlayer.size()) : majorPath;
    if (!onlyOfPlayer)
        standing.progress = record->getValueInt(path, -1);
    if (standing.progress < 0)
        standing.progress = record->getValueInt(formatText("p%d.%s", player, path.c_str()), -1);
    return standing;
}

Standing Standing::ofThisGame(GOptions& options, const std::string& majorPath) {
    return of(&options.getData(), majorPath, options.currentPlayer());
}

KnownRecord KnownRecord::compare(const Standing& record, const Standing& game) {
    const bool isNewer = record.isNewerThan(game);
    return {.seen = true, .isNewer = isNewer, .isDue = !isNewer && record.progress > game.progress};
}

bool prefersSecond(const char* operation, const Standing& first, const Standing& second, const Standing& game) {
    logMessage("\n%s -> verA = %lld, valA = %d, verB = %lld, valB = %d", operation,
               static_cast<long long>(first.version), first.progress, static_cast<long long>(second.version),
               second.progress);
    return !second.isNewerThan(game) && (first.isNewerThan(game) || second.progress > first.progress);
}

GDataPtr parseRecord(std::string_view text) {
    auto record = std::make_shared<GData>();
    return record->loadFromString(text) ? record : nullptr;
}

void keepDeviceValues(GData& record, const GData& local, std::span<const std::string_view> morePaths) {
    static constexpr std::string_view kPaths[] = {
        "id",        "type",        "resw",           "resh",         "deviceOS", "deviceModel", "rlang",
        "r_install", "r_launches",  "r_days",         "r_lastlaunch", "sound",    "music",       "page",
        "voice",     "VersionMain", "VersionGraphic", "VersionLogic", "Version"};
    for (const auto paths : {std::span<const std::string_view>(kPaths), morePaths}) {
        for (const std::string_view path : paths) {
            if (const std::string* value = local.findValue(path))
                record.setValue(path, *value);
        }
    }
}

void keepOtherPlayers(GData& record, int playerOfRecord, GOptions& local) {
    if (isAlone(local)) {
        record.setValueInt("cur_player", playerOfRecord);
        return;
    }
    const GDataGroup own = record.findGroup(playerTag(playerOfRecord));
    for (const GDataPtr& child : GDataGroup(record.children())) {
        if (isOfSomePlayer(*child))
            record.removeChild(child.get());
    }
    const int current = local.currentPlayer();
    const std::string ownTag = playerTag(current);
    for (const GDataPtr& child : local.getData().children()) {
        if (isOfSomePlayer(*child) && child->tag() != ownTag)
            record.appendChild(child->copy());
    }
    const GDataPtr player = own.empty() ? std::make_shared<GData>() : own.front();
    player->setTag(ownTag);
    player->setAttr("name", local.playerName(current));
    record.appendChild(player);
    for (const char* key : {"cur_player", "max_player"})
        record.setValueInt(key, local.getInt(key));
}

int counterpartIn(const GData& record, const GOptions& local) {
    return isAlone(local) ? record.getInt("cur_player") : local.currentPlayer();
}

void keepBetterPlayers(GData& record, int player, const GData& copy, const std::string& majorPath) {
    const int known = record.getInt("max_player");
    for (const GDataPtr& theirs : copy.children()) {
        const int index = indexOf(*theirs);
        const GData* ours = record.findChild(theirs->tag());
        const bool isBetter =
            Standing::of(&copy, majorPath, index).progress > Standing::of(&record, majorPath, index).progress;
        // One whose index was given away here has been deleted.
        if (index < 0 || index == player || (ours ? !isBetter : index < known))
            continue;
        record.removeChildren(theirs->tag());
        record.appendChild(theirs->copy());
        record.setValueInt("max_player", std::max(record.getInt("max_player"), index + 1));
    }
}

Status writeOptionsFile(GOptions& options, const GData& record) {
    return record.save(options.engine().host.userFolder() / GOptions::kFile);
}

void rereadOptions(GOptions& options) {
    logMessage("\nGGameCenter::applyCloudData -> Options-> Reinit");
    options.load();
    options.init();
}

} // namespace tessarine::viewer::social
