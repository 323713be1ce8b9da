/*
 * Keeps a file of played games, grouped by level, and shows those of one level in a table.
 * saveTracking() loads the whole file, adds an entry and writes everything back; showTracking()
 * finds the entries again by the same level tag. Both take the path from trackingFile(), which
 * gives none unless the name lies within the user's folder.
 */
#include "viewer/games/bubbles/second/Tracking.h"

#include "common/files/Paths.h"
#include "viewer/base/FileExists.h"
#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/games/bubbles/rules/GameRecord.h"
#include "viewer/widgets/table/GTable.h"

namespace tessarine::viewer::bubbles {
namespace {

std::optional<std::filesystem::path> trackingFile(const GObject& game) {
    const std::string name = game.getParamStr("trackFile");
    const std::optional<std::filesystem::path> path = containedPath(game.engine().host.userFolder(), name);
    // An empty name is not logged, so a game without the parameter stays quiet.
    if (!path && !name.empty())
        logError("\nGBS2Game: the tracking file %s is not in the user's folder", name.c_str());
    return path;
}

std::string levelTag(const GObject& game) {
    return formatText("lvl%d", game.getParamInt("levelNum"));
}

// Whole seconds, rounded down: 59,999 ms give "59s", and 125,000 ms are 125 seconds and give "2m
// 5s".
std::string formatDuration(int milliseconds) {
    const int seconds = milliseconds / kMillisecondsPerSecond;
    if (seconds < kSecondsPerMinute)
        return formatText("%ds", seconds);
    return formatText("%dm %ds", seconds / kSecondsPerMinute, seconds % kSecondsPerMinute);
}

} // namespace

void saveTracking(const GObject& game, const GameRecord& record) {
    const std::optional<std::filesystem::path> path = trackingFile(game);
    if (!path)
        return;
    GData levels;
    // A failed load does not stop the save. Only a file that exists and still cannot be read
    // counts as an error, since the first game has no file to load.
    if (const LoadResult loaded = levels.load(*path); !loaded) {
        logMessage("\nGBS2Game::saveTracking(): file haven't created yet");
        if (fileExists(*path))
            logError("\nGBS2Game::saveTracking(): the file cannot be read and starts afresh: %s", loaded.error.c_str());
    }
    levels.setTag("levels");
    // The games of a level share one node, because showTracking() looks up a single node by this
    // tag and lists the games in it.
    GData& entry = levels.addChild(levelTag(game), true).addChild("game");
    entry.setValueInt("shoots", record.shots);
    entry.setValueInt("time_spent", record.gameTime);
    if (!levels.save(*path))
        logError("\nGBS2Game::saveTracking(): save file error");
}

void showTracking(const GObject& game) {
    constexpr int kColumns = 4;
    constexpr int kVisibleRows = 10;
    GTable* table = game.getParamObject<GTable>("trackTable");
    if (!table)
        return logMessage("\nGBS2Game::state_showTracking(): table not found");
    const std::optional<std::filesystem::path> path = trackingFile(game);
    GData levels;
    // Without a path levels stays empty, so no level is found below and the table is left as it
    // was.
    if (path && !levels.load(*path))
        logMessage("\nGBS2Game::state_showTracking(): file not found");
    const GData* level = levels.findChild(levelTag(game));
    const GDataGroup games = level ? level->findGroup("game") : GDataGroup{};
    if (games.empty())
        return;
    table->ensureInit();
    // One row for each game. The loop below must add exactly four cells per game, two captions
    // each followed by its value, or the rows would shift.
    table->createTable(kColumns, static_cast<int>(games.size()), kColumns, kVisibleRows);
    for (const GDataPtr& each : games) {
        table->addTextCell("shoots:");
        table->addTextCell(each->getStr("shoots"));
        table->addTextCell("time_spent:");
        table->addTextCell(formatDuration(each->getInt("time_spent")));
    }
}

} // namespace tessarine::viewer::bubbles
