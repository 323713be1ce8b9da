/*
 * Compares what the player owns now with what he owned before a click. note() records an amount
 * before it changes, and isGain() reads the same purses again through amountIn(), so both sides
 * are measured alike.
 */
#include "viewer/core/scene/Balance.h"

#include "viewer/core/Engine.h"
#include "viewer/core/services/IEconomy.h"

namespace tessarine::viewer {
namespace {

// Both resources of an economy count as one sum, so changing 5 of one into 5 of the other is
// neither gain nor loss.
double amountIn(GObject& purse, const std::string& parameter) {
    if (auto* economy = purse.as<IEconomy>())
        return static_cast<double>(economy->res1()) + economy->res2();
    return toFloat(purse.getParam(parameter.empty() ? "val" : parameter));
}

} // namespace

void Balance::note(GObject& purse, const std::string& parameter) {
    // The first amount stays: after 10, 7 and 12 the comparison is still with 10.
    m_before.try_emplace({purse.id(), parameter}, amountIn(purse, parameter));
}

bool Balance::isGain(const Engine& engine) const {
    bool hasMore = false;
    for (const auto& [purse, before] : m_before) {
        GObject* object = engine.objects.at(purse.first);
        // An object that is gone counts as unchanged.
        const double now = object ? amountIn(*object, purse.second) : before;
        // One loss outweighs all gains: 10 to 15 coins but 3 to 2 keys is no gain.
        if (now < before)
            return false;
        hasMore = hasMore || now > before;
    }
    return hasMore;
}

} // namespace tessarine::viewer
