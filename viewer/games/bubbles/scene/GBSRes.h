#pragma once

#include "viewer/core/GObject.h"
#include "viewer/games/bubbles/rules/field/ColorSet.h"
#include "viewer/games/bubbles/rules/field/GBSBubble.h"

namespace tessarine::viewer::bubbles {

/// A shooter's pictures, and the sounds and effects of its special bubbles.
class GBSRes {
public:
    struct BSFuncResGroup {
        int sound = kNoId;
        /// The id of a flyer or a machine.
        int effect = kNoId;
    };

    GBSRes(Generation generation, IGResImg& images);

    /// The second generation reads its bubbles' pictures only once.
    void load(const GData& params);
    /// Every image that the parameters name.
    static void list(const GData& params, ResourceLists& lists);
    /// One step of the pictures that are animated.
    void advance();

    /// By its bomb, its kind or its colour. It may be without an image.
    [[nodiscard]] const GClip& pictureOf(const GBSBubble& bubble) const;
    [[nodiscard]] const GClip& colorPicture(int color) const { return m_colors[color]; }
    /// The ordinary colours that have a picture, and one for their jokers if there are any.
    [[nodiscard]] ColorSet drawnColors(bool withJokers) const;
    /// For a bomb that has left the gun.
    [[nodiscard]] const GClip& flyingPicture(const GBSBubble& bubble) const;
    [[nodiscard]] BSFuncResGroup groupOf(BSFunc kind) const;
    /// What the bubbles' pictures are scaled by so that those of the colours are `diameter` wide; 1 when all keep their
    /// size.
    [[nodiscard]] float fitTo(float diameter) const;

    GClip dot;
    GClip marker;

private:
    void loadBombs(const GData& params);
    void loadListedColors(const GData& params);
    void loadNumberedPictures(const GData& params);
    void loadGroups(const GData& params);

    Generation m_generation;
    GClip m_none;
    /// Each is indexed by the colour, the kind or the bomb.
    std::vector<GClip> m_colors;
    std::vector<GClip> m_jokers;
    std::vector<GClip> m_kinds;
    std::vector<GClip> m_groupPictures;
    std::vector<GClip> m_bombs;
    std::vector<GClip> m_flyingBombs;
    std::array<BSFuncResGroup, kHighestColor + 1> m_groups;
    bool m_loaded = false;
    bool m_fitsCells = false;
};

} // namespace tessarine::viewer::bubbles
