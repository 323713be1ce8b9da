#pragma once

#include "tests/journeys/economy/SceneWriter.h"

namespace tessarine::test {

/// A small game that uses the whole economy: a map with two locations and two monsters, a shop, a collection, tasks and
/// an offer. Buttons stand in for the games of the garden and the troll; the cellar and the ogre have real ones.
class TownGame {
public:
    static constexpr QRgb kAppleColour = 0xFFE02060;
    static constexpr QRgb kAmuletColour = 0xFF8020E0;
    static constexpr QRgb kLeafColour = 0xFF20C020;
    static constexpr QRgb kMapColour = 0xFFDCEBD2;
    /// Where the cellar's hidden objects lie, and where the map shows the first that was collected.
    static constexpr QPoint kHiddenApple{250, 300};
    static constexpr QPoint kHiddenAmulet{500, 350};
    static constexpr QPoint kShelf{725, 60};
    /// The rows of the store.
    enum Ware { Apple, Amulet, Chest, Charm, Pie, Glue, Crown };

    TownGame();

    GameProject project;
    SceneWriter scene{project};

private:
    void addTexts();
    [[nodiscard]] QString map();
    [[nodiscard]] QString cellar();
    [[nodiscard]] QString battle();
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
