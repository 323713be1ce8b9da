/*
 * Keeps what a game has won until it reaches the player. Finds are queued in the session and the
 * reward is stored beside them; grant settles both at once if no animation can show the reward,
 * and otherwise leaves them to playCompletionAnimation and the deliveries. Finds travel on flyers,
 * widgets tied to them by flyerId, and those without one are collected directly. The flags
 * isCollected and isPaid let payAhead give everything early while the entries stay queued, so the
 * later arrival pays nothing twice.
 */
#include "viewer/economy/economics/play/Spoils.h"

#include "viewer/economy/economics/EconomyReports.h"
#include "viewer/economy/economics/views/CollectionWindows.h"
#include "viewer/economy/items/GEItems.h"

namespace tessarine::viewer::economy {
namespace {

/// A location gets no anomaly by itself in its first plays.
constexpr int kCalmPlays = 2;

// A flyer is free only in its "hide" state. A missing widget is not free, which deliverGrounded
// relies on for finds without a flyer.
bool isFree(const Widget& flyer) {
    return flyer && flyer.object()->isState("hide");
}

/// What the flyer carries that has arrived, or else the first.
PendingFind takeArrived(std::vector<PendingFind>& finds, const GObject* flyer) {
    // Needs at least one find. A negative position becomes 0, so an unknown sender delivers the
    // first in the queue.
    const int carried = flyer ? positionOf(finds, flyer->id(), &PendingFind::flyerId) : -1;
    const auto arrived = finds.begin() + std::max(carried, 0);
    const PendingFind find = *arrived;
    finds.erase(arrived);
    return find;
}

} // namespace

void Spoils::endGame(GameRef game) const {
    // Comes first, or the reward of the next win would overwrite one that is still unpaid.
    payPendingReward();
    // The energy is charged only if the session's play is this very game. The exchange empties the
    // play, so ending the same game twice charges once.
    if (m_session.play && m_session.play->game == game)
        m_economy.model.resources.addEnergy(-std::exchange(m_session.play, std::nullopt)->cost);
    m_economy.UpdateGlobal();
}

void Spoils::rollDrops(const std::vector<Drop>& drops, bool onlyMissing) const {
    GEItems* items = m_economy.items();
    for (const Drop& drop : drops) {
        // The order matters: an artefact already owned uses up no random draw, and an item is
        // listed in the outcome only if addItem accepted it.
        if (items && !(onlyMissing && items->hasItem(drop.id)) && succeeds(m_economy.engine.random, drop.chance) &&
            items->addItem(drop.id, 1))
            m_session.outcome.drops.push_back(drop.id);
    }
}

// The roller is a copy, so the callbacks changed here do not reach the caller's.
void Spoils::rollFinds(const FindTable& table, FindRoller roller, bool tasksSteerInventory) const {
    roller.taskChance = [this](int id) { return m_economy.taskChance(id); };
    for (const int id : roller.roll(table.collection))
        addFind({id, m_economy.model.collections.findCollectionOfItem(id)});
    GEItems* items = m_economy.items();
    if (!items)
        return;
    if (!tasksSteerInventory)
        roller.taskChance = {};
    // The reservation holds for collection items only. For the inventory, canGive instead limits
    // the roll to items that the items window knows.
    roller.isReserved = {};
    roller.canGive = [items](int id) { return items->findItem(id) != nullptr; };
    m_session.outcome.inventoryItems = roller.roll(table.inventory);
    for (const int id : m_session.outcome.inventoryItems)
        items->addItem(id, 1);
}

// Only queues the find; the collection gets it in collect, but the outcome lists it right away.
void Spoils::addFind(CollectionItem item) const {
    m_session.pendingFinds.push_back({item});
    m_session.outcome.collectionItems.push_back(item.id);
}

// Names the animations for the parts of the reward above 0, as far as their widgets exist. An
// empty result tells grant that there is nothing to wait for.
std::vector<Widget> Spoils::animationsFor(const Reward& reward) const {
    const std::pair<std::string_view, bool> kinds[] = {{"animRes1", reward.price.res1 > 0},
                                                       {"animRes2", reward.price.res2 > 0},
                                                       {"animExp", reward.exp > 0},
                                                       {"animRep", reward.rep > 0}};
    std::vector<Widget> animations;
    for (const auto& [key, isPaid] : kinds) {
        if (isPaid && m_economy.ui[key])
            animations.push_back(m_economy.ui[key]);
    }
    return animations;
}

void Spoils::grant(const PendingReward& pending) const {
    m_session.outcome.reward = pending.reward;
    m_session.pendingReward = pending;
    if (!animationsFor(pending.reward).empty())
        return;
    settle(pending.game.isMonster ? "GEconomics::CompletedMonster 1" : "GEconomics::CompletedLocation 2");
}

void Spoils::settle(const char* saveReason) const {
    if (!m_session.pendingReward && m_session.pendingFinds.empty())
        return;
    const Busy::Scope scope(m_economy.busy);
    payPendingReward();
    // The queue is emptied before the loop, so nothing called from collect can change the vector
    // being walked. Finds that payAhead has already given are skipped by their flag.
    for (PendingFind& find : std::exchange(m_session.pendingFinds, {}))
        collect(find);
    m_economy.save(saveReason);
}

void Spoils::payAhead() const {
    const Busy::Scope scope(m_economy.busy);
    for (PendingFind& find : m_session.pendingFinds)
        collect(find);
    // The flag is set before paying, and pay gets a copy, which stays valid even if the session's
    // reward is cleared meanwhile.
    if (m_session.pendingReward && !std::exchange(m_session.pendingReward->isPaid, true))
        pay(PendingReward(*m_session.pendingReward));
}

// May be called repeatedly for one find; only the first call adds it and reports it.
void Spoils::collect(PendingFind& find) const {
    if (std::exchange(find.isCollected, true))
        return;
    m_economy.model.collections.add(find.item);
    EconomyReports(m_economy).collectionGathered(find.item.collection);
}

void Spoils::collectUncarried() const {
    std::vector<PendingFind>& finds = m_session.pendingFinds;
    const auto isUncarried = [](const PendingFind& find) { return find.flyerId < 0; };
    if (std::ranges::none_of(finds, isUncarried))
        return;
    for (PendingFind& find : finds) {
        if (isUncarried(find))
            collect(find);
    }
    // Where flyers are configured, a find that got none leaves the queue here. Without any, it
    // stays, marked as collected, so that deliverFind can still show it.
    if (!m_economy.object.params().findGroup("flyer").empty())
        std::erase_if(finds, isUncarried);
    m_economy.save("GEconomics::collectUncarried");
}

void Spoils::payPendingReward() const {
    collectUncarried();
    // Taken out before paying, so a nested call finds nothing left to pay.
    const std::optional<PendingReward> pending = std::exchange(m_session.pendingReward, std::nullopt);
    if (pending && !pending->isPaid)
        pay(*pending);
}

void Spoils::pay(const PendingReward& pending) const {
    Reward reward = pending.reward;
    if (Location* location = pending.game.isMonster ? nullptr : m_economy.model.locations.at(pending.game.index)) {
        // The extras must be worked out before settleAnomaly, which may clear the beaten anomaly
        // they depend on. Rewards from monsters get no extras.
        reward = m_economy.model.withExtras(reward, location->progress.beatenAnomaly);
        settleAnomaly(*location, pending);
    }
    m_economy.earn(reward, true);
}

void Spoils::settleAnomaly(Location& location, const PendingReward& pending) const {
    LocationProgress& progress = location.progress;
    // A win over an anomaly ends here, so the same win cannot bring a new one. An override keeps
    // the beaten number in place.
    if (progress.beatenAnomaly >= 0) {
        if (ITasks* tasks = m_economy.tasks())
            tasks->onAnomalyRemoved(pending.game.index, progress.beatenAnomaly, false);
        if (!m_economy.model.effects.getAnomalyOverride())
            progress.beatenAnomaly = kNoAnomaly;
        return;
    }
    // Looks up the level that was played, as the location may have risen since.
    const SkillLevel* played = elementAt(location.levels, pending.skill);
    Random& random = m_economy.engine.random;
    // With two calm plays, a count of 2 fails and 3 passes, so the third play is the first that
    // can bring an anomaly. The chance is drawn only after the other conditions hold.
    if (played && progress.plays > kCalmPlays && m_economy.model.locations.hasRoomForAnomaly() &&
        succeeds(random, played->anomalyChance))
        progress.anomaly = pick(random, played->anomalies, kNoAnomaly);
}

Widget Spoils::loadFlyer(int itemId) const {
    for (const GDataPtr& element : m_economy.object.params().findGroup("flyer")) {
        if (const Widget flyer = m_economy.ui[element->getInt("obj", kNoId)]; isFree(flyer)) {
            const int image = pictureOf(m_economy.engine, itemId);
            return flyer.showImage(image).set("last_res", image);
        }
    }
    // With no free flyer the result is the widget for kNoId, which callers test or simply send
    // into a state.
    return m_economy.ui[kNoId];
}

void Spoils::sendFlyer(PendingFind& find) const {
    if (find.flyerId >= 0)
        return;
    if (const Widget flyer = loadFlyer(find.item.id)) {
        // The id must be set before "wait" is entered: a flyer that takes no time delivers at
        // once, and deliverFind looks for its find by this id. That delivery also erases the find,
        // so the reference must not be used afterwards.
        find.flyerId = flyer.object()->id();
        flyer.enter("wait");
    }
}

void Spoils::launch(const Widget& flyer, const std::string& state, int itemId) const {
    // For "collection" this tries "collection_hl", used only if a task gives the item a chance and
    // the flyer has that state.
    const bool highlighted = flyer && m_economy.taskChance(itemId) > 0 && flyer.object()->findStateName(state + "_hl");
    flyer.enter(highlighted ? state + "_hl" : state);
}

void Spoils::playCompletionAnimation() const {
    // A copy, because the animations started below may pay the session's reward and clear it.
    const std::optional<PendingReward> pending = m_session.pendingReward;
    if (!pending)
        return;
    if (const Monster* monster =
            pending->game.isMonster ? elementAt(m_economy.model.monsters, pending->game.index) : nullptr)
        m_economy.ui[monster->buttonId].enter("disappear");
    // The flyers first: an animation that takes no time goes straight on to the reward.
    std::vector<PendingFind>& finds = m_session.pendingFinds;
    // If three finds wait and the first is delivered at once, the size falls from 3 to 2 and the
    // walk restarts at 0. Finds already on a flyer are passed over by sendFlyer, so restarting
    // launches none twice.
    for (std::size_t i = 0; i < finds.size();) {
        const std::size_t before = finds.size();
        sendFlyer(finds[i]);
        // One that takes no time has delivered its find already, which has moved the others.
        i = finds.size() < before ? 0 : i + 1;
    }
    // After the loop, so only finds for which no flyer was free are collected directly.
    collectUncarried();
    for (const int id : distinct(m_session.outcome.inventoryItems))
        launch(loadFlyer(id), "inventory", id);
    for (const Widget& animation : animationsFor(pending->reward))
        animation.enter("show");
}

void Spoils::deliverFind() const {
    if (m_session.pendingFinds.empty())
        return;
    PendingFind find = takeArrived(m_session.pendingFinds, m_economy.object.sender());
    // Adds nothing if payAhead has been here, but the window and the flyer still show the find.
    collect(find);
    m_economy.save("GEconomics::state ST_COLLECTION_ITEM_FOUND");
    if (const Collection* collection = m_economy.model.collections.at(find.item.collection)) {
        m_economy.ui["txtcolfound"].showText(collection->name);
        CollectionWindows(m_economy).fillFoundItemTable(*collection, m_economy.ui["tblcolfound"], find.item.id, false);
    }
    launch(m_economy.ui[find.flyerId].showPicture(find.item.id), "collection", find.item.id);
    m_economy.ui["wndcolfound"].enter("show");
}

void Spoils::deliverGrounded() const {
    std::vector<PendingFind>& finds = m_session.pendingFinds;
    // Moves to the end the finds whose flyer is back in "hide" and so will not deliver them. The
    // others keep their order, and finds without a flyer stay among them.
    const auto grounded = std::stable_partition(
        finds.begin(), finds.end(), [this](const PendingFind& find) { return !isFree(m_economy.ui[find.flyerId]); });
    if (grounded == finds.end())
        return;
    std::for_each(grounded, finds.end(), [this](PendingFind& find) { collect(find); });
    finds.erase(grounded, finds.end());
    m_economy.save("GEconomics::start");
}

void Spoils::buyRandomFind() const {
    const int price = m_economy.object.getParamInt("rand_res1");
    if (price > m_economy.model.resources.res1.balance || m_economy.level() < 0)
        return;
    const std::vector<int> excluded = m_economy.object.params().getIntArray("rand_excl");
    const std::optional<CollectionItem> item =
        m_economy.model.collections.pickItem(m_economy.engine.random, [&](int id) { return !contains(excluded, id); });
    if (!item)
        return;
    // Paid only once an item has been picked, so a draw that yields none costs nothing.
    m_economy.pay({price, 0});
    m_session.pendingFinds.push_back({*item});
    m_economy.UpdateGlobal();
    // Tested again because UpdateGlobal has run since the find was queued. If no flyer is free,
    // the call below collects it at once.
    if (!m_session.pendingFinds.empty())
        sendFlyer(m_session.pendingFinds.back());
    collectUncarried();
}

void Spoils::playChestAnimation() const {
    for (const int id : m_economy.items() ? m_economy.items()->takeReceived() : std::vector<int>())
        loadFlyer(id).enter("inventory");
}

} // namespace tessarine::viewer::economy
