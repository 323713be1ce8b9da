/*
 * Keeps the buttons of locations and monsters on the map in step with the player's level, and
 * leads the player to where something can be found. Searches end in a highlighted location, an
 * opened monster or the list of collections, depending on what is known about the target. Monsters
 * are opened and the stage is focused by setting a parameter first and then sending a state, which
 * needs that order.
 */
#include "viewer/economy/economics/views/MapView.h"

#include "viewer/economy/common/Elements.h"
#include "viewer/economy/economics/play/LocationGame.h"
#include "viewer/economy/economics/views/CollectionWindows.h"

namespace tessarine::viewer::economy {
namespace {

constexpr int kDefaultLocationsGoal = 10;

} // namespace

void setSearchModeLook(const Widget& icon, const LocationProgress& progress) {
    // A blitz play with icons gives "blitz_icon", a plain one with texts gives "text".
    const char* look =
        progress.mode == SearchMode::Icons ? "icon" : (progress.mode == SearchMode::Differences ? "diff" : "text");
    icon.enter(std::string(progress.blitz ? "blitz_" : "") + look);
}

void MapView::update() const {
    bool drawn = false;
    int open = 0;
    for (Location& location : m_model.locations.all()) {
        // chooseMode stands before the "or" so that it runs for every location. The other way
        // round, the first one that reports a change would keep the rest from being handled.
        drawn = chooseMode(location, m_economy) || drawn;
        open += updateLocationButton(location) ? 1 : 0;
    }
    // One save after the loop covers the changes of all locations.
    if (drawn)
        m_economy.save("GEconomics::state ST_UPDATE");
    if (open >= m_economy.object.getParamInt("achlocn", kDefaultLocationsGoal))
        reportAchievement(m_economy.engine, {m_economy.object.getParamStr("achloc")});
    for (const Monster& monster : m_model.monsters) {
        const Widget button = m_economy.ui[monster.buttonId];
        // The upper bound is exclusive: with shownFrom 5 and hiddenFrom 10 the monster shows on
        // levels 5 to 9. "show" is entered only from "hide", so a button in another state is not
        // disturbed.
        if (m_economy.level() < monster.shownFrom || m_economy.level() >= monster.hiddenFrom)
            button.enter("hide");
        else if (button && button.object()->getStateName() == "hide")
            button.enter("show");
    }
}

void MapView::reset() const {
    for (const Location& location : m_model.locations.all())
        m_economy.ui[location.buttonId].enterFirstState();
    for (const Monster& monster : m_model.monsters)
        m_economy.ui[monster.buttonId].enterFirstState();
    for (const char* key : {"wndroot", "wndroot3"}) {
        // The prefix also catches states such as "open_buy" and "open_lvl"; a window in another
        // state is left alone.
        if (const Widget window = m_economy.ui[key]; window && window.object()->getStateName().starts_with("open"))
            window.enterFirstState();
    }
}

bool MapView::updateLocationButton(const Location& location) const {
    m_economy.ui[location.counterId].showValue(location.opensAt);
    const Widget button = m_economy.ui[location.buttonId];
    const bool open = location.isOpen(m_economy.level());
    // A location that is neither open nor can be bought keeps the state of its button.
    if (open)
        button.enterOnce(location.progress.anomaly < 0 ? "open" : numbered("anomaly_", location.progress.anomaly));
    else if (location.isInReach(m_economy.level()) && location.hasPrice())
        button.enterOnce("can_buy");
    setSearchModeLook(m_economy.ui[location.modeIconId], location.progress);
    // An open location without a button on the map does not count towards the achievement.
    return open && button;
}

void MapView::highlight(int index) const {
    const Location* location = m_model.locations.at(index);
    // An unknown index ends in kNoId, so callers may pass the result of a search that failed.
    const Widget button = m_economy.ui[location ? location->buttonId : kNoId];
    if (!button)
        return;
    button.enter("highlight");
    if (GObject& stage = button.object()->getStage(); stage.getType() == TypeCode::Stage) {
        // The object is named before the state is sent, so that the stage has its target when it
        // gets "focus".
        stage.setParamInt("focObj", button.object()->id());
        stage.state("focus", &m_economy.object);
    }
}

bool MapView::openMonster(int index) const {
    if (!elementAt(m_model.monsters, index))
        return false;
    m_economy.object.setParamInt("param", index);
    m_economy.object.state("monster", &m_economy.object);
    return true;
}

int MapView::locationFor(int itemId) const {
    // A location that is open at the player's level wins. Only if there is none does a closed one
    // come into question, so the player still sees where the item is.
    const int open = m_model.locations.findLocationForItem(itemId, m_economy.level());
    return open >= 0 ? open : m_model.locations.findLocationForItem(itemId);
}

void MapView::searchItem(int itemId) const {
    if (itemId < 0)
        return;
    if (const int location = locationFor(itemId); location >= 0)
        return highlight(location);
    // Locations come before monsters, and collections that give the item as their reward are the
    // last resort.
    if (openMonster(pickMonsterForItem(m_model.monsters, itemId, m_economy.engine.random)))
        return;
    if (const Collection* rewarding =
            m_model.collections.at(positionOf(m_model.collections.all(), itemId, &Collection::rewardItem)))
        CollectionWindows(m_economy).fillCollectionsWindow(kNoId, rewarding->name);
}

void MapView::searchTask() const {
    // Without tasks, the item that was opened last takes the place of a task's target.
    if (!m_economy.tasks())
        return searchItem(m_economy.session.collectionItem);
    const SearchTarget target = m_economy.tasks()->searchTarget();
    // The target's fields are tried in a fixed order: monster, item, collection, location, then
    // anomaly. If none of them applies, a random location is highlighted.
    if (target.handled || openMonster(target.monster))
        return;
    if (target.item >= 0)
        searchItem(target.item);
    else if (target.collection >= 0)
        CollectionWindows(m_economy).fillCollectionsWindow(kNoId, target.collection);
    else if (m_model.locations.at(target.location))
        highlight(target.location);
    else
        highlight(target.anomaly ? m_model.locations.findAnomalyLocation(*target.anomaly)
                                 : m_economy.pickRandomLocation());
}

void MapView::searchCharger(int position) const {
    const Collection* collection = m_model.collections.at(m_economy.session.chargedCollection);
    const Collection::Entry* charger = collection ? elementAt(collection->chargers, position) : nullptr;
    // Here a monster comes before a location, the reverse of searchItem.
    if (charger && !openMonster(pickMonsterForItem(m_model.monsters, charger->id, m_economy.engine.random)))
        highlight(locationFor(charger->id));
}

} // namespace tessarine::viewer::economy
