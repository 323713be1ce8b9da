/*
 * Takes a battle with a monster from its start to a reward or a loss. MonsterGame checks the
 * energy, numbers the fight and opens the play; CompletedMonster clears the number, closes the
 * play through Spoils and scores the result. Battle carries the monster's level into the battle
 * object and its boards as named parameters. The fight number links the two: a game whose "fight"
 * differs from the monster's is begun anew, one with the same number goes on, and 0 means that the
 * monster has no fight under way.
 */
#include "viewer/economy/economics/play/MonsterGame.h"

#include "viewer/base/Log.h"
#include "viewer/core/scene/LevelValue.h"
#include "viewer/economy/common/Numbers.h"
#include "viewer/economy/economics/EconomyReports.h"
#include "viewer/economy/economics/play/Spoils.h"
#include "viewer/economy/items/GEItems.h"

namespace tessarine::viewer::economy {
namespace {

constexpr TypeCode kBattle{61};

// Reads the level at each call, so a line logged after scoring shows the threshold of the level
// just reached. It is 0 when there is no level.
void logScore(const char* before, const char* moment, const Monster& monster, const char* after) {
    logMessage("%s\nGEconomics::Monster %s level = %d exp = %d exp to advance = %d%s", before, moment,
               monster.progress.skill, monster.progress.points, monster.level() ? monster.level()->pointsToAdvance : 0,
               after);
}

} // namespace

// Keeps a reference to the monster, which must outlive it. The skill is read when a method runs,
// so a Battle made after scoring passes on the new one.
Battle::Battle(Economy& economy, const Monster& monster)
    : m_monster(monster), m_ui(economy.ui), m_object(economy.ui[monster.battleId].ofType(kBattle)) {}

void Battle::reset() const {
    // The battle keeps the regeneration that it has at this moment, so it must have the new level's by then.
    if (const std::optional<MonsterLevel> level = m_monster.level())
        setUp(*level);
    m_object.tell("clear");
}

void Battle::prepare(const MonsterLevel& level) const {
    const bool visitFollows = m_monster.screen >= 0;
    setUp(level);
    // Joined before reinit, so that the object already finds the new number then. The answer has
    // to be kept, since a second call would return false.
    const bool isAnother = joinFight(m_object);
    m_object.reinit();
    for (const int boardId : m_monster.boardIds) {
        m_ui[boardId].give("rules_preset", m_monster.progress.skill);
        if (GObject* board = m_ui[boardId].object())
            setForLevel(board->params(), "numTokenNums", level.tokenKinds, Setter::Monster);
        if (joinFight(m_ui[boardId]))
            m_ui[boardId].object()->beginning().endPlay(visitFollows);
    }
    // Last, with the limits of its game's level.
    if (isAnother)
        m_object.object()->beginning().endPlay(visitFollows);
}

// True implies that the object exists, and callers dereference it on that ground. With the
// monster's fight at 12, a board that holds 11 is given 12 and yields true; asked again, it yields
// false.
bool Battle::joinFight(const Widget& game) const {
    const int fight = m_monster.progress.fight;
    if (!game || game.object()->getParamInt("fight") == fight)
        return false;
    game.give("fight", fight);
    return true;
}

void Battle::setUp(const MonsterLevel& level) const {
    m_object.give("rules_preset", m_monster.progress.skill);
    m_object.give("ehp", level.health).give("begehp", level.startHealth).give("eregen", level.regeneration);
    if (GObject* battle = m_object.object()) {
        setForLevel(battle->params(), "bltime", level.time, Setter::Skill);
        setForLevel(battle->params(), "strturns", level.turns, Setter::Skill);
    }
}

void MonsterGame::prepare(Monster& monster, const MonsterLevel& level) const {
    // If 41 fights have been counted, this one becomes 42 in both places. A number that is still
    // set is kept, so a resumed battle finds its own games again.
    if (monster.progress.fight == 0)
        monster.progress.fight = m_economy.model.history.fights = plus(m_economy.model.history.fights, 1);
    Battle(m_economy, monster).prepare(level);
}

void MonsterGame::startMonster(int index) const {
    Monster* monster = elementAt(m_monsters, index);
    if (!monster || m_economy.isOpeningGame())
        return;
    EconomyModel& model = m_economy.model;
    // The complement keeps monsters apart from locations in one field: monster 0 is stored as -1
    // and monster 3 as -4, while locations are stored as they are. It is set even if the energy
    // then proves too low.
    model.history.lastGame = ~index;
    int cost = 0;
    // A monster without a level skips the energy check and the setup, and its play begins at cost
    // 0.
    if (const std::optional<MonsterLevel> level = monster->level()) {
        cost = model.costOf(*level);
        if (model.resources.energy < cost)
            return consoleLog("Not enough energy!");
        model.resources.useFreePlay();
        logScore("\n", "starting game", *monster, "\n");
        prepare(*monster, *level);
    }
    m_economy.beginGame({.game = {index, true}, .cost = cost, .screen = monster->screen}, "GEconomics::startMonster");
    m_economy.engine.navigation.nextScreenId = monster->screen;
    EconomyReports(m_economy).battleStarted(index);
}

void MonsterGame::resume(const Play& play) const {
    Monster* monster = elementAt(m_monsters, play.game.index);
    const std::optional<MonsterLevel> level = monster ? monster->level() : std::nullopt;
    if (!level)
        return;
    prepare(*monster, *level);
    // Else the map would load what was saved before, and give the number of this fight to the next one.
    m_economy.save("GEconomics::resume");
}

// An index without a monster counts as yes.
bool MonsterGame::canDriveOff(int index) const {
    const Monster* monster = elementAt(m_monsters, index);
    return !monster || !m_economy.findItem(monster->repellent.id) ||
           m_economy.itemCount(monster->repellent.id) >= monster->repellent.amount;
}

void MonsterGame::CompletedMonster(int index, End end) const {
    Monster* monster = elementAt(m_monsters, index);
    if (monster && end == End::DrivenOff && m_economy.items())
        m_economy.items()->takeItems(monster->repellent.id, monster->repellent.amount);
    // Cleared before anything below saves, so that the next battle takes a new number instead of
    // joining this one.
    if (monster)
        monster->progress.fight = 0;
    // Runs even without a monster, so that the play is closed and an older pending reward is paid.
    Spoils(m_economy).endGame({index, true});
    if (!monster)
        return;
    // Driving the monster off counts as a win here, but only End::Won lets win score points.
    m_economy.session.outcome = {.won = end != End::Lost};
    if (end == End::Lost)
        lose(*monster);
    else
        win(*monster, index, end == End::Won);
    // Before the tasks hear of it, or no win would ever count as one that a task asked for.
    EconomyReports(m_economy).battleEnded(index, end != End::Lost, end == End::DrivenOff);
    if (ITasks* tasks = m_economy.tasks(); tasks && end != End::Lost)
        tasks->onMonsterDefeated(index);
}

void MonsterGame::win(Monster& monster, int index, bool scores) const {
    const Spoils spoils(m_economy);
    spoils.rollDrops(monster.drops);
    // A copy of the level as it was fought; finds and reward come from it whatever scoring does to
    // the monster.
    const std::optional<MonsterLevel> played = monster.level();
    if (!played)
        return;
    spoils.rollFinds(played->finds, {m_economy.engine.random, monster.findFactor()}, false);
    PendingReward pending{{index, true}, played->reward, monster.progress.skill};
    // Compared before scoreWin can change the progress. If replays give no experience and the
    // highest level won is 3, a win at skill 3 pays 0 and one at skill 4 pays in full. A monster
    // driven off is not subject to this.
    if (scores && !monster.replaysGiveExp && monster.progress.highestWon >= monster.progress.skill)
        pending.reward.exp = 0;
    logScore("\n", "win before scoring", monster, "");
    // The battle object is set up again only when scoring reports a change; otherwise it keeps
    // what it has.
    if (scores && monster.scoreWin())
        Battle(m_economy, monster).reset();
    logScore("", "win after scoring", monster, "\n");
    spoils.grant(pending);
    m_economy.save("GEconomics::CompletedMonster 1");
}

// Does nothing unless the "decMonstrLev" parameter is on. Skill 0 is the floor, so a loss there is
// not scored.
void MonsterGame::lose(Monster& monster) const {
    if (!m_economy.object.getParamBool("decMonstrLev") || monster.progress.skill <= 0 || !monster.level())
        return;
    logScore("\n", "fail before scoring", monster, "");
    if (monster.scoreLoss())
        Battle(m_economy, monster).reset();
    logScore("", "fail after scoring", monster, "\n");
    m_economy.save("GEconomics::CompletedMonster 2");
}

void MonsterGame::buyMonsterItem(int index) const {
    const Monster* monster = elementAt(m_monsters, index);
    if (!monster || !m_economy.items())
        return;
    // With 5 needed and 2 in hand, 3 are asked for.
    const int missing = minus(monster->repellent.amount, m_economy.itemCount(monster->repellent.id));
    if (m_economy.items()->tryToBuyItemById(monster->repellent.id, missing))
        m_economy.UpdateGlobal();
}

} // namespace tessarine::viewer::economy
