#pragma once

#include "viewer/economy/economics/Economy.h"

namespace tessarine::viewer::economy {

/// A battle with a monster, from its start to its outcome. An index that names no monster does nothing.
class MonsterGame {
public:
    enum class End { Won, Lost, DrivenOff };

    explicit MonsterGame(Economy& economy) : m_economy(economy), m_monsters(economy.model.monsters) {}

    void startMonster(int index) const;
    /// Sets up once more the battle that was being fought when the program ended.
    void resume(const Play& play) const;
    /// Whether the player has what drives it off. An item that the items window does not know is not asked for.
    [[nodiscard]] bool canDriveOff(int index) const;
    void CompletedMonster(int index, End end) const;
    /// Buys what is missing of the item that drives it off.
    void buyMonsterItem(int index) const;

private:
    void prepare(Monster& monster, const MonsterLevel& level) const;
    void win(Monster& monster, int index, bool scores) const;
    void lose(Monster& monster) const;

    Economy& m_economy;
    std::vector<Monster>& m_monsters;
};

/// The battle object of a monster, which this library knows only by its parameters and states.
class Battle {
public:
    Battle(Economy& economy, const Monster& monster);

    /// Gives it the monster's skill level, and makes it forget how it has adapted to the player.
    void reset() const;
    /// Sets it and its boards up for a fight.
    void prepare(const MonsterLevel& level) const;

private:
    void setUp(const MonsterLevel& level) const;
    /// What is kept or saved of a fight belongs to that one alone. So a game that is kept between visits goes on only
    /// with its own, and one that is saved finds the number of the present one in "fight". True when it was in another,
    /// and is to begin anew.
    [[nodiscard]] bool joinFight(const Widget& game) const;

    const Monster& m_monster;
    const Widgets& m_ui;
    Widget m_object;
};

} // namespace tessarine::viewer::economy
