/*
 * Runs a play at a location, from the checks that may refuse it to the queued reward of a win.
 * PlayLocation takes the key items, picks a scene, opens the play and configures its object list;
 * CompletedLocation closes the play through Spoils, which also charges its energy, and then rolls
 * drops, finds and score if it was won. The anomaly in the location's progress ties both ends
 * together: it shapes the list at the start, and a win moves it to beatenAnomaly, where the
 * payment looks for it. All state lives in the economy's model and session, which is why these
 * methods can be const.
 */
#include "viewer/economy/economics/play/LocationGame.h"

#include "viewer/base/Log.h"
#include "viewer/core/scene/LevelValue.h"
#include "viewer/core/services/ISearch.h"
#include "viewer/economy/common/Screens.h"
#include "viewer/economy/economics/EconomyReports.h"
#include "viewer/economy/economics/play/Spoils.h"
#include "viewer/economy/economics/views/LocationWindow.h"
#include "viewer/economy/items/GEItems.h"

namespace tessarine::viewer::economy {
namespace {

// The type an object must report before setUpList writes the parameters of a play into it.
constexpr TypeCode kHiddenList{13};
/// This anomaly only shortens the time; the list is told of every other by its number plus 1.
constexpr int kBlitzAnomaly = 4;
/// Of an achievement that asks for no anomaly.
constexpr int kWhateverAnomaly = -2;

void logPlay(int index, const char* text) {
    logMessage("\n\n\nGEconomics::PlayLocation(%d)%s\n\n\n", index, text);
}

} // namespace

// A mode is accepted only if both scenes can show it. A scene whose screen or list cannot be found
// raises no objection, so a location with a single scene is judged by that one alone.
bool chooseMode(Location& location, const Economy& economy) {
    return location.chooseMode(economy.engine.random, [&](SearchMode mode) {
        return std::ranges::all_of(std::array{location.scene, location.secondScene}, [&](const Location::Scene& scene) {
            const auto* screen = economy.object.getObject<GScreen>(scene.screen);
            const auto* search = economy.object.getObject<ISearch>(scene.listId);
            return !screen || !search || search->canName(objectsOf(*screen), static_cast<int>(mode));
        });
    });
}

// The level must exist, since it is dereferenced unchecked; win tests it before calling.
FindTable findsAt(const Location& location, const Economy& economy) {
    FindTable table = location.level()->finds;
    // subspan(1) skips the first entry, so levelsAhead must hold at least one. With own items {4,
    // 7}, a higher level's {7, 9} and a task chance above 0 for 9, the table becomes {4, 7, 9}: 7
    // is there already and is not doubled.
    for (const SkillLevel& higher : location.levelsAhead().subspan(1)) {
        for (const int id : higher.finds.collection.items) {
            if (!contains(table.collection.items, id) && economy.taskChance(id) > 0)
                table.collection.items.push_back(id);
        }
    }
    return table;
}

// The null test has to come first, as the later ones read the location. The text returned is what
// PlayLocation appends to its log line. Energy is only compared here; it is taken when the play
// ends.
const char* LocationGame::refusal(const Location* location) const {
    if (!location)
        return " - location index error";
    if (!location->isOpen(m_economy.level()))
        return " - level error";
    if (!location->level()) {
        consoleLog("Incorrect skill level");
        return " - incorrect skill level";
    }
    if (m_model.resources.energy < m_model.costOf(*location).total()) {
        consoleLog("Not enough energy!");
        return " - not enough energy";
    }
    return nullptr;
}

void LocationGame::PlayLocation(int index) const {
    if (m_economy.isOpeningGame())
        return;
    logPlay(index, "");
    // An index without a location falls back to the one shown last. If that names none either,
    // refusal ends the play below.
    if (!m_model.locations.at(index)) {
        logPlay(index, " - using backup");
        index = m_session.shownLocation;
    }
    Location* location = m_model.locations.at(index);
    if (location) {
        // Remembered before the checks, so a play that is then refused still counts as the last
        // game.
        m_model.history.lastGame = index;
        m_session.lastPlayAnomaly = kNoAnomaly;
    }
    if (const char* reason = refusal(location))
        return logPlay(index, reason);

    (void)chooseMode(*location, m_economy);
    // Fixed before useFreePlay, so that using up a free play cannot alter what this play costs.
    // The amount travels in the play, and Spoils::endGame takes it from the energy.
    const int cost = m_model.costOf(*location).total();
    m_model.resources.useFreePlay();
    if (GEItems* items = m_economy.items())
        items->takeItems(location->key.id, location->key.amount);
    // Counted at the start, so the present play is included when Spoils::settleAnomaly compares
    // the number with its calm plays.
    location->progress.plays = plus(location->progress.plays, 1);
    // The draw comes last in the condition, so no random number is used up for a location that has
    // no second scene or has not reached the skill for it.
    const bool second = location->secondScene.screen >= 0 && location->progress.skill >= location->secondSceneSkill &&
                        m_economy.engine.random.below(2) == 1;
    const Location::Scene scene = second ? location->secondScene : location->scene;
    m_economy.beginGame({.game = {index, false}, .cost = cost, .screen = scene.screen, .listId = scene.listId},
                        "GEconomics::PlayLocation");
    // Not in `setUpList`: a play that goes on after a restart has its list as it was closed.
    if (GObject* list = m_economy.object.getObject(scene.listId))
        list->savedCopy().takeElsewhere();
    setUpList(*location, scene.listId);
    reportAchievements(*location);
    EconomyReports(m_economy).locationStarted(index);
    logPlay(index, " - ok");
    m_economy.engine.navigation.nextScreenId = scene.screen;
}

// Takes no key item, counts no play and reports nothing, because PlayLocation did so when the play
// began. An anomaly game is left out, as it has no object list to set up.
void LocationGame::resume(const Play& play) const {
    if (Location* location = m_model.locations.at(play.game.index); location && !play.isAnomalyGame) {
        (void)chooseMode(*location, m_economy);
        setUpList(*location, play.listId);
    }
}

void LocationGame::setUpList(const Location& location, int listId) const {
    // Not a widget: the list must not choose its objects before it has been told how.
    GObject* list = m_economy.object.getObject(listId);
    const SkillLevel* level = location.level();
    if (!list || list->getType() != kHiddenList || !level)
        return;
    // With 8 as the fewest and 12 as the most, the spread is 4 and below(5) adds 0 to 4, which
    // gives 8 to 12 objects. If the most is not above the fewest, the count is simply the fewest.
    const int spread = minus(level->mostObjects, level->fewestObjects);
    const int count = plus(level->fewestObjects, spread > 0 ? m_economy.engine.random.below(plus(spread, 1)) : 0);
    list->setParamInt("num", count);
    // The other objects come on top of those to find: 20 others and a count of 10 make 30. A
    // negative number of others gives 0 instead.
    setForLevel(list->params(), "numvis", level->otherObjects >= 0 ? plus(level->otherObjects, count) : 0,
                Setter::Skill);
    // An anomaly disturbs the play only if its kind is known and no effect overrides anomalies.
    // Number 2 then sets "anom" to 3 with the anomaly time, and number 4 sets it to 0 with the
    // blitz time. An undisturbed play has 0 and the level's normal time, so 0 alone does not tell
    // a blitz from a calm play.
    const int anomaly = location.progress.anomaly;
    const bool disturbed = m_model.locations.anomalyKind(anomaly) && !m_model.effects.getAnomalyOverride();
    const bool blitz = anomaly == kBlitzAnomaly;
    list->setParamInt("tmGm", disturbed ? (blitz ? level->blitzTime : level->anomalyTime) : level->time);
    list->setParamInt("anom", disturbed && !blitz ? anomaly + 1 : 0);
    list->setParamInt("kind", static_cast<int>(location.progress.mode));
    list->setParamInt("N_exp", m_economy.level());
    // One that is kept between visits would go on with the last play.
    if (list->isFrozen())
        list->state("init");
    else
        list->init();
}

void LocationGame::reportAchievements(const Location& location) const {
    reportAchievement(m_economy.engine, location.achievement);
    // Matches "hdn_kind" in the achievement elements: 1 stands for Words and 2 for every other
    // mode, while 0 or less accepts both.
    const int playedKind = location.progress.mode == SearchMode::Words ? 1 : 2;
    for (const GDataPtr& element : m_economy.object.params().findGroup("achievement")) {
        const Achievement achievement = readAchievement(*element);
        const int kind = element->getInt("hdn_kind");
        const int anomaly = element->getInt("anomaly", kWhateverAnomaly);
        // An element without "anomaly" reads as -2 and asks for none. From -1 upwards hasAnomaly
        // decides.
        if (achievement.percent > 0 && (kind <= 0 || kind == playedKind) &&
            (anomaly <= kWhateverAnomaly || location.hasAnomaly(anomaly)))
            reportAchievement(m_economy.engine, achievement);
    }
}

void LocationGame::CompletedLocation(int index, bool won) const {
    // First of all, because it pays a reward still pending from an earlier game before this
    // outcome replaces it. It also runs for an index without a location, so that the play is
    // closed in any case.
    Spoils(m_economy).endGame({index, false});
    Location* location = m_model.locations.at(index);
    if (!location)
        return;
    m_model.history.locationPlays = plus(m_model.history.locationPlays, 1);
    m_session.outcome = {.won = won};
    // Must be read before win, which clears the anomaly and then hands this copy to the tasks.
    m_session.lastPlayAnomaly = location->progress.anomaly;
    // The needed item is used up by a lost play as well as by a won one.
    if (const SkillLevel* level = location->level(); level && level->neededItem.amount > 0) {
        const ItemInfo::Ingredient& needed = level->neededItem;
        // With `takeItems` there would be no other for the next play if it is had only once.
        const bool isUsed = m_economy.itemCount(needed.id) > 0 && m_economy.items()->addItem(needed.id, -needed.amount);
        if (ITasks* tasks = m_economy.tasks(); tasks && isUsed)
            tasks->onItemUsed(needed.id);
    }
    if (won)
        win(*location, index);
    EconomyReports(m_economy).locationEnded(index, won);
    // Back to Undrawn, so that chooseMode settles the mode afresh for the next play.
    location->progress.mode = SearchMode::Undrawn;
    location->progress.blitz = false;
    m_economy.save("GEconomics::CompletedLocation 3");
}

void LocationGame::win(Location& location, int index) const {
    const Spoils spoils(m_economy);
    // The beaten anomaly has to outlive this method, since the reward may be paid only after its
    // animation and its extras depend on it. Emptying the current one leaves room for a new
    // anomaly to be drawn at that payment.
    location.progress.beatenAnomaly = std::exchange(location.progress.anomaly, kNoAnomaly);
    spoils.rollDrops(location.drops);
    spoils.rollDrops(location.artefacts, true);
    const SkillLevel* played = location.level();
    if (!played)
        return consoleLog("Incorrect skill level");
    // Captured before score can raise the skill level, so the player gets the reward of the level
    // played. Spoils also uses this skill to look up the chance of a new anomaly.
    const PendingReward pending{{index, false}, played->reward, location.progress.skill};

    FindRoller roller{m_economy.engine.random};
    if (ITasks* tasks = m_economy.tasks()) {
        tasks->onLocationPlayed(index, static_cast<int>(played->kind), m_session.lastPlayAnomaly);
        // Only with this parameter are items that a task wants held back from the collection roll.
        if (m_economy.object.getParamBool("findbeforetask"))
            roller.isReserved = [tasks](int id) { return tasks->isItemWanted(id); };
    }
    // Before score, because findsAt reads the location's current level.
    spoils.rollFinds(findsAt(location, m_economy), roller, true);
    score(location);
    m_session.lastSpecialItem = kNoId;
    // An item that belongs to several collections gives one find for each place. lastSpecialItem
    // ends as the last one that had a place, or kNoId if none had.
    for (const int id : location.takeSpecialItems()) {
        for (const CollectionItem item : m_model.collections.everyPlaceOf(id)) {
            spoils.addFind(item);
            m_session.lastSpecialItem = id;
        }
    }
    m_economy.save("GEconomics::CompletedLocation 1");
    // Last, because without animations it settles at once, and the finds must be queued by then.
    spoils.grant(pending);
}

// Needs a location that has a level, which win has made sure of.
void LocationGame::score(Location& location) const {
    GOptions* options = m_economy.engine.options();
    const SkillLevel& level = *location.level();
    const float result = options ? options->getPlayerFloat(location.resultKey) : 0;
    // Fixed points of 1 or more take precedence. Otherwise the player's result counts: a factor of
    // 0.5 and a result of 37 give 18.5, truncated to 18. Without options the result is 0.
    m_session.skillLevelUp =
        location.addPoints(level.pointsForWin >= 1 ? level.pointsForWin : truncateToInt(level.resultFactor * result));
    if (const std::string key = m_economy.object.getParamStr("wndloclevelopt");
        m_session.skillLevelUp && options && !key.empty())
        options->setPlayerInt(key, location.progress.skill);
}

void LocationGame::unlockLocation(int index) const {
    Location* location = m_model.locations.at(index);
    if (!location || location->progress.unlocked)
        return;
    // The player has reached its level while the window still asked for the price.
    if (location->isOpen(m_economy.level()))
        return LocationWindow(m_economy).show(index);
    if (!m_model.resources.balance().covers(location->price))
        return;
    m_economy.pay(location->price);
    location->progress.unlocked = true;
    m_economy.update();
    LocationWindow(m_economy).show(index);
    m_economy.ui["wndroot"].enter("open_unlock");
    report(m_economy.engine, "location_unlocked", {{"loc_n", index}}, EventTargets::Statistics);
}

// The purchase stands last in the condition, so nothing is bought for a location that is missing
// or already open.
void LocationGame::UnlockLocationByItem(int index) const {
    Location* location = m_model.locations.at(index);
    if (!location || location->progress.unlocked || !m_economy.items() ||
        !m_economy.items()->tryToBuyItemById(location->key.id))
        return;
    location->progress.unlocked = true;
    m_economy.save("GEconomics::UnlockLocationByItem");
    m_economy.update();
    m_economy.ui["wndroot"].enter("open_unlock");
}

// Null covers both a missing location and an anomaly without a kind. Callers that get a kind may
// therefore use the index without testing it again.
const AnomalyKind* LocationGame::anomalyAt(int index) const {
    const Location* location = m_model.locations.at(index);
    return location ? m_model.locations.anomalyKind(location->progress.anomaly) : nullptr;
}

// The index must name a location, as it is not tested here. The tasks are told first, while the
// anomaly still has its number. An override keeps the anomaly in place, though the tasks have
// heard of its removal.
void LocationGame::removeAnomaly(int index, bool byItem, const char* reason) const {
    int& anomaly = m_model.locations.at(index)->progress.anomaly;
    if (ITasks* tasks = m_economy.tasks(); tasks && anomaly >= 0)
        tasks->onAnomalyRemoved(index, anomaly, byItem);
    if (!m_model.effects.getAnomalyOverride())
        anomaly = kNoAnomaly;
    m_economy.save(reason);
}

void LocationGame::banishAnomaly(int index) const {
    const AnomalyKind* kind = anomalyAt(index);
    // It stays while an item brings anomalies everywhere.
    if (!kind || m_model.effects.getAnomalyOverride() || !m_economy.items() || !m_economy.items()->takeItem(kind->item))
        return;
    // Reported before the removal, which would wipe the number that is sent.
    report(m_economy.engine, "anomaly_banish",
           {{"location", index},
            {"N_exp", paddedLevel(m_economy.level())},
            {"anomaly", m_model.locations.at(index)->progress.anomaly}});
    removeAnomaly(index, true, "GEconomics::state ST_ANOMALY_ITEM");
    LocationWindow(m_economy).show(index);
    m_economy.ui["anroot"].enter("remov");
}

void LocationGame::playAnomalyGame(int index) const {
    const AnomalyKind* kind = anomalyAt(index);
    if (!kind || kind->screen < 0 || m_economy.isOpeningGame())
        return;
    // The reference looks like that of an ordinary play at this location; only isAnomalyGame tells
    // them apart, and resume and completeAnomalyGame depend on it. No cost is given.
    m_economy.beginGame({.game = {index, false}, .screen = kind->screen, .isAnomalyGame = true},
                        "GEconomics::state ST_ANOMALY_GAME");
    m_economy.engine.navigation.nextScreenId = kind->screen;
}

void LocationGame::completeAnomalyGame() const {
    const bool isPlaying = m_session.play && m_session.play->isAnomalyGame;
    // Only an anomaly game is taken out of the session; any other play stays. With none under way,
    // the session's current location is the one calmed. A play marked isAnothers removes nothing
    // here.
    const std::optional<Play> play = isPlaying ? std::exchange(m_session.play, std::nullopt) : std::nullopt;
    const int index = play ? play->game.index : m_session.location;
    if (m_model.locations.at(index) && !(play && play->isAnothers))
        removeAnomaly(index, false, "GEconomics::state ST_ANOMALY_COMPLETED");
}

void LocationGame::offerAnomalyItem(int index) const {
    if (const AnomalyKind* kind = anomalyAt(index); kind && kind->item >= 0 && m_economy.items())
        m_economy.items()->selectItemById(false, kind->item);
}

void LocationGame::setAnomalyEverywhere(int kind) const {
    // With 5 kinds, 0 to 4 are accepted and 5 changes no location, though the update below still
    // runs. A negative kind passes too, and std::max turns one such as -5 into kNoAnomaly.
    if (kind < countOf(m_model.locations.anomalyKinds())) {
        for (Location& location : m_model.locations.all()) {
            if (kind < 0 || location.progress.anomaly < 0)
                location.progress.anomaly = std::max(kind, kNoAnomaly);
        }
        m_economy.save("GEconomics::state ST_ANOMALY_SET_EVERYWHERE");
    }
    m_economy.update();
}

} // namespace tessarine::viewer::economy
