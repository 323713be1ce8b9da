/*
 * Connects the economy's core to the engine: it owns the `Economy` and its clock, and translates
 * loading, starting, timing, broadcasts, states and the item interface into calls on them. Callers
 * reach the core through `core()`, which initialises it on demand and catches up first.
 * `resumePlay` has to put a resumed play into the session before that initialisation, and `start`
 * then loads, sorts out the session and refreshes. Methods that use `m_economy` directly either
 * follow a call of `core()` or must work without forcing the initialisation.
 */
#include "viewer/economy/economics/GEconomics.h"

#include "viewer/base/Log.h"
#include "viewer/core/services/OnlineInterfaces.h"
#include "viewer/economy/common/Elements.h"
#include "viewer/economy/common/Screens.h"
#include "viewer/economy/economics/EconomyAssets.h"
#include "viewer/economy/economics/EconomyClock.h"
#include "viewer/economy/economics/EconomyCommands.h"
#include "viewer/economy/economics/EconomyReports.h"
#include "viewer/economy/economics/Resumption.h"
#include "viewer/economy/economics/SavedPlay.h"
#include "viewer/economy/economics/play/LocationGame.h"
#include "viewer/economy/economics/play/MonsterGame.h"
#include "viewer/economy/economics/play/Spoils.h"
#include "viewer/economy/economics/play/WayBack.h"
#include "viewer/economy/economics/views/EffectsPanel.h"
#include "viewer/economy/economics/views/MapView.h"
#include "viewer/economy/items/GEItems.h"

namespace tessarine::viewer {

using namespace economy;

namespace {

/// Whoever starts on the screen of a game plays that one, though he has not chosen it on the map.
std::optional<Play> gameOn(const Economy& economy, int screen) {
    // Without a map, or on the map itself, no game can be under way. Locations are searched before
    // monsters, so a screen that both name counts as the location's.
    const GScreen* map = findMap(economy);
    if (!map || map->id() == screen)
        return std::nullopt;
    const EconomyModel& model = economy.model;
    Play play{.origin = map->id(), .screen = screen};
    if (const int index = positionOf(model.locations.all(), true,
                                     [screen](const Location& each) {
                                         return each.scene.screen == screen || each.secondScene.screen == screen;
                                     });
        index >= 0) {
        const Location& location = *model.locations.at(index);
        play.game = {index, false};
        play.cost = model.costOf(location).total();
        // A location may be played on either of two screens, each with its own list. If both are
        // the same screen, the first scene's list is taken.
        play.listId = (location.scene.screen == screen ? location.scene : location.secondScene).listId;
    } else if (const int monster = positionOf(model.monsters, screen, &Monster::screen); monster >= 0) {
        const std::optional<MonsterLevel> level = model.monsters[static_cast<std::size_t>(monster)].level();
        play.game = {monster, true};
        // A monster without a level is still resumed, at no cost.
        play.cost = level ? model.costOf(*level) : 0;
    } else {
        return std::nullopt;
    }
    return play;
}

/// Known before the economy is initialised.
bool namesScreen(const GData& params, int screen) {
    const auto isThere = [screen](const GDataPtr& game) {
        return game->getInt("scr", kNoId) == screen || game->getInt("addscr", kNoId) == screen;
    };
    return std::ranges::any_of(params.findGroup("loc_hid"), isThere) ||
           std::ranges::any_of(params.findGroup("monster"), isThere);
}

} // namespace

// The clock is built from the economy, so `m_economy` has to be declared before `m_clock`: members
// are initialised in the order of their declaration.
GEconomics::GEconomics(Engine& engine, GDataPtr params)
    : IItemEconomy(engine, std::move(params)), m_economy(std::make_unique<Economy>(*this)),
      m_clock(std::make_unique<EconomyClock>(*m_economy)) {}

// Defined here, where `Economy` and `EconomyClock` are complete types, as the `unique_ptr` members
// need in order to delete them.
GEconomics::~GEconomics() = default;

StateNames GEconomics::stateNames() const {
    return commandNames();
}

void GEconomics::onLoaded() {
    engine().services.registerService<Resumption>().add(*this);
}

// A saved play is preferred, and the current screen is the second choice. If the player does not
// go on, the saved play is forgotten before it is looked for.
void GEconomics::resumePlay(bool goesOn) {
    const SavedPlay saved(engine().options(), id());
    if (!goesOn)
        saved.forget();
    const std::optional<Play> play = saved.load();
    const int screen = engine().navigation.currentScreenId;
    // Tested on the raw parameters, so that a screen which has nothing to do with a game does not
    // force the economy to initialise.
    if (!play && !namesScreen(params(), screen))
        return;
    Session& session = m_economy->session;
    // First, since the initialisation may save.
    session.play = play;
    if (play)
        session.origin = play->origin;
    (void)core();
    // Only now, after `core()`, since `gameOn` searches the model's locations and monsters.
    if (!play)
        session.play = gameOn(*m_economy, screen);
    if (session.play && session.play->game.isMonster)
        MonsterGame(*m_economy).resume(*session.play);
    else if (session.play)
        LocationGame(*m_economy).resume(*session.play);
}

void GEconomics::joinMap() {
    for (GObject* object : {getParamObject("items"), static_cast<GObject*>(this), getParamObject("tasks")}) {
        // An object that already belongs to a screen stays where it is.
        if (!object || screenOf(*object))
            continue;
        (void)core();
        const GScreen* map = designedMap(*m_economy);
        // A game without one may have its shop and its tasks anywhere.
        for (const int screenId : engine().navigation.screenIds) {
            auto* screen = engine().getObject<GScreen>(screenId);
            // With a map, the object joins that one screen. Without one, it joins each screen that
            // is neither global nor named by a game.
            if (screen && (map ? screen == map : !screen->isGlobal() && !namesScreen(params(), screenId)))
                accompany(*screen, *object);
        }
    }
}

void GEconomics::joinDisplays() {
    m_economy->fillCounters();
    // The known player lives inside the callback and is kept from frame to frame. The counters are
    // filled again only when `follow` answers true.
    inEachFrame(*this, [this, player = KnownPlayer()]() mutable {
        if (player.follow(engine()))
            m_economy->fillCounters();
    });
    for (const int screenId : engine().navigation.screenIds) {
        auto* screen = engine().getObject<GScreen>(screenId);
        if (!screen || screen->isGlobal() || screen == screenOf(*this))
            continue;
        // The callback may outlive this object, so it holds a handle and tests it before use.
        // Displays are looked up at each visit, not when the callback is set.
        atEachVisit(*screen, [screen, self = Handle<GEconomics>(this)] {
            if (!self || !self->hasDisplayOn(*screen))
                return;
            self->core().UpdateGlobal();
        });
    }
}

// A display is an object named by one of this object's parameters that begin with "cnt". It counts
// if its root is the screen.
bool GEconomics::hasDisplayOn(const GObject& screen) const {
    return std::ranges::any_of(params().attrs(), [&](const GData::Attribute& each) {
        GObject* display = each.name.starts_with("cnt") ? getParamObject(each.name) : nullptr;
        return display && &display->getRoot() == &screen;
    });
}

void GEconomics::readParams() {
    m_economy->define();
}

void GEconomics::reset() {
    if (ICloud* cloud = engine().singletons.cloud)
        cloud->setEconomy(*this);
    // The two resting states are just recorded. Any other first state is entered through `state`,
    // so its command runs.
    if (const std::string first = getParamStr("state", "idle"); first == "idle" || first == "init")
        recordState(0);
    else
        state(first);
}

// Does nothing once an initialisation has taken place. `operation` serves only the log.
void GEconomics::forceInit(const char* operation) {
    if (initCount() == 0) {
        logMessage("\nGEconomics::%s Forced init!", operation);
        init();
    }
}

Economy& GEconomics::core() {
    ensureInit();
    m_economy->catchUp();
    return *m_economy;
}

void GEconomics::start() {
    GObject::start();
    // Loading comes before the session is examined. A play whose screen is negative, and so has no
    // screen of its own, is kept and marked as left, while one given up by returning to its origin
    // is dropped.
    core().Load();
    // Whoever is back where he began a game on another screen has given it up.
    if (Session& session = m_economy->session; session.play && session.play->screen >= 0 &&
                                               session.play->screen != engine().navigation.currentScreenId &&
                                               session.origin == engine().navigation.currentScreenId)
        session.play.reset();
    else if (session.play && session.play->screen < 0)
        session.play->isLeft = true;
    refresh();
    // The flag is set as it is read, so the consistency check runs at the first start only.
    if (!std::exchange(m_checked, true))
        checkConsistency(*m_economy);
}

void GEconomics::refresh() {
    const Busy::Scope scope(m_economy->busy);
    m_clock->announceEndedEffects();
    Spoils(*m_economy).deliverGrounded();
    // The flag is cleared as it is read, so spoils left behind are settled by one refresh and not
    // again by the next.
    if (std::exchange(m_economy->session.spoilsLeftBehind, false))
        Spoils(*m_economy).settle("GEconomics::start");
    showEffectsPanel(*m_economy);
    m_economy->update();
}

void GEconomics::timer(float dt) {
    GObject::timer(dt);
    // A change of player resets the map and refreshes everything before any time is counted, so
    // the clock advances on the new player's state.
    if (core().takePlayerChange()) {
        MapView(*m_economy).reset();
        refresh();
    }
    const Busy::Scope scope(m_economy->busy);
    // The clock gets whole, non-negative steps: 16.7 becomes 16, and -3 becomes 0.
    m_clock->advance(std::max(truncateToInt(dt), 0));
}

void GEconomics::getResources(ResourceLists& lists) {
    GObject::getResources(lists);
    addEconomyImages(core(), lists);
}

void GEconomics::sayToAll(Broadcast message) {
    if (message == Broadcast::Resume) {
        // Loaded before saving, or the state from before the pause would be written over what is
        // stored.
        core().Load();
        save("GEconomics::sayToAll SAY_TO_ALL_APP_RESUME");
        refresh();
    } else if (message == Broadcast::Pause) {
        EconomyReports(core()).suspended();
        save("GEconomics::sayToAll SAY_TO_ALL_APP_SUSPEND");
    } else if (message == Broadcast::Close) {
        // Settled first, so that the save below includes the result.
        Spoils(core()).settle("GEconomics::sayToAll close");
        save("GEconomics::sayToAll close");
    }
    GObject::sayToAll(message);
}

void GEconomics::setParam(std::string_view path, std::string_view value) {
    GObject::setParam(path, value);
    // A new parameter counts as not used yet, even if it has the same value as the last. This goes
    // to `m_economy` directly, so setting parameters does not force the initialisation.
    if (path == "param")
        m_economy->session.isParamUsed = false;
}

int GEconomics::enterNamedState(std::string_view name, GObject* sender) {
    logStateRequest(*this, name, sender);
    return GObject::enterNamedState(name, sender);
}

void GEconomics::enterState(int code) {
    forceInit("state");
    // Recorded before the command runs, so a state that the command itself enters is not
    // overwritten afterwards.
    recordState(code);
    runCommand(core(), code);
}

int GEconomics::level() {
    return core().level();
}

int GEconomics::res1() {
    return core().model.resources.res1.balance;
}

int GEconomics::res2() {
    return core().model.resources.res2.balance;
}

int GEconomics::levelForExp(int total) {
    return core().model.tables.levelForExp(total);
}

void GEconomics::addRes1(int amount, bool bonus) {
    core().addRes1(amount, bonus);
}

void GEconomics::addRes2(int amount, bool bonus) {
    core().addRes2(amount, bonus);
}

void GEconomics::addBought(int res1, int res2, const std::string& lasting) {
    core().addBought({res1, res2}, lasting);
}

bool GEconomics::hasBought(const std::string& lasting) {
    return core().hasBought(lasting);
}

std::vector<IEconomy::Holdings> GEconomics::holdings() {
    Collections& collections = core().model.collections;
    std::vector<Holdings> all;
    // Goes through the rows in the order of the list and ends at the first one without a
    // collection.
    for (int row = 0; const Collection* collection = collections.at(collections.indexOfRow(row)); ++row)
        all.push_back({collection->giftLevel, collection->items});
    return all;
}

bool GEconomics::addCollectionItem(int id) {
    return core().model.collections.addCollectionItem(id);
}

bool GEconomics::removeCollectionItem(int id) {
    return core().model.collections.removeCollectionItem(id);
}

IItems* GEconomics::items() {
    return core().items();
}

void GEconomics::save(const char* reason) {
    forceInit("save");
    core().save(reason);
}

// The effects add to a base of 1 and do not multiply each other: effects of 1 and 2 give 4, and
// none gives 1.
int GEconomics::getPurchaseMultiplier() {
    return plus(1, core().model.effects.sum(&ItemEffect::purchases));
}

void GEconomics::onItemBought(const ItemInfo& item, int count) {
    EconomyReports(core()).itemBought(item, count);
}

// Either the model or the tasks can want an item. Without tasks the model alone decides.
bool GEconomics::hasUseFor(const ItemInfo& item) {
    ITasks* tasks = core().tasks();
    return core().model.hasUseFor(item) || (tasks && tasks->isUseWanted(item.id));
}

void GEconomics::onItemUsed(int id) {
    if (ITasks* tasks = core().tasks())
        tasks->onItemUsed(id);
}

void GEconomics::activateItem(const ItemInfoPtr& item) {
    const Busy::Scope scope(core().busy);
    // Reported before the activation, so the energy in the event is what the player had before the
    // item took effect.
    EconomyReports(*m_economy).itemUsed(*item);
    m_economy->model.activate(item);
    // The totals are written before the save, so that they are stored together with the new
    // effect.
    m_economy->writeBonusTotals();
    // First, or a script that writes the options would keep the used item without its effect.
    save("GEconomics::activateItem");
    m_economy->ui[item->effect.onBegin.objectId].enter(item->effect.onBegin.state);
}

void GEconomics::cancelItem(int id) {
    // Saved at once, or a reload could bring the cancelled effect back.
    core().model.effects.cancel(id);
    save("GEconomics::cancelItem");
}

} // namespace tessarine::viewer
