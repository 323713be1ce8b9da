#include "viewer/games/match3/battle/Duel.h"

#include "viewer/base/GData.h"

namespace tessarine::viewer::match3 {

Fighter::Hit Fighter::suffer(int amount) {
    const Hit hit = shields.isEmpty() ? Hit::HitPoints : Hit::Shields;
    (hit == Hit::Shields ? shields : hitPoints).take(amount);
    return hit;
}

Duel Duel::read(const GData& params) {
    constexpr int kUsualMost = 1000;
    constexpr int kUsualStrike = 100;
    const auto full = [&](const char* key) {
        const int most = params.getInt(key, kUsualMost);
        return Gauge{most, most};
    };
    Duel duel{.player = {full("pshields"), full("php")},
              .enemy = {full("eshields"), full("ehp")},
              .strike = params.getInt("strike", kUsualStrike)};
    // One without any would count as beaten, also where the battle goes by time or turns.
    duel.enemy.hitPoints.value = std::max(params.getInt("begehp", kUsualMost / 2), 1);
    return duel;
}

} // namespace tessarine::viewer::match3
