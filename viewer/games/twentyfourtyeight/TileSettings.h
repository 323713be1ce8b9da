#pragma once

#include "viewer/base/IGColor.h"
#include "viewer/core/ClassInfo.h"

#include <map>

namespace tessarine::viewer {
class GData;
}

namespace tessarine::viewer::tfe {

/// What sets the tiles of one value apart.
struct TileStyle {
    IGColor tint = kWhite;
    IGColor numberColor = kBlack;
    int mergeSound = kNoId;
};

/// How the tiles of a board look, move and sound. Times are milliseconds.
struct TileSettings {
    explicit TileSettings(const GData& params);

    [[nodiscard]] TileStyle styleOf(int value) const;
    [[nodiscard]] int mergeSoundOf(int value) const;

    int cellImage;
    int borderImage;
    int swipeSound;
    int appearSound;
    int mergeSound;
    bool popsNumberOnAppear;
    bool popsNumberOnMerge;
    int fontSize;
    float movingTime;
    float scalingStart;
    float scalingEnd;
    float scalingTime;
    float numberDelay;
    /// The widest number, as a part of the cell's width.
    float maxTextRatio;
    std::map<int, TileStyle> styles;
};

} // namespace tessarine::viewer::tfe
