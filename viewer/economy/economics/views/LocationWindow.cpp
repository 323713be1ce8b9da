/*
 * Fills the window of a location before a play and the result window after it, with shared helpers
 * that take the ending of the parameter names. The way into show may first swap the location for
 * its linked one; from then on the session's shown location, the headings and the costs belong to
 * the final index. What blocks the player is determined last and gives the state that the window
 * enters. The session also receives the energy that the play costs and the cells of the preview
 * table, so these match what is on screen.
 */
#include "viewer/economy/economics/views/LocationWindow.h"

#include "viewer/base/Log.h"
#include "viewer/core/services/OnlineInterfaces.h"
#include "viewer/economy/economics/play/LocationGame.h"
#include "viewer/economy/economics/play/Spoils.h"
#include "viewer/economy/economics/views/Artefacts.h"
#include "viewer/economy/economics/views/ItemCells.h"
#include "viewer/economy/economics/views/MapView.h"
#include "viewer/economy/items/GEItems.h"

namespace tessarine::viewer::economy {

void chooseLeaderboard(const Engine& engine, const std::string& name) {
    // An empty name leaves the leaderboard that was chosen before.
    if (ICloud* cloud = engine.singletons.cloud; cloud && !name.empty())
        cloud->setParam("level", name);
}

void LocationWindow::show(int index, Linked linked) const {
    if (!m_model.locations.at(index))
        return;
    GObject& object = m_economy.object;
    // showLink stands first because it also fills the link's widgets, which must happen even if no
    // switch follows. The random draw stands last and is made only when the other conditions hold.
    // A positive "param2" keeps the given location; it is reset below, so it holds for one call.
    if (showLink(index, "") && object.getParamInt("param2") <= 0 &&
        (linked == Linked::Always || (linked == Linked::HalfTheTime && m_economy.engine.random.below(2) == 1)))
        index = m_model.locations.at(index)->linked;
    Spoils(m_economy).payPendingReward();
    // The window's buttons act on these.
    m_economy.session.shownLocation = index;
    m_economy.showPlace(index, "wndroot");
    object.setParamInt("param2", 0);

    // Never null here: the index was checked on entry, and showLink returns true only if the
    // linked location exists.
    Location& location = *m_model.locations.at(index);
    chooseLeaderboard(m_economy.engine, location.leaderboard);
    showHeading(location, "");
    m_ui["cntlev"].showValue(location.opensAt);
    if (location.level())
        showLevel(location);
    else
        consoleLog("Incorrect skill level");
    // showObstacle fills the widgets of the missing thing before the window enters the state that
    // shows them.
    m_ui["wndroot"].enter(showObstacle(location));
}

void LocationWindow::followLevel() const {
    const Widget window = m_ui["wndroot"];
    const int index = m_economy.session.shownLocation;
    const Location* location = m_model.locations.at(index);
    // Only a window that waits for a level or a purchase is renewed, and only once its location is
    // open. One in another state is left alone.
    if (window && window.object()->isInSight() && location && location->isOpen(m_economy.level()) &&
        (window.object()->isState("open_buy") || window.object()->isState("open_lvl"))) {
        // Called without a link mode, so the window stays with its location and does not jump to
        // the linked one.
        show(index);
        // Whose command has raised the level has not asked for it.
        m_economy.session.placeAsker = nullptr;
    }
}

void LocationWindow::showResult(int index) const {
    const Location* location = m_model.locations.at(index);
    if (!location)
        return;
    m_economy.showPlace(index, "wndroot2");
    Session& session = m_economy.session;
    showLink(index, "2");
    showHeading(*location, "2");
    // The anomaly is the one stored for the last play, not the location's present one, which
    // showLevel uses.
    showRewards(session.outcome.reward, session.lastPlayAnomaly, "2");
    m_ui["wndloclevelitem"].showPicture(session.lastSpecialItem);
    const ItemCells::Cells cells = ItemCells(m_economy).ofOutcome(true);
    ItemCells(m_economy).fill(m_ui["tblcol2"], cells);
    m_ui["notfound2"].setVisible(cells.empty());
    m_ui["wndroot2"].enter("open");
    // Reading the flag also clears it, so one level-up opens this window once.
    if (std::exchange(session.skillLevelUp, false))
        m_ui["wndloclevel"].enter("open");
}

bool LocationWindow::showLink(int index, const std::string& ending) const {
    const Location& location = *m_model.locations.at(index);
    // Without a linked location the link's widgets are left as they are.
    if (!m_model.locations.at(location.linked))
        return false;
    const std::string table = "addloc_table" + ending;
    // With the ending "2" the two tables are "addloc_table2" and "addloc_table2_2".
    const bool open = Artefacts(m_economy).fillArtefactTables(index, table, table + "_2");
    m_ui["addloc_keyico" + ending].showPicture(location.linkedKey);
    m_ui["addloc_root" + ending].enter(open ? "enable" : "disable");
    return open;
}

void LocationWindow::showHeading(const Location& location, const std::string& ending) const {
    m_ui["preview" + ending].showImage(location.preview);
    m_ui["txtname" + ending].showText(location.name);
    m_ui["txtdesc" + ending].showText(location.description);
    m_ui["cntskill" + ending].showValue(location.progress.skill);
    // Without a skill level there is nothing to measure the points against, so the counter and the
    // bar keep their values.
    if (const SkillLevel* level = location.level()) {
        m_ui["cntcurr" + ending].showValue(location.progress.points);
        m_ui["prgskill" + ending].showValue(location.progress.points, level->pointsToAdvance);
    }
}

void LocationWindow::showRewards(const Reward& reward, int anomaly, const std::string& ending) const {
    const auto showOne = [&](const std::string& key, int amount, float anomalyShare, int ItemEffect::*percent) {
        // The factor of the effects contains the amount itself, hence the minus 1. For an amount
        // of 100, a factor of 1.5 and an anomaly share of 0.25, the bonus is 50 + 25 = 75.
        const int bonus = plus(scaled(m_model.effects.factor(percent) - 1, amount), scaled(anomalyShare, amount));
        m_ui[key + ending].showValue(amount);
        m_ui[key + "rep" + ending].showAmount(m_model.resources.getRepScaled(amount));
        // The main counter keeps the plain amount and the bonus is shown apart from it. A bonus of
        // 0 or less counts as none.
        showBonus(key + ending, key + "an" + ending, bonus > 0 ? std::optional(raisedToFives(bonus)) : std::nullopt);
    };
    // An index without a kind, such as kNoAnomaly, falls back to a default one.
    const AnomalyKind kind = valueAt(m_model.locations.anomalyKinds(), anomaly, {});
    showOne("cntres1award", reward.price.res1, kind.res1Share, &ItemEffect::res1);
    showOne("cntexp", reward.exp, kind.expShare, &ItemEffect::exp);
    m_ui["cntres2award" + ending].showValue(reward.price.res2);
}

void LocationWindow::showBonus(const std::string& mainKey, const std::string& bonusKey,
                               std::optional<int> bonus) const {
    // Without a bonus the own counter is set to 0 and hidden, while the main counter gets an empty
    // second value.
    if (const Widget own = m_ui[bonusKey])
        own.showValue(bonus.value_or(0)).setVisible(bonus.has_value());
    else
        m_ui[mainKey].showSecondValue(bonus);
}

void LocationWindow::showLevel(Location& location) const {
    // The caller must have checked that the location has a level.
    const SkillLevel& level = *location.level();
    const PlayCost cost = m_model.costOf(location);
    const int anomaly = showAnomaly(location);
    m_ui["cntleven"].showValue(cost.base);
    // The extra cost appears only for an anomaly of the location itself, as showAnomaly gives
    // kNoAnomaly for a forced one.
    showBonus("cntleven", "cntlevenan", anomaly >= 0 ? std::optional(cost.anomalyExtra) : std::nullopt);
    m_ui["cntlevenrep"].showAmount(std::abs(cost.repDiscount));
    showRewards(level.reward, anomaly, "");
    // Saved, or the next load would draw again and the play would not be the one that was shown.
    if (chooseMode(location, m_economy))
        m_economy.save("GEconomics::showLocationWindow");
    // Comes after chooseMode, which may have changed the mode that this icon shows.
    setSearchModeLook(m_ui["hidmode"], location.progress);
    showFinds(location);
}

int LocationWindow::showAnomaly(const Location& location) const {
    const ItemEffect* forced = m_model.effects.getAnomalyOverride();
    // An override from the effects hides the location's own anomaly. The window then shows the
    // override's text, but the result is kNoAnomaly, so no extras of a kind are added.
    const AnomalyKind* kind = forced ? nullptr : m_model.locations.anomalyKind(location.progress.anomaly);
    const int text = forced ? forced->anomalyText : (kind ? kind->textId : kNoId);
    const int anomaly = kind ? location.progress.anomaly : kNoAnomaly;
    m_ui["anname"].showText(text);
    m_ui["andesc"].showText(text, Sense::Description);
    m_ui["anico"].showPicture(text);
    if (kind) {
        // The two buttons exclude each other: one is enabled when the player holds the kind's
        // item, the other when not.
        const bool held = m_economy.itemCount(kind->item) > 0;
        m_ui["anbtit"].enable(held);
        m_ui["anbtbuy"].enable(!held);
        m_ui["anitem"].showPicture(kind->item).setDimmed(!held);
    }
    m_ui["anroot"].enter(forced || kind ? "show" : "hide");
    return anomaly;
}

void LocationWindow::showFinds(const Location& location) const {
    if (!m_ui["tblcol"].table() || !location.level())
        return;
    FindTable finds = findsAt(location, m_economy);
    m_economy.engine.random.shuffle(finds.collection.items);
    m_economy.engine.random.shuffle(finds.inventory.items);
    // A copy, since the artefacts are appended and the location's own drops must stay as they are.
    std::vector<Drop> drops = location.drops;
    drops.insert(drops.end(), location.artefacts.begin(), location.artefacts.end());
    const ItemCells cells(m_economy);
    // Kept in the session because the order is random. A second call would shuffle again, and a
    // position in the table would then point to another item.
    m_economy.session.previewCells = cells.ofFinds(finds.collection.items, finds.inventory.items, drops);
    cells.fill(m_ui["tblcol"], m_economy.session.previewCells);
}

std::string LocationWindow::showObstacle(const Location& location) const {
    // Out of reach, or not open and without a price, only a higher level helps. In reach and with
    // a price, the location can be bought instead.
    if (!location.isInReach(m_economy.level()) || (!location.isOpen(m_economy.level()) && !location.hasPrice()))
        return "open_lvl";
    if (!location.isOpen(m_economy.level())) {
        m_ui["cntres1price"].showValue(location.price.res1);
        m_ui["cntres2price"].showValue(location.price.res2);
        return "open_buy";
    }
    // Stored for an open location before the key and the needed item are checked, so it is set
    // even if one of them is missing.
    m_economy.session.locationEnergy = m_model.costOf(location).total();
    const std::string energy = m_model.resources.energy < m_economy.session.locationEnergy ? kLacksEnergy : "";
    // While a key still matters, its check decides alone and the level's needed item is not looked
    // at. A missing key also takes precedence over missing energy, as "open_item" gets no ending.
    if (m_economy.items() && location.key.id >= 0 && !location.progress.unlocked)
        return showMissingKey(location) ? "open_item" : "open" + energy;
    return (location.level() && showNeededItem(location.level()->neededItem) ? "open_need_item" : "open") + energy;
}

bool LocationWindow::showMissingKey(const Location& location) const {
    const int id = location.key.id;
    const bool isFresh = location.progress.skill == 0 && location.progress.points == 0;
    // A key amount of 3 asks for 3 pieces. An amount of 0 asks for one piece while skill and
    // points are both 0, and for none afterwards.
    const int needed = location.key.amount >= 1 ? location.key.amount : (isFresh ? 1 : 0);
    if (m_economy.itemCount(id) >= needed || m_model.collections.hasCollectedItem(id))
        return false;
    const Price price = m_economy.findItem(id) ? m_economy.findItem(id)->price : Price();
    m_ui["needitem"].showPicture(id);
    m_ui["needitemtxt"].showText(id);
    m_ui["itemprice"].showValue(price.shown());
    // The items window must exist here, which showObstacle checks before it calls.
    m_ui["itempriceico"].showImage(m_economy.items()->windows().currencyIcon(price));
    // Without a button that leads to it, the player would never get in.
    const bool isForSale = m_economy.isForSale(id) || !m_ui["btnfind"];
    m_ui["btnbuy"].setVisible(isForSale);
    m_ui["btnfind"].setVisible(!isForSale);
    return true;
}

bool LocationWindow::showNeededItem(ItemInfo::Ingredient needed) const {
    // No needed item means that nothing is missing, and the widgets are not touched.
    if (needed.id < 0 || needed.amount < 1)
        return false;
    const int held = m_economy.itemCount(needed.id);
    m_ui["needitico"].showPicture(needed.id);
    m_ui["needitname"].showText(needed.id);
    m_ui["needitneed"].showValue(needed.amount);
    m_ui["needithave"].showValue(held);
    m_ui["needitbuy"].setVisible(held < needed.amount && m_economy.isForSale(needed.id));
    if (GEItems* items = m_economy.items())
        items->offerAt(m_ui["needitbuy"].object(), needed.id);
    // The widgets are filled even if the player has enough; only the result tells whether the
    // state for a needed item applies.
    return held < needed.amount;
}

} // namespace tessarine::viewer::economy
