#pragma once

#include "viewer/base/Math.h"
#include "viewer/core/ClassInfo.h"
#include "viewer/games/common/LevelLookup.h"

#include <functional>

namespace tessarine::viewer::memo {

/// The board that a memo game deals onto, from a level file or from the game's parameters.
struct MemoLevel {
    static constexpr int kLongestSide = 128;
    /// Of the classic rules.
    static constexpr int kPictureSets = 10;
    /// The number of frames of an image.
    using FrameCounts = std::function<int(int image)>;
    /// A card without a partner.
    struct Fake {
        /// The card's index on the board.
        int pos;
        int frame;
    };

    /// A failure is logged and gives a level without cards.
    [[nodiscard]] static MemoLevel Load(const LevelChoice& choice, const FrameCounts& frameCount);
    [[nodiscard]] static MemoLevel fromParams(const GData& params, const FrameCounts& frameCount);

    [[nodiscard]] int cardCount() const;
    /// The centre of each card. A grid lies around the origin.
    [[nodiscard]] std::vector<GVec2f> layOut(GVec2f cardSize, GVec2f gap) const;
    /// The factor by which the cards of a grid fill an area; 1 where they cannot.
    [[nodiscard]] float scaleToFit(GVec2f area, GVec2f cardSize, GVec2f gap) const;

    /// Milliseconds.
    int time = 0;
    int turns = 0;
    /// How many different pictures are dealt.
    int frames = 0;
    bool duplicates = false;
    int backs = kNoId;
    int pictures = kNoId;
    int keys = kNoId;
    int pictureBackground = kNoId;
    /// 1 marks a card. A level has either this or positions.
    CellGrid<int> grid;
    std::vector<GVec2f> positions;
    std::vector<Fake> fakes;
};

} // namespace tessarine::viewer::memo
