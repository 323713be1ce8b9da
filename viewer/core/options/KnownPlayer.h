#pragma once

#include "viewer/base/GData.h"

namespace tessarine::viewer {

class Engine;

/// Whose values an object has. It asks here whether another player has taken over since, and one who starts afresh
/// counts as another. What the same step gives to the new player is already his.
class KnownPlayer {
public:
    /// False while nobody is known, and without options.
    [[nodiscard]] bool hasChanged(const Engine& engine) const;
    /// Takes the current player for the known one from now on, and tells whether he is another.
    bool follow(const Engine& engine);

private:
    /// Kept, so that no later player's element takes its place in memory.
    GDataPtr m_element;
};

} // namespace tessarine::viewer
