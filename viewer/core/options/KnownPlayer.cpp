#include "viewer/core/options/KnownPlayer.h"

#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"

namespace tessarine::viewer {
namespace {

GDataPtr currentPlayer(const Engine& engine) {
    GOptions* options = engine.singletons.options;
    return options ? options->sharedPlayerGroup() : nullptr;
}

} // namespace

bool KnownPlayer::hasChanged(const Engine& engine) const {
    return m_element && m_element != currentPlayer(engine);
}

bool KnownPlayer::follow(const Engine& engine) {
    const bool isAnother = hasChanged(engine);
    m_element = currentPlayer(engine);
    return isAnother;
}

} // namespace tessarine::viewer
