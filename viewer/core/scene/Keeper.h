#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer {

/// An object that does not forget what its states have brought it as it begins anew, because that is stored or done
/// outside the game.
class Keeper {
public:
    virtual ~Keeper() = default;
    /// What a state has brought it.
    [[nodiscard]] virtual bool keeps(std::string_view /*state*/) const { return true; }
    /// Whether one of its parameters is stored as well. Others last until the game is closed.
    [[nodiscard]] virtual bool stores(std::string_view) const { return false; }
    /// Whether one only says how much a state brings that is given with it.
    [[nodiscard]] virtual bool isAmount(std::string_view /*path*/, std::string_view /*state*/) const { return true; }
};

// Whether an object has for longer than a visit what a state brings it, or what a parameter is set to.
[[nodiscard]] bool keepsState(const GObject& object, std::string_view state);
[[nodiscard]] bool keepsParam(const GObject& object, std::string_view path);
/// Whether a command gives an object something that it keeps, and a parameter only says how much.
[[nodiscard]] bool isAmountOfGift(const GObject& object, const GData& command);

} // namespace tessarine::viewer
