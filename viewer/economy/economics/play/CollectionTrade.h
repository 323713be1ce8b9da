#pragma once

#include "viewer/economy/economics/Economy.h"

namespace tessarine::viewer::economy {

/// Trades complete collections in, and buys the chargers that this takes.
class CollectionTrade {
public:
    explicit CollectionTrade(Economy& economy) : m_economy(economy) {}

    /// A charger that the items window does not know is never missing.
    [[nodiscard]] int missingUnits(Collection::Entry charger) const;
    [[nodiscard]] bool hasChargers(const Collection& collection) const;
    [[nodiscard]] Price priceOfMissing(const Collection& collection) const;

    /// Opens the charger window instead when chargers are missing.
    void sellCollection(int index) const;
    /// For the collection of the charger window: one unit of a charger, or for any other position all that is missing.
    void buyCharger(int position) const;

private:
    [[nodiscard]] bool buyAllMissing(const Collection& collection) const;

    Economy& m_economy;
};

} // namespace tessarine::viewer::economy
