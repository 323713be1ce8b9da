#include "viewer/social/common/SaveRecord.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"

namespace tessarine::viewer::social {

Standing Standing::of(const GData* record, const std::string& majorPath, int player) {
    constexpr std::int64_t kStep = 1000;
    Standing standing;
    if (!record)
        return standing;
    for (const char* part : {"VersionMain", "VersionGraphic", "VersionLogic"})
        standing.version = standing.version * kStep + record->getInt(part);
    standing.progress = record->getValueInt(majorPath, -1);
    if (standing.progress == -1)
        standing.progress = record->getValueInt(formatText("p%d.%s", player, majorPath.c_str()), -1);
    return standing;
}

bool prefersSecond(const char* operation, const Standing& first, const Standing& second) {
    logMessage("\n%s -> verA = %lld, valA = %d, verB = %lld, valB = %d", operation,
               static_cast<long long>(first.version), first.progress, static_cast<long long>(second.version),
               second.progress);
    return second.beats(first);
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

Status writeOptionsFile(GOptions& options, const GData& record) {
    return record.save(options.engine().host.userFolder() / GOptions::kFile);
}

void rereadOptions(GOptions& options) {
    logMessage("\nGGameCenter::applyCloudData -> Options-> Reinit");
    options.load();
    options.init();
}

} // namespace tessarine::viewer::social
