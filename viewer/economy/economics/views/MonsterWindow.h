#pragma once

#include "viewer/economy/economics/views/ItemCells.h"

namespace tessarine::viewer::economy {

/// The windows of a monster: before a battle, after it, and for a win. An index that names no monster does nothing.
class MonsterWindow {
public:
    explicit MonsterWindow(Economy& economy) : m_economy(economy), m_ui(economy.ui) {}

    void show(int index) const;
    void showResult(int index) const;
    void showWin(int index) const;
    /// What its window lists as possible finds.
    [[nodiscard]] ItemCells::Cells cellsOf(int index) const;

private:
    [[nodiscard]] const Monster* monsterAt(int index) const { return elementAt(m_economy.model.monsters, index); }
    void showHeading(const Monster& monster, const std::string& ending) const;
    /// Gives the price of what is missing of it.
    int showRepellent(ItemInfo::Ingredient repellent) const;

    Economy& m_economy;
    const Widgets& m_ui;
};

} // namespace tessarine::viewer::economy
