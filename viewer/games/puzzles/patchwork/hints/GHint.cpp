/*
 * Holds what hints share: the choice of a portion, made once in the constructor, and the search
 * for a spot on it where it can be grabbed. A hint may end up without a portion, and grabPoint
 * must not be called then.
 */
#include "viewer/games/puzzles/patchwork/hints/GHint.h"

#include "viewer/core/Engine.h"
#include "viewer/games/puzzles/patchwork/GPatchwork.h"

namespace tessarine::viewer::patchwork {
namespace {

constexpr int kDefaultPause = 500;

Portion* choosePortion(GPatchwork& game) {
    Portions portions = game.portions();
    // Nor can the player take one that a script has hidden.
    std::erase_if(portions, [](const Portion* portion) { return !portion->visible; });
    // The first match after shuffling is a random one. The list is a copy, so the game's own order
    // stays.
    game.engine().random.shuffle(portions);
    auto found = std::ranges::find_if(portions, [&](const Portion* portion) {
        return portion->is(Portion::State::InTable) && game.tray().isOver(*portion);
    });
    if (found == portions.end())
        found =
            std::ranges::find_if(portions, [](const Portion* portion) { return portion->is(Portion::State::Free); });
    return found != portions.end() ? *found : nullptr;
}

} // namespace

GHint::GHint(GPatchwork& game, std::string_view pauseKey)
    : m_game(game), m_portion(choosePortion(game)),
      m_pause(static_cast<float>(game.getParamInt(pauseKey, kDefaultPause))) {}

GVec2f GHint::grabPoint(GVec2f near, int reach) const {
    // Searches square rings of growing size: ring 2 tests the row two above from 2 left to 2
    // right, then the same below, left and right. If nothing is hit, the given point comes back.
    for (int ring = 0; ring <= reach; ++ring) {
        const auto radius = static_cast<float>(ring);
        for (const GVec2f side : {GVec2f{0, -1}, {0, 1}, {-1, 0}, {1, 0}}) {
            const GVec2f along{std::abs(side.y), std::abs(side.x)};
            for (int step = -ring; step <= ring; ++step) {
                if (const GVec2f point = near + side * radius + along * static_cast<float>(step);
                    m_portion->isHit(point))
                    return point;
            }
        }
    }
    return near;
}

} // namespace tessarine::viewer::patchwork
