#pragma once

#include "viewer/core/GObject.h"

#include <map>

namespace tessarine::viewer {

/// What a click of the player has brought and cost him, by how much he had before.
class Balance {
public:
    /// An object is about to change how much it keeps for him.
    void note(GObject& purse, const std::string& parameter);
    /// Whether he has more by now, and nothing less.
    [[nodiscard]] bool isGain(const Engine& engine) const;

private:
    /// By the ids of the objects and the parameters.
    std::map<std::pair<int, std::string>, double> m_before;
};

} // namespace tessarine::viewer
