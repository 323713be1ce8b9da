#pragma once

#include "viewer/base/GData.h"

#include <array>
#include <string>

namespace tessarine::viewer {

/// What a player has paid for of an economy's two currencies, in total for each run of the game, and for each purchase
/// that lasts, which all his devices have. It lies among the values that the economy keeps for the player, so that of
/// two games that become one neither loses what was bought.
class BoughtCurrencies {
public:
    using Amounts = std::array<int, 2>;

    /// Of the economy with these values.
    explicit BoughtCurrencies(GData& economy) : m_economy(economy) {}

    [[nodiscard]] Amounts total() const;
    void add(const std::string& source, const Amounts& amounts);
    [[nodiscard]] bool has(const std::string& source) const;
    /// Credits the economies of a player with what was bought in his other game and is not known here.
    static void join(GData& player, const GData& otherGame);

private:
    void join(const GData& installs);

    GData& m_economy;
};

} // namespace tessarine::viewer
