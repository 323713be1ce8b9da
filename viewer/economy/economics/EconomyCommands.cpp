/*
 * Runs the economy's commands, which scripts and buttons ask for by a code. The code is a position
 * in one table, whose entries either hand the work on to the classes for games, windows and trade
 * or change the model and save. Arguments lie in parameters of the economy's object, and "param"
 * serves for amounts as well as for places. The session therefore notes when it has been read as
 * an amount, and from then on a place is sought first in the window that the command came from.
 * The end of a game goes by the play noted in the session before it goes by the argument.
 */
#include "viewer/economy/economics/EconomyCommands.h"

#include "viewer/base/Log.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/core/options/SaveSoon.h"
#include "viewer/core/services/OnlineInterfaces.h"
#include "viewer/economy/economics/EconomyReports.h"
#include "viewer/economy/economics/play/CollectionTrade.h"
#include "viewer/economy/economics/play/LevelUp.h"
#include "viewer/economy/economics/play/LocationGame.h"
#include "viewer/economy/economics/play/MonsterGame.h"
#include "viewer/economy/economics/play/Redeem.h"
#include "viewer/economy/economics/play/Spoils.h"
#include "viewer/economy/economics/play/WayBack.h"
#include "viewer/economy/economics/views/Artefacts.h"
#include "viewer/economy/economics/views/CollectionWindows.h"
#include "viewer/economy/economics/views/LocationWindow.h"
#include "viewer/economy/economics/views/MapView.h"
#include "viewer/economy/economics/views/MonsterWindow.h"

namespace tessarine::viewer::economy {
namespace {

// Has to stay the position of "idle" in the table below.
constexpr int kStateIdle = 0;
// A value of "param" for the command "location". It differs from -1, which stands for no place.
constexpr int kRandomLocation = -2;
constexpr int kCheatEnergy = 1'000'000;

/// An amount, or anything else that is no place. It is for this command, and not for the buttons of an open window.
int param(Economy& economy, int fallback = 0) {
    // From here on placeParam no longer takes "param" for a place at its word, because the number
    // left in it may be an amount.
    economy.session.isParamUsed = true;
    return economy.object.getParamInt("param", fallback);
}

/// The location or the monster that the window shows, if it is open.
int placeIn(const Widget& window, int fallback) {
    // A window that is missing or out of sight may still carry the number of an earlier place, so
    // the fallback is used instead.
    return window && window.object()->isInSight() ? window.object()->getParamInt(kShownPlace, fallback) : fallback;
}

/// The location or the monster that the argument names, or else that of the window whose button asks, or which was
/// opened last.
int placeParam(const Economy& economy, int fallback = 0) {
    const Session& session = economy.session;
    const int param = economy.object.getParamInt("param", fallback);
    // As long as no command has read "param" as an amount, or when there is no window to ask, the
    // argument stands as it is.
    if (!session.isParamUsed || !economy.ui[session.placeWindow])
        return param;
    // A button that has just opened another window goes on with that one.
    const GObject* asker = economy.object.sender();
    // Climbs from the asking object through its parents to the first that carries a place. A
    // button inside a window that shows place 4 thus gives 4, even if "param" holds an amount of
    // 50. For the asker that opened the latest window the climb is left out, as it would end at
    // the window before.
    for (const GObject* each = asker == session.placeAsker ? nullptr : asker; each; each = each->parent()) {
        if (const int place = each->getParamInt(kShownPlace, -1); place >= 0)
            return place;
    }
    // Nothing above the asker named a place, so the window opened last decides, and if that is not
    // in sight, the argument does after all.
    return placeIn(economy.ui[session.placeWindow], param);
}

/// The argument names a location, which becomes the current one.
int locationParam(Economy& economy) {
    // The number is stored unchecked, -2 for a random location included, so callers have to deal
    // with values that are no index.
    return economy.session.location = placeParam(economy);
}

// The handler behind economy.update(). It ends by putting the object back to idle, so that
// "update" does not remain its state.
void update(Economy& economy) {
    economy.UpdateGlobal();
    MapView(economy).update();
    economy.object.state(kStateIdle);
}

// The method and the bonus are template arguments, so that each combination is a plain function
// that fits into the table without a capture.
template <void (Economy::*add)(int, bool), bool bonus>
void addCurrency(Economy& economy) {
    (economy.*add)(param(economy), bonus);
    economy.update();
    // The refresh has saved already; this save adds the reason, which is chosen by comparing the
    // method pointers.
    economy.save(add == &Economy::addRes1 ? "GEconomics::state ST_RES1" : "GEconomics::state ST_RES2");
}

void addSpent(Economy& economy, Currency& currency) {
    // Only the count of what was spent changes here, while the balance stays as it is.
    currency.spent = plus(currency.spent, param(economy));
    economy.save("GEconomics::state ST_SPENT");
}

void addEnergy(Economy& economy) {
    // The capped variant, unlike the cheat below, which adds its energy through addEnergy.
    economy.model.resources.addEnergyCapped(param(economy));
    economy.update();
    saveSoon(economy.engine);
}

// The whole number is thrown away, and param is called just to mark the argument as used. The
// amount is then read as a float, so that 0.5 keeps its fraction.
void addReputation(Economy& economy) {
    (void)param(economy);
    economy.model.resources.addRep(economy.object.getParamFloat("param"));
    economy.save("GEconomics::state ST_REPUTATION");
    saveSoon(economy.engine);
}

void addCollectionItem(Economy& economy) {
    // Without an argument the id is kNoId and not 0, which could be taken for an item.
    economy.model.collections.addCollectionItem(param(economy, kNoId));
    economy.save("GEconomics::state ST_COLLECTION_ITEM_PARAM");
    saveSoon(economy.engine);
}

void openLocation(Economy& economy) {
    Session& session = economy.session;
    // locationParam has already made -2 the current location; it is replaced here, before the
    // number is copied to shownLocation and given to the window.
    if (locationParam(economy) == kRandomLocation)
        session.location = economy.pickRandomLocation();
    session.shownLocation = session.location;
    LocationWindow(economy).show(session.location, LocationWindow::Linked::HalfTheTime);
}

void switchLocation(Economy& economy) {
    // The question is asked with placeParam, which leaves the current location alone. Only after a
    // yes does locationParam change it, so a refused switch has no effect on the session.
    if (Artefacts(economy).canSwitch(placeParam(economy)))
        LocationWindow(economy).show(locationParam(economy), LocationWindow::Linked::Always);
}

/// The one in progress, whatever a button has put into "param" since. Without one the argument names it. Nothing when
/// the player has no part in it.
std::optional<GameRef> endedGame(Economy& economy, bool isMonster) {
    std::optional<Play>& play = economy.session.play;
    // A play of the other kind, or an anomaly's game, is not the one that this command ends, so it
    // stays untouched and the argument names the game.
    if (!play || play->game.isMonster != isMonster || play->isAnomalyGame)
        return GameRef{placeParam(economy), isMonster};
    if (!play->isAnothers)
        return play->game;
    // Another player's game is cleared here and yields nothing, so the callers neither pay nor
    // show a result. The screen that comes next is kept as the one to return to, provided that the
    // way back has begun.
    play.reset();
    if (returnToMap(economy))
        economy.session.returnScreen = economy.engine.navigation.nextScreenId;
    return std::nullopt;
}

void endLocation(Economy& economy, bool won) {
    // While a game is already being left, endedGame is not even called, since it can clear the
    // play. A repeated end therefore counts once.
    const std::optional<GameRef> game = isLeavingGame(economy) ? std::nullopt : endedGame(economy, false);
    if (!game)
        return;
    // Made current first, because the game may be another one than "param" or an open window would
    // name.
    economy.session.location = game->index;
    LocationGame(economy).CompletedLocation(game->index, won);
    showResultLater(economy, *game);
}

void endBattle(Economy& economy, MonsterGame::End end) {
    const std::optional<GameRef> game = isLeavingGame(economy) ? std::nullopt : endedGame(economy, true);
    // Driving off needs the consent of canDriveOff, while a won or lost battle goes on without it.
    if (!game || (end == MonsterGame::End::DrivenOff && !MonsterGame(economy).canDriveOff(game->index)))
        return;
    MonsterGame(economy).CompletedMonster(game->index, end);
    // That is done on the map, which does not appear anew and ask for the animations.
    if (end == MonsterGame::End::DrivenOff)
        Spoils(economy).payAhead();
    showResultLater(economy, *game);
}

/// Whoever closes the game after a battle that he has won would begin the next one without having asked for it.
void restartOnMap(const Economy& economy) {
    const GScreen* map = findMap(economy);
    // Without a map or without options nothing is written, and the saved screen stays as it was.
    if (GOptions* options = economy.engine.options(); map && options)
        options->setInt("curScrID", map->id());
}

// Unlike endBattle it shows the result at once in the monster's window and does not go through
// showResultLater.
void winBattleAndStay(Economy& economy) {
    if (const std::optional<GameRef> game = endedGame(economy, true)) {
        restartOnMap(economy);
        MonsterGame(economy).CompletedMonster(game->index, MonsterGame::End::Won);
        MonsterWindow(economy).showResult(game->index);
    }
}

void buyMonsterItem(Economy& economy) {
    // Determined once and used for both calls, so that the window shown afterwards is that of the
    // monster for which the item was bought.
    const int index = placeParam(economy);
    MonsterGame(economy).buyMonsterItem(index);
    MonsterWindow(economy).show(index);
}

// The cells have to be those that the table was filled with, since the touched cell is only a
// position among them.
void openTouched(Economy& economy, std::string_view tableKey, const ItemCells::Cells& cells) {
    ItemCells(economy).open(cells, economy.ui[tableKey].touchedCell());
}

void previewItem(Economy& economy) {
    // locationParam also sets the current location, even when the model has none at that index and
    // nothing is opened.
    if (economy.model.locations.at(locationParam(economy)))
        openTouched(economy, "tblcol", economy.session.previewCells);
}

ItemCells::Cells reviewedCells(Economy& economy, bool merged) {
    // Called for its effect alone: it makes the place current before the cells of the outcome are
    // put together.
    locationParam(economy);
    return ItemCells(economy).ofOutcome(merged);
}

void buyArtefact(Economy& economy) {
    Artefacts(economy).buy(placeParam(economy, -1), economy.object.getParamInt("param2", -1));
    // Set back after use, so that a later command that brings no "param2" of its own does not buy
    // the same artefact again. The command for a single switcher reads "param_2", which is another
    // parameter.
    economy.object.setParamInt("param2", -1);
}

void cheatLocationLevels(Economy& economy) {
    economy.model.resources.addEnergy(kCheatEnergy);
    for (Location& location : economy.model.locations.all()) {
        // Skills count from 0, so a location with three levels gets 2, its last.
        location.progress.skill = countOf(location.levels) - 1;
        // A location need not have a level, and its points are written only if it does. They are
        // set to just what the level asks for.
        if (location.level())
            location.progress.points = location.level()->pointsToAdvance;
    }
    economy.save("GEconomics::state ST_CHEAT_LOCATIONS_LEVELS");
}

void noteCasinoGame(Economy& economy) {
    economy.model.history.lastGame = History::kCasinoGame;
    economy.save("GEconomics::state ST_CASINO_PLAYED");
}

/// `subject` ends the names of the story's parameters.
void share(Economy& economy, const std::string& subject, int number) {
    // The subject picks one set of parameters: "level" leads to "fbstoryactionlevel",
    // "fbstoryurllevel" and "fbstoryobjectlevel".
    const GObject& object = economy.object;
    auto* social = object.getParamObject<ISocialLayer>("esocial");
    // Without a social layer there is nobody to tell, and the command ends without a message.
    if (!social)
        return;
    if (subject == "level")
        logMessage("\nGEconomics::state = ST_SHARE_LAST_LEVEL\n\n\n");
    const std::string action = object.getParamStr("fbstoryaction" + subject);
    // The placeholder takes the number, so that at level 12 an address ending in "%1%" ends in
    // "12".
    const std::string link = strReplaceAll(object.getParamStr("fbstoryurl" + subject), "%1%", std::to_string(number));
    // Comes before the post, which needs the layer to be set up.
    social->ensureInit();
    // The link goes along only with an action; if that is empty, the link is left empty too.
    social->stPostStory({action, object.getParamStr("fbstoryobject" + subject), action.empty() ? "" : link});
}

struct Command {
    std::string_view name;
    /// For the designer.
    std::string_view use;
    // A plain function pointer, so the lambdas in the table cannot capture and get all they need
    // from the economy.
    void (*run)(Economy&);
};

using End = MonsterGame::End;

/// A command's position is its code.
constexpr Command kCommands[] = {
    {"idle", "", [](Economy&) {}},
    {"update", "Shows the map and the amounts anew", update},
    {"exp", "Adds \"param\" experience", [](Economy& e) { e.addExp(param(e), true); }},
    {"level_up", "Goes up one level if there is enough experience. Most of what would reach the next one, too, is lost",
     checkLevelUP},
    {"res1", "Adds \"param\" of the first currency", addCurrency<&Economy::addRes1, true>},
    {"res2", "Adds \"param\" of the second currency", addCurrency<&Economy::addRes2, true>},
    {"res1s", "Counts \"param\" of the first currency as spent",
     [](Economy& e) { addSpent(e, e.model.resources.res1); }},
    {"res2s", "Counts \"param\" of the second currency as spent",
     [](Economy& e) { addSpent(e, e.model.resources.res2); }},
    {"energy", "Adds \"param\" energy, up to its maximum", addEnergy},
    {"location", "Shows the window of the location \"param\"", openLocation},
    {"play", "Plays the location \"param\"", [](Economy& e) { LocationGame(e).PlayLocation(locationParam(e)); }},
    {"completed", "Ends the location \"param\" as won", [](Economy& e) { endLocation(e, true); }},
    {"completed_animation", "Shows what was won", [](Economy& e) { Spoils(e).playCompletionAnimation(); }},
    {"completed_reward", "Pays what was won", [](Economy& e) { Spoils(e).payPendingReward(); }},
    {"failed", "Ends the location \"param\" as lost", [](Economy& e) { endLocation(e, false); }},
    {"collections", "Shows the collections",
     [](Economy& e) { CollectionWindows(e).fillCollectionsWindow(kNoId, kNoId); }},
    {"collections_scroll", "Shows the collection of the item that is wanted",
     [](Economy& e) { CollectionWindows(e).fillCollectionsWindow(e.session.collectionItem, kNoId); }},
    {"collections_custom", "Shows the collection \"param\"",
     [](Economy& e) { CollectionWindows(e).fillCollectionsWindow(kNoId, param(e, kNoId)); }},
    {"item_preview", "Shows the touched item that can be found in a location", previewItem},
    {"item_monster_preview", "Shows the touched item that a monster can drop",
     [](Economy& e) { openTouched(e, "tblcol3", MonsterWindow(e).cellsOf(locationParam(e))); }},
    {"item_review", "Shows the touched item that was won",
     [](Economy& e) { openTouched(e, "tblcol2", reviewedCells(e, true)); }},
    {"item_monster_review", "Shows the touched item that a monster dropped",
     [](Economy& e) { openTouched(e, "tblcol4", reviewedCells(e, false)); }},
    {"item_collections", "Shows the touched item of a collection",
     [](Economy& e) { CollectionWindows(e).noteClick(e.object.sender()); }},
    {"item_effect", "Shows the item of the effect \"param\"",
     [](Economy& e) { ItemCells(e).openEffect(param(e, -1)); }},
    {"buy_charger", "Buys the missing charger \"param\"",
     [](Economy& e) { CollectionTrade(e).buyCharger(param(e, -1)); }},
    {"unlock", "Opens the location \"param\" for its price",
     [](Economy& e) { LocationGame(e).unlockLocation(locationParam(e)); }},
    {"unlock_item", "Opens the location \"param\" with an item",
     [](Economy& e) { LocationGame(e).UnlockLocationByItem(locationParam(e)); }},
    {"search_collection", "Shows where the wanted item can be found",
     [](Economy& e) { MapView(e).searchItem(e.session.collectionItem); }},
    {"search_task", "Shows where the task can be done", [](Economy& e) { MapView(e).searchTask(); }},
    {"monster", "Shows the window of the monster \"param\"", [](Economy& e) { MonsterWindow(e).show(placeParam(e)); }},
    {"monster_play", "Starts the battle with the monster \"param\"",
     [](Economy& e) { MonsterGame(e).startMonster(placeParam(e)); }},
    {"monster_removed", "Drives the monster \"param\" off with its item",
     [](Economy& e) { endBattle(e, End::DrivenOff); }},
    {"monster_completed", "Ends the battle with the monster \"param\" as won",
     [](Economy& e) { endBattle(e, End::Won); }},
    {"monster_failed", "Ends the battle with the monster \"param\" as lost",
     [](Economy& e) { endBattle(e, End::Lost); }},
    {"monster_buy", "Buys the item against the monster \"param\"", buyMonsterItem},
    {"monster_win_wnd", "Shows the victory over the monster \"param\"",
     [](Economy& e) { MonsterWindow(e).showWin(placeParam(e)); }},
    {"col_item_param", "Gives the collection item \"param\"", addCollectionItem},
    {"anomaly_item", "Clears the anomaly of the location \"param\" with its item",
     [](Economy& e) { LocationGame(e).banishAnomaly(locationParam(e)); }},
    {"anomaly_game", "Plays the anomaly's game of the location \"param\"",
     [](Economy& e) { LocationGame(e).playAnomalyGame(locationParam(e)); }},
    {"anomaly_completed", "Clears the anomaly of the present location",
     [](Economy& e) { LocationGame(e).completeAnomalyGame(); }},
    {"anomaly_buy", "Offers the item against the anomaly",
     [](Economy& e) { LocationGame(e).offerAnomalyItem(placeIn(e.ui["wndroot"], e.session.location)); }},
    {"cheat_loc_level", "Gives energy and every location's last level, to try things out", cheatLocationLevels},
    {"chest_animation", "Opens the chest", [](Economy& e) { Spoils(e).playChestAnimation(); }},
    {"search_charger", "Shows where the charger \"param\" can be found",
     [](Economy& e) { MapView(e).searchCharger(param(e)); }},
    {"col_item_found", "Gives the item from the chest", [](Economy& e) { Spoils(e).deliverFind(); }},
    {"cheat_one_level", "Lets one game be enough for a level, to try things out",
     [](Economy& e) { e.session.oneLevelCheat = true; }},
    {"purchase_ok", "Reports a purchase for real money", [](Economy& e) { EconomyReports(e).realPurchase(); }},
    {"buy_random_col", "Buys a chest with a random item", [](Economy& e) { Spoils(e).buyRandomFind(); }},
    {"casino_played", "Notes a game in the casino", noteCasinoGame},
    {"location_switch", "Goes on to the location behind \"param\"", switchLocation},
    {"location_buy_1_switcher", "Buys the artefact \"param_2\" of the location \"param\"",
     [](Economy& e) { Artefacts(e).buy(placeParam(e, -1), e.object.getParamInt("param_2", -1)); }},
    {"location_buy_all_switchers", "Buys all missing artefacts of the location \"param\"",
     [](Economy& e) { Artefacts(e).buyMissing(placeParam(e, -1)); }},
    {"reputation", "Adds \"param\" reputation", addReputation},
    {"anomaly_set_everywhere", "Gives every location the anomaly \"param\"",
     [](Economy& e) { LocationGame(e).setAnomalyEverywhere(param(e, kNoAnomaly)); }},
    {"show_artefacts", "Shows the artefacts of the location \"param\"",
     [](Economy& e) { Artefacts(e).showArtefactWindow(placeParam(e, -1), true); }},
    {"buy_artefact", "Buys the artefact \"param2\" of the location \"param\"", buyArtefact},
    {"res1_nobonus", "Adds \"param\" of the first currency, without a bonus", addCurrency<&Economy::addRes1, false>},
    {"res2_nobonus", "Adds \"param\" of the second currency, without a bonus", addCurrency<&Economy::addRes2, false>},
    {"exp_nobonus", "Adds \"param\" experience, without a bonus", [](Economy& e) { e.addExp(param(e), false); }},
    {"share_last_level", "Tells friends of the level", [](Economy& e) { share(e, "level", e.level()); }},
    {"share_last_collection", "Tells friends of the collection sold last",
     [](Economy& e) { share(e, "coll", e.session.lastSoldCollection); }},
    {"monster_completed_no_return", "Ends the battle as won and stays on the screen", winBattleAndStay},
    {"return_to_map", "Goes back to the map", [](Economy& e) { returnToMap(e); }},
    {"item_monster_review_first", "Shows the first item that a monster dropped",
     [](Economy& e) { ItemCells(e).open(reviewedCells(e, false), 0); }},
    {"check_redeem", "Shows the newest gift that came with a patch", checkRedeem},
    {"add_redeem", "Pays out the newest gift that came with a patch", addRedeem},
};
// Holds the start of the table to the code that Economy::update sends. It does not notice a shift
// further down: an entry put in the middle moves the codes of all that follow, so new ones belong
// at the end.
static_assert(kCommands[IEconomy::kStateUpdate].name == "update");

} // namespace

StateNames commandNames() {
    // Made at compile time from the table that runCommand indexes, so names and codes keep the
    // same order.
    static constexpr auto kStates = statesOf(kCommands);
    return kStates;
}

void runCommand(Economy& economy, int code) {
    // Held for the whole command, since handlers keep references into the model and the session
    // while they change states.
    const Busy::Scope scope(economy.busy);
    // A code outside the table finds no entry, and nothing is run.
    if (const Command* command = elementAt(kCommands, code))
        command->run(economy);
}

} // namespace tessarine::viewer::economy
