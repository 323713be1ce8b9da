/*
 * Notices a change of player by comparing elements of the options rather than indices, so one who
 * starts afresh under the same index counts as another.
 */
#include "viewer/core/options/KnownPlayer.h"

#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

GDataPtr currentPlayer(const Engine& engine) {
    GOptions* options = engine.singletons.options;
    return options ? options->sharedPlayerGroup() : nullptr;
}

} // namespace

bool KnownPlayer::hasChanged(const Engine& engine) const {
    return !m_met.empty() && m_met.back() != currentPlayer(engine);
}

bool KnownPlayer::follow(const Engine& engine) {
    const GDataPtr current = currentPlayer(engine);
    if (!current || current == element())
        return false;
    const bool isAnother = !m_met.empty();
    // A player met before moves to the back instead of being listed twice: A, B with A current
    // becomes B, A.
    std::erase(m_met, current);
    m_met.push_back(current);
    return isAnother;
}

bool KnownPlayer::hasMet(const Engine& engine) const {
    return std::ranges::count(m_met, currentPlayer(engine)) > 0;
}

} // namespace tessarine::viewer
