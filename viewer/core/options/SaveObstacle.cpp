/*
 * Reads a save and lets the player retry while the file is there but cannot be read. If he gives
 * up, read() remembers the path in the engine's SaveObstacle service and asks the host to quit.
 * keeps() and stopsGame() look that path up later, so that code about to write can leave the file
 * alone.
 */
#include "viewer/core/options/SaveObstacle.h"

#include "common/files/Files.h"
#include "viewer/base/FileExists.h"
#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"

#include <cstdlib>

namespace tessarine::viewer {

Result<std::string> SaveObstacle::read(Engine& engine, const std::filesystem::path& path) {
    auto& obstacle = engine.services.registerService<SaveObstacle>();
    Result<std::string> text = readFile(path);
    // A file that disappears between two tries ends the loop too, and the last failure is
    // returned.
    while (!text && fileExists(path)) {
        logError("%s", text.reason().c_str());
        if (!obstacle.m_ask("Your saved game cannot be opened now. Another program may be using it.\n" +
                            text.reason())) {
            // Noted before quitting, so that a save made on the way out already finds it.
            obstacle.m_kept.insert(path);
            engine.host.quit(EXIT_FAILURE);
            break;
        }
        text = readFile(path);
    }
    return text;
}

// Paths are compared as they are written, so callers must build them as for read().
bool SaveObstacle::keeps(const Engine& engine, const std::filesystem::path& path) {
    const auto* obstacle = engine.services.find<SaveObstacle>();
    return obstacle && obstacle->m_kept.contains(path);
}

bool SaveObstacle::stopsGame(const Engine& engine) {
    const std::filesystem::path folder = engine.host.userFolder();
    return keeps(engine, folder / GOptions::kFile) || keeps(engine, folder / GOptions::kBackupFile);
}

} // namespace tessarine::viewer
