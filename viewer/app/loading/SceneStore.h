#pragma once

#include "viewer/app/Player.h"

namespace tessarine::viewer {

/// Builds a layout's screens and scenes from its files, in whichever way the project stores them.
class SceneStore {
public:
    explicit SceneStore(Player& player) : m_player(player) {}

    /// Replaces every object with those of the player's layout.
    Status loadLayout();
    /// Loads the scenes of a screen that are missing.
    void checkScreenScenes(const GScreen& screen);
    /// Where scenes come on demand, drops those of a screen that neither the next nor a global screen shows.
    void unloadScreenScenes(const GScreen& left, const GScreen& next);

private:
    /// The elements of a layout.
    struct Elements {
        GDataGroup screens;
        GDataGroup stages;
    };
    struct SceneFile {
        /// Null when it could not be read.
        GDataPtr root;
        std::string path;
    };

    [[nodiscard]] const ProjectFile::Layout& layout() const;
    Result<Elements> readLayoutFile();
    Result<Elements> readScreenFiles();
    Status readSceneFiles(Elements& elements);
    [[nodiscard]] SceneFile readScene(int id, bool onDemand);

    Player& m_player;
};

} // namespace tessarine::viewer
