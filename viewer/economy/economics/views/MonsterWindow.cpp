/*
 * Fills and opens the three windows of a monster: wndroot3 before a battle, wndroot4 with its
 * outcome, and a win window that the monster itself names. The public methods look the index up
 * through monsterAt and stop when it finds nothing. What show displays comes from the monster's
 * current level and from the player's energy and items, while showResult reads the outcome kept in
 * the session, so that must be in place before it is called. The widgets are filled first and the
 * window's state is entered last.
 */
#include "viewer/economy/economics/views/MonsterWindow.h"

#include "viewer/economy/economics/play/MonsterGame.h"
#include "viewer/economy/economics/views/LocationWindow.h"

namespace tessarine::viewer::economy {

void MonsterWindow::showHeading(const Monster& monster, const std::string& ending) const {
    m_ui["preview" + ending].showPicture(monster.name);
    m_ui["txtname" + ending].showText(monster.name);
    m_ui["txtdesc" + ending].showText(monster.name, Sense::Description);
}

ItemCells::Cells MonsterWindow::cellsOf(int index) const {
    const std::optional<MonsterLevel> level = monsterAt(index) ? monsterAt(index)->level() : std::nullopt;
    // A monster without a level gives an empty list, just as a missing monster does, so callers
    // can't tell the two apart.
    if (!level)
        return {};
    return ItemCells(m_economy).ofFinds(level->finds.collection.items, level->finds.inventory.items,
                                        monsterAt(index)->drops);
}

void MonsterWindow::show(int index) const {
    const Monster* monster = monsterAt(index);
    if (!monster)
        return;
    GObject& object = m_economy.object;
    m_economy.showPlace(index, "wndroot3");
    chooseLeaderboard(m_economy.engine, monster->leaderboard);
    showHeading(*monster, "3");
    // The place and the heading are already shown at this point, but without a level the counters
    // stay as they were and the window's state isn't entered.
    const std::optional<MonsterLevel> level = monster->level();
    if (!level)
        return;
    object.setParamInt("last_monster_lev", monster->progress.skill);
    object.setParamInt("last_monster_max", monster->progress.highestSkill);
    object.setParamInt("last_monster_max_1", monster->progress.highestWon);
    // The cost is also kept in the session, and the same number decides below whether kLacksEnergy
    // is added to the state.
    const int cost = m_economy.session.monsterEnergy = m_economy.model.costOf(*level);
    m_ui["cntleven3"].showValue(cost);
    m_ui["cntres1award3"].showValue(level->reward.price.res1);
    m_ui["cntexp3"].showValue(level->reward.exp);
    ItemCells(m_economy).fill(m_ui["tblcol3"], cellsOf(index));
    const int price = showRepellent(monster->repellent);
    // A fight on the map's own screen goes on.
    if (!m_economy.session.play)
        Battle(m_economy, *monster).reset();
    // With a repellent still to be paid for and 4 energy against a cost of 6, this enters
    // "open_item" with kLacksEnergy appended. Energy equal to the cost is enough.
    m_ui["wndroot3"].enter(std::string(price > 0 ? "open_item" : "open") +
                           (m_economy.model.resources.energy < cost ? kLacksEnergy : ""));
}

int MonsterWindow::showRepellent(ItemInfo::Ingredient repellent) const {
    const ItemInfoPtr item = m_economy.findItem(repellent.id);
    const int held = m_economy.itemCount(repellent.id);
    // Only the missing units are priced: 5 needed, 3 held and a shown price of 10 give 20. Holding
    // 7 gives 0, since the difference is cut off at zero, and an unknown item costs 0 as well.
    const int price = item ? times(std::max(minus(repellent.amount, held), 0), item->price.shown()) : 0;
    m_ui["itemico3"].showImage(item ? item->icon : kNoId);
    m_ui["cntitemn3"]
        .showValue(item ? repellent.amount : 0)
        .showSecondValue(item && !m_ui["cntitemh3"] ? std::optional(held) : std::nullopt);
    m_ui["cntitemh3"].showValue(held);
    m_ui["cntitemp3"].showValue(price);
    m_ui["btnitem3"].setVisible(price > 0);
    return price;
}

void MonsterWindow::showResult(int index) const {
    if (!monsterAt(index))
        return;
    m_economy.showPlace(index, "wndroot4");
    // The finds and the rewards come from the session's last outcome. The index only chooses the
    // place and the heading.
    const ItemCells::Cells cells = ItemCells(m_economy).ofOutcome(false);
    m_ui["notfound4"].setVisible(cells.empty());
    showHeading(*monsterAt(index), "4");
    m_ui["cntres1award4"].showValue(m_economy.session.outcome.reward.price.res1);
    m_ui["cntexp4"].showValue(m_economy.session.outcome.reward.exp);
    ItemCells(m_economy).fill(m_ui["tblcol4"], cells);
    m_ui["wndroot4"].enter("open");
}

void MonsterWindow::showWin(int index) const {
    const Monster* monster = monsterAt(index);
    if (!monster || !monster->level())
        return;
    m_ui[monster->winTextId].showText(monster->level()->text);
    // A skill of 3 with a highest win of 2 enters "open_win"; once the highest win has reached 3,
    // it is "open".
    m_ui[monster->winWindowId].enter(monster->progress.highestWon < monster->progress.skill ? "open_win" : "open");
}

} // namespace tessarine::viewer::economy
