#pragma once

#include "tests/journeys/economy/SceneWriter.h"

namespace tessarine::test {

/// A small game that uses the whole economy: a map with two locations and a monster, a shop, a collection, tasks and an
/// offer. Buttons on a second screen stand in for the games.
class TownGame {
public:
    static constexpr QRgb kAppleColour = 0xFFE02060;
    static constexpr QRgb kAmuletColour = 0xFF8020E0;
    static constexpr QRgb kLeafColour = 0xFF20C020;
    static constexpr QRgb kMapColour = 0xFFDCEBD2;
    /// The rows of the store.
    enum Ware { Apple, Amulet, Chest, Charm, Pie, Glue, Crown };

    TownGame();

    GameProject project;
    SceneWriter scene{project};

private:
    void addTexts();
    [[nodiscard]] QString map();
    [[nodiscard]] QString playWindows();
    [[nodiscard]] QString shopWindows();
    [[nodiscard]] QString collectionWindows();
    [[nodiscard]] QString taskWindows();
    [[nodiscard]] QString miniGameWindows();
    [[nodiscard]] QString offer();
    [[nodiscard]] QString economy();
    [[nodiscard]] QString tasks();
};

} // namespace tessarine::test
