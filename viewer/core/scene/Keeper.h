#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer {

/// An object that does not forget what its states have brought it as it begins anew, because that is stored or done
/// outside the game.
class Keeper {
public:
    virtual ~Keeper() = default;
    [[nodiscard]] virtual bool keeps() const { return true; }
    /// Whether one of its parameters is stored as well. Others last until the game is closed.
    [[nodiscard]] virtual bool stores(std::string_view) const { return false; }
};

/// Whether an object has for longer than a visit what a state brings it, or a parameter.
[[nodiscard]] bool keeps(const GObject& object, std::string_view parameter = {});

} // namespace tessarine::viewer
