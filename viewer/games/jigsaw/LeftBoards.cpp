/*
 * Deletes the saved boards in the user folder that belong to a player who is gone, taking the
 * owner from each file's name.
 */
#include "viewer/games/jigsaw/LeftBoards.h"

#include "common/files/Entries.h"
#include "common/files/Paths.h"
#include "viewer/core/Engine.h"
#include "viewer/games/jigsaw/PuzzleSave.h"

namespace tessarine::viewer::jigsaw {

void LeftBoards::onPlayerGone(std::optional<int> player) {
    std::error_code ignored;
    for (const std::filesystem::path& file : entriesWithin(m_engine.host.userFolder(), ignored)) {
        const std::optional<int> owner = PuzzleSave::playerOf(pathToUtf8(file.filename()));
        // Without a player, the boards of every owner go.
        if (owner && (!player || owner == player))
            removeEntry(file, ignored);
    }
}

} // namespace tessarine::viewer::jigsaw
