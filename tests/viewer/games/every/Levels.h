#pragma once

#include "tests/support/files/TemporaryFolder.h"
#include "tests/support/media/FakeMedia.h"
#include "viewer/base/Math.h"

#include <string>
#include <utility>
#include <vector>

namespace tessarine::test {

/// A small level that pointing at random can win or lose.
struct Level {
    /// Machines that count the wins and the losses in their state "count".
    static constexpr int kWon = 50;
    static constexpr int kLost = 51;
    /// A machine that hides the game in its state "off", and shows it again in "on".
    static constexpr int kCurtain = 52;

    struct Command {
        int object;
        const char* state;
    };

    const char* name;
    /// The game and its companions have the ids 1 to 9, and may be given any state at any time.
    std::string objects;
    /// Where the player points.
    viewer::GRectf area;
    /// What begins a round once the screen is shown.
    std::vector<Command> begin = {};
    /// What buttons beside the game would do in the middle of it.
    std::vector<Command> buttons = {};
    std::vector<std::pair<const char*, std::string>> files = {};
    /// Wherever on the screen, so that nothing beside it can be played.
    bool takesEveryPress = false;
    /// Attributes of the scene.
    const char* scene = "";
};

[[nodiscard]] const std::vector<Level>& levels();
/// What the level reads, and the texts of all. Open the project after that.
void writeFiles(const Level& level, const TemporaryFolder& project);
/// All that the levels show.
void addImages(FakeMedia& media);

} // namespace tessarine::test
