#pragma once

#include <vector>

namespace tessarine::viewer::digitz {

/// The rules of a number grid, as its parameters and its level give them.
struct DigitzSettings {
    static constexpr int kDefaultSide = 3;

    /// How many digits come after a turn, and whether that is scaled by the free share of the board.
    struct Supply {
        int count = 1;
        bool scaled = false;
    };

    /// The other digits that a group needs to start merging.
    [[nodiscard]] int neededPartners() const { return deleteNum > 0 ? deleteNum : 1; }

    int cols = kDefaultSide;
    int rows = kDefaultSide;
    bool sumMode = false;
    /// The chances of a new 2, 4, 8 and so on, in percent.
    std::vector<int> percentages;
    int deleteValue = -1;
    int deleteNum = -1;
    int neededSum = 10;
    int valueGoal = 2048;
    int scoreGoal = 1000;
    Supply afterMerge;
    Supply afterMiss;
    int leastSupply = 0;
    bool copiesValues = false;
    int percentFilled = 50;
};

} // namespace tessarine::viewer::digitz
