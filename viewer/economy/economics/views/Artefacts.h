#pragma once

#include "viewer/economy/economics/Economy.h"

namespace tessarine::viewer::economy {

/// The artefacts that open a location's linked one: their tables, their window and their purchase.
/// An index that names no location does nothing.
class Artefacts {
public:
    explicit Artefacts(Economy& economy) : m_economy(economy) {}

    /// Whether the player has all that it takes to go to the linked location.
    [[nodiscard]] bool canSwitch(int index) const;
    /// Fills two tables alike, and tells whether no artefact is missing.
    bool fillArtefactTables(int index, std::string_view firstKey, std::string_view secondKey) const;
    void showArtefactWindow(int index, bool open) const;
    void buy(int index, int position) const;
    /// Stops at the first that cannot be bought.
    void buyMissing(int index) const;

private:
    [[nodiscard]] std::span<const Drop> artefactsOf(int index) const;
    void refill(int index) const;

    Economy& m_economy;
};

} // namespace tessarine::viewer::economy
