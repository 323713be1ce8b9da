#pragma once

#include <string_view>

namespace tessarine::viewer {
class GObject;
}

namespace tessarine::viewer::match3 {

/// The items behind a battle's bonuses, and their buttons. For the state "bonusskip", the parameter "itskip" names the
/// item and "bskip" the button. Without an item store nothing happens here.
class BattleItems {
public:
    explicit BattleItems(GObject& battle) : m_battle(battle) {}

    void take(std::string_view bonusState) const;
    /// The same for an item that has an effect of its own.
    void use(std::string_view bonusState) const;
    /// Disables the buttons of the items that the player has none of.
    void refreshButtons() const;

private:
    [[nodiscard]] int idOf(std::string_view prefix, std::string_view bonusState) const;

    GObject& m_battle;
};

} // namespace tessarine::viewer::match3
