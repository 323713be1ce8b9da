#pragma once

#include "viewer/core/ClassInfo.h"
#include "viewer/games/gemslider/rules/GemView.h"

#include <map>

namespace tessarine::viewer {
class GData;
}

namespace tessarine::viewer::gemslider {

/// The ids of the images, flyer templates and sounds of one kind of piece.
struct KindLook {
    /// For each `Moment`.
    using Ids = std::array<int, 5>;
    static constexpr Ids kNone{kNoId, kNoId, kNoId, kNoId, kNoId};

    [[nodiscard]] int imageAtRest(int lock) const { return lock == 1 ? locked : (lock == 2 ? lockedTwice : normal); }
    [[nodiscard]] int flyer(Moment moment) const { return flyers[static_cast<std::size_t>(moment)]; }
    [[nodiscard]] int sound(Moment moment) const { return sounds[static_cast<std::size_t>(moment)]; }

    int normal = kNoId;
    int locked = kNoId;
    int lockedTwice = kNoId;
    int moving = kNoId;
    int matching = kNoId;
    Ids flyers = kNone;
    Ids sounds = kNone;
};

/// How every kind of piece looks and sounds, as the game's parameters say.
class GGemSliderResources {
public:
    explicit GGemSliderResources(const GData& params);

    /// A kind that only a level knows shows the project's first image.
    [[nodiscard]] const KindLook& operator[](Kind kind) const;
    [[nodiscard]] int colorCount() const { return m_colorCount; }
    [[nodiscard]] std::vector<int> images() const;

private:
    void addColor(const GData& params, const GData& element, const std::string& imageKey);

    std::map<Kind, KindLook> m_looks;
    int m_colorCount = 0;
};

} // namespace tessarine::viewer::gemslider
