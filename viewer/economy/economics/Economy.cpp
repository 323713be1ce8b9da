/*
 * Runs a player's economy for one scene object. It loads the stored values into the model and the
 * session, lets time pass on them, changes balances, energy and experience, shows these on the
 * widgets and stores them again. define() has to come first, since no time passes and no purchase
 * is credited before a load. m_values tells whether the loaded values are still the current
 * player's: store() writes nothing when they are not, and catchUp() loads anew. While busy is
 * held, loading is put off, so that a change in several steps is not overwritten halfway.
 */
#include "viewer/economy/economics/Economy.h"

#include "viewer/base/Log.h"
#include "viewer/core/options/Installation.h"
#include "viewer/core/options/SaveSoon.h"
#include "viewer/economy/common/Elements.h"
#include "viewer/economy/economics/Reminders.h"
#include "viewer/economy/economics/SavedPlay.h"
#include "viewer/economy/economics/SavedSpoils.h"
#include "viewer/economy/items/GEItems.h"
#include "viewer/economy/tasks/rules/TaskStorage.h"
#include "viewer/widgets/basic/displays/GCounter.h"

namespace tessarine::viewer::economy {
namespace {

// How much has to be spent for the achievement when the object sets no goal of its own under
// "achres1n" or "achres2n".
constexpr int kDefaultRes1Goal = 50'000;
constexpr int kDefaultRes2Goal = 100;

} // namespace

// Members are initialised in the order of their declaration, so `engine` has to be declared before
// `m_values`, which is built from it.
Economy::Economy(GObject& sceneObject)
    : object(sceneObject), engine(sceneObject.engine()), ui(sceneObject), busy([this] {
          if (std::exchange(m_defineWaiting, false)) {
              // Stored first, because define() loads again and would replace what the model has
              // gained while busy.
              store();
              define();
          }
      }),
      m_values(engine) {}

void Economy::define() {
    // While busy, only the wish is noted, and the callback given to `busy` makes up for it.
    m_defineWaiting = static_cast<bool>(busy);
    if (m_defineWaiting)
        return;
    model.define(object.params());
    Load();
}

GData& Economy::storedValues() {
    // This belongs to the current player, who need not be the one whose values are in the model.
    // Ask again rather than keep the reference.
    return EconomyStorage(m_values.element(), object.id()).values();
}

void Economy::applyPreset() {
    const GDataGroup presets = object.params().findGroup("start_params");
    if (presets.empty())
        return;
    // Without a stored choice the index is -1 and there is no preset. The start values follow the
    // player all the same, but none is written.
    const GDataPtr* preset = elementAt(presets, storedValues().getInt("preset", -1));
    for (StartValue& value : m_presetValues) {
        value.followPlayer(object);
        if (preset && (*preset)->has(value.key()))
            value.write(object, (*preset)->getStr(value.key()));
    }
    if (preset)
        reportSplit(engine, (*preset)->getStr("set_id"));
    // The level tables are built from the parameters, which the preset may just have changed.
    model.tables = LevelTables(object.params());
}

void Economy::Load() {
    if (busy)
        return;
    // Asked before noteLoad(), which makes the current player the known one, so that the answer
    // would be lost.
    const bool isAnotherPlayer = m_values.areAnothers();
    m_values.noteLoad(storedValues().tag());
    // Comes before storage.load(), which reads the object's parameters and has to find the
    // preset's values there.
    applyPreset();
    const std::int64_t now = engine.clock.now();
    const EconomyStorage storage(m_values.element(), object.id());
    const SavedPlay savedPlay(engine.options(), object.id());
    const MovedPlaces moved = storage.followUpdate(model);
    // Places may have other numbers than when the values were saved. Spoils, the saved game and
    // the tasks, which have a storage of their own, are renumbered before any of them is read.
    if (moved) {
        moveSpoils(storage.values(), moved);
        savedPlay.move(moved);
        if (const int organizer = object.getParamInt("tasks", kNoId); organizer >= 0)
            TaskStorage(m_values.element(), organizer, nullptr).move(moved);
    }
    const EconomyStorage::Absence absence = storage.load(
        model, object.params(), [this](int id) { return findItem(id); }, now);
    // What has been bought up to now counts as credited. From here on creditBought() adds only
    // what goes beyond it.
    m_bought = BoughtCurrencies(storage.values()).total();
    // Empties just the part of the session that belongs to a player; the rest outlives the change.
    if (isAnotherPlayer)
        static_cast<PlayersSession&>(session) = {};
    loadSpoils(storage.values(), session, model);
    // A game in the session is replaced by the saved one only if it was another player's or its
    // places have moved.
    if (session.play && (isAnotherPlayer || moved))
        session.play = savedPlay.load();
    logMessage("\n\n\n GEconomics::Load() _last_timer = %d, energy_add = %d, _cur_energy_timer = %d\n\n\n",
               saturated(absence.savedAt), absence.energyUnits, saturated(model.resources.energyTime));

    const std::int64_t writtenAt = storage.values().getInt64("timermacat", absence.savedAt * kMillisecondsPerSecond);
    // The time that the machines still have to be given. With a last tick of 105'300 and 100'000
    // written, 5'300 ms are due. A result of -400 is kept and made up for later, while -1'000 or
    // less becomes 0.
    m_machineTime = model.history.lastTick - writtenAt;
    // Less than a second is what it is ahead of the rest. More comes from a clock that was set back.
    if (m_machineTime <= -kMillisecondsPerSecond)
        m_machineTime = 0;
    // Set back to the stored time first, since writeMachineTime() adds to this parameter.
    object.setParamInt("timer_for_machine", storage.values().getInt("timermac"));
    writeMachineTime();
    writeBonusTotals();
}

void Economy::catchUp() {
    if (m_values.areAnothers())
        Load();
    else if (!busy)
        passTime(engine.clock.now(), 0);
    // Comes last, since it credits nothing until the values of the current player are loaded.
    creditBought();
}

bool Economy::passFrame(int elapsedMs) {
    m_lastFrame = engine.clock.now();
    // catchUp() may already have let part of this frame pass, and that part must not count twice:
    // of 50 ms with 20 already passed, 30 remain. passTime() adds to m_sinceFrame again, so it is
    // cleared afterwards.
    passTime(m_lastFrame, std::max<std::int64_t>(elapsedMs - m_sinceFrame, 0));
    m_sinceFrame = 0;
    // True tells the caller that something has changed beyond the running time, and is given once.
    return std::exchange(m_isOutdated, false);
}

// A frame never counts as away, because passFrame() sets m_lastFrame first. For catchUp(), with
// the last frame at second 100, second 101 is still within the game and 102 is away.
void Economy::passTime(std::int64_t now, std::int64_t frameMs) {
    if (!m_values.loaded())
        return;
    // Between two frames the clock may come to its next second.
    const bool isAway = now - m_lastFrame > 1;
    const std::int64_t before = model.history.lastTick;
    const std::int64_t elapsed = model.history.tick(now, frameMs);
    // Saved at once, since what was saved by a later time would count for nothing.
    m_isOutdated = m_isOutdated || model.history.lastTick < before;
    m_sinceFrame += elapsed;
    m_machineTime += elapsed;
    m_isOutdated = model.passTime(elapsed, object.params(), isAway) || m_isOutdated;
    // The model goes on for the player it was loaded for, but the storage is already another's and
    // must not be read into it.
    if (m_values.areAnothers())
        return;
    // A maximum that a script has raised counts from now on.
    const int mostEnergy = model.resources.getMaxEnergy();
    EconomyStorage(m_values.element(), object.id()).loadAddedEnergy(model.resources);
    m_isOutdated = model.resources.getMaxEnergy() != mostEnergy || m_isOutdated;
}

void Economy::writeMachineTime() {
    // Only time above zero is handed over. At -400 nothing is written, and 1'000 ms later the
    // parameter grows by 600. The stored time of writing includes such a lead, so that Load()
    // finds it again.
    const std::int64_t elapsed = std::max<std::int64_t>(m_machineTime, 0);
    m_machineTime -= elapsed;
    const int time = plus(object.getParamInt("timer_for_machine"), elapsed);
    object.setParamInt("timer_for_machine", time);
    put(storedValues(), "timermac", time);
    // The rest is written less often.
    put(storedValues(), "timermacat", model.history.lastTick - m_machineTime);
}

std::function<void()> Economy::later(std::function<void()> act) {
    return [this, self = Handle<GObject>(&object), act = std::move(act)] {
        // The handle is asked before anything of this economy is touched, since its object may be
        // gone when the act is called.
        if (!self)
            return;
        catchUp();
        // Held only after catchUp(), which neither loads nor lets time pass while busy.
        const Busy::Scope scope(busy);
        act();
    };
}

void Economy::store() {
    if (m_values.areAnothers())
        return;
    // Purchases go into the balances before these are saved.
    creditBought();
    const EconomyStorage storage(m_values.element(), object.id());
    storage.save(model);
    writeMachineTime();
    saveSpoils(storage.values(), session, model);
    SavedPlay(engine.options(), object.id()).save(session.play);
}

void Economy::save(const char* reason) {
    logMessage("\n\n\n GEconomics::Save(%s) _last_timer = %d _cur_energy_timer = %d stackPointer = 0x%.8x\n\n\n",
               reason, saturated(model.history.lastTick / kMillisecondsPerSecond),
               saturated(model.resources.energyTime), 0U);
    store();
    planReminders(*this);
}

GEItems* Economy::items() const {
    return object.getParamObject<GEItems>("items");
}

ITasks* Economy::tasks() const {
    return object.getParamObject<ITasks>("tasks");
}

ItemInfoPtr Economy::findItem(int id) const {
    return items() ? items()->findItem(id) : nullptr;
}

int Economy::itemCount(int id) const {
    return items() ? items()->getItemCount(id) : 0;
}

bool Economy::isForSale(int itemId) const {
    const ItemInfoPtr item = findItem(itemId);
    return item && item->isForSale();
}

float Economy::taskChance(int itemId) const {
    return tasks() ? tasks()->itemDropChance(itemId) * model.effects.factor(&ItemEffect::taskFinds) : 0;
}

int Economy::pickRandomLocation(const std::function<bool(int)>& isAllowed) const {
    return model.locations.pickRandomLocation(engine.random, level(), [&](int index) {
        // The current location is ruled out whatever `isAllowed` says. An empty `isAllowed` rules
        // out nothing more.
        return index != session.location && (!isAllowed || isAllowed(index));
    });
}

void Economy::addCurrency(Currency& currency, int amount, float factor, const std::string& achievementKey,
                          int defaultGoal) {
    saveSoon(engine);
    currency.add(amount, factor);
    // Tested after the amount has been added, so that the payment that reaches the goal counts.
    // Income reports nothing, and later payments report again while the spent sum is at or above
    // the goal.
    if (amount < 0 && currency.spent >= object.getParamInt(achievementKey + 'n', defaultGoal))
        reportAchievement(engine, {object.getParamStr(achievementKey)});
}

void Economy::addRes1(int amount, bool bonus) {
    addCurrency(model.resources.res1, amount, bonus ? model.effects.factor(&ItemEffect::res1) : 1, "achres1",
                kDefaultRes1Goal);
}

void Economy::addRes2(int amount, bool bonus) {
    addCurrency(model.resources.res2, amount, bonus ? model.effects.factor(&ItemEffect::res2) : 1, "achres2",
                kDefaultRes2Goal);
}

void Economy::addBought(const BoughtCurrencies::Amounts& amounts, const std::string& lasting) {
    // One that was bought in spite of that is paid for again.
    const bool isAgain = lasting.empty() || hasBought(lasting);
    const std::string run = engine.options() ? runId(engine) : "here";
    // The first purchase of something lasting is recorded under its own name, where hasBought()
    // finds it. Anything else goes under the key of this run. The balances change only through
    // creditBought().
    BoughtCurrencies(storedValues()).add(isAgain ? run : lasting, amounts);
    creditBought();
}

bool Economy::hasBought(const std::string& lasting) {
    return BoughtCurrencies(storedValues()).has(lasting);
}

void Economy::creditBought() {
    if (!m_values.loaded() || m_values.areAnothers())
        return;
    const BoughtCurrencies::Amounts total = BoughtCurrencies(storedValues()).total();
    // Only the growth of the recorded total is credited, without a bonus: 150 recorded after 100
    // give 50. A second call adds nothing, and a total that has fallen takes nothing away.
    model.resources.res1.add(std::max(total[0] - m_bought[0], 0), 1);
    model.resources.res2.add(std::max(total[1] - m_bought[1], 0), 1);
    m_bought = total;
}

void Economy::addExp(int amount, bool bonus) {
    saveSoon(engine);
    amount = scaled(bonus ? model.effects.factor(&ItemEffect::exp) : 1, amount);
    if (amount < 0) {
        consoleLog("Exp < 0");
        // Experience does not fall here: a negative amount counts as none.
        amount = 0;
    }
    if (!model.tables.hasLevels())
        return;
    model.resources.exp = plus(model.resources.exp, amount);
    logMessage("\n\n\nGEconomics::addExp add (after bonuses) = %d new total = %d\n\n\n", amount, model.resources.exp);
    update();
}

void Economy::pay(Price price) {
    // A price of 30 becomes an amount of -30, which addCurrency() treats as spending and tests
    // against the achievement's goal.
    addRes1(minus(0, price.res1), true);
    addRes2(minus(0, price.res2), true);
}

void Economy::beginGame(const Play& play, const char* saveReason) {
    session.play = play;
    session.play->origin = session.origin = engine.navigation.currentScreenId;
    session.returnScreen = kNoId;
    // Needs session.play to be set already, because freeEnergy() takes the cost of the game from
    // it.
    showEnergy();
    // The next screen may hold this economy too, and would load what was saved before.
    save(saveReason);
}

bool Economy::isOpeningGame() const {
    return session.play && session.play->screen >= 0 && engine.navigation.nextScreenId == session.play->screen;
}

void Economy::earn(const Reward& reward, bool bonus) {
    // Keeps a define() that one of these steps brings about waiting until the whole reward is in
    // the model.
    const Busy::Scope scope(busy);
    addRes1(reward.price.res1, bonus);
    addRes2(reward.price.res2, bonus);
    model.resources.addRep(reward.rep);
    addExp(reward.exp, bonus);
    // addExp() returns before its update() when there are no levels, so the counters are shown and
    // saved from here.
    if (!model.tables.hasLevels())
        UpdateGlobal();
}

void Economy::UpdateGlobal() {
    const Busy::Scope scope(busy);
    const Resources& resources = model.resources;
    const int needed = model.tables.expForLevel(resources.level);
    ui["cntLev"].showValue(resources.level);
    ui["cntExp"].showValue(resources.exp);
    ui["cntExpBar"].showValue(resources.exp, needed);
    ui["cntExpNeed"].showValue(needed);
    showEnergy();
    showEnergyTimes();
    ui["cntRes1"].showValue(resources.res1.balance);
    ui["cntRes2"].showValue(resources.res2.balance);
    ui["cntRep"].showValue(truncateToInt(resources.rep), truncateToInt(LevelTables::kHighestRep));
    ui["rand_cnt"].showValue(object.getParamInt("rand_res1"));
    save("GEconomics::UpdateGlobal");
}

void Economy::fillCounters() {
    // Without a saved level the current player has not begun yet. Nothing is loaded for him then,
    // and counters that have been initialised start anew.
    const bool isNew = !childOf(m_values.element(), numbered("ecomics", object.id())).has("level");
    // Without its first state, which is for the map.
    if (!isNew && !m_values.loaded())
        define();
    if (!isNew)
        catchUp();
    const Resources& resources = model.resources;
    for (const auto& [key, value] : {std::pair{"cntLev", resources.level},
                                     {"cntExp", resources.exp},
                                     {"cntExpNeed", model.tables.expForLevel(resources.level)},
                                     {"cntEn", freeEnergy()},
                                     {"cntEnMax", resources.getMaxEnergy()},
                                     {"cntRes1", resources.res1.balance},
                                     {"cntRes2", resources.res2.balance},
                                     {"cntRep", truncateToInt(resources.rep)}}) {
        auto* counter = object.getParamObject<GCounter>(key);
        if (!isNew)
            setObjectValue(counter, value);
        else if (counter && counter->initCount() > 0)
            counter->beginAnew(); // Else he would find what the former player has.
    }
}

int Economy::freeEnergy() const {
    // The model still holds the cost of a game that has begun, so it is taken off only for
    // showing: 20 units with a cost of 5 show as 15. Another's game, or one that was left, takes
    // nothing.
    const bool isTaken = session.play && !session.play->isAnothers && !session.play->isLeft;
    return minus(model.resources.energy, isTaken ? session.play->cost : 0);
}

void Economy::showEnergy() {
    const int most = model.resources.getMaxEnergy();
    const int energy = freeEnergy();
    ui["cntEnMax"].showAmount(most);
    // Energy may exceed its maximum. With 12 units and a maximum of 10, the counter gets 12 as its
    // limit and so does not hide the rest.
    ui["cntEn"].showValue(energy, std::max(most, energy));
}

void Economy::showEnergyTimes() {
    const Resources& resources = model.resources;
    // Kept in 64 bits, since its product with the time per unit may not fit an int. With 3 units
    // missing at 60'000 ms each and 20'000 already passed, the next is due in 40'000 and all in
    // 160'000. With none missing, both times are 0.
    const std::int64_t missing = minus(resources.getMaxEnergy(), resources.energy);
    const auto timeLeft = [&](std::int64_t whole) {
        return missing > 0 ? std::max<std::int64_t>(boundedTime(whole) - resources.energyTime, 0) : 0;
    };
    ui["cntEnTime"].showTime(timeLeft(resources.getEnergyUnitTime()));
    ui["cntEnAll"].showTime(timeLeft(missing * model.tables.energyUnitTime()));
}

void Economy::writeBonusTotals() {
    object.setParamInt("total_amulet_bonus1", model.effects.sum(&ItemEffect::bonus1));
    object.setParamInt("total_amulet_bonus2", model.effects.sum(&ItemEffect::bonus2));
}

void Economy::showPlace(int index, std::string_view window) {
    session.placeWindow = window;
    session.placeAsker = object.sender();
    const Widget shown = ui[window];
    // In a part of another window, it is what the buttons around it are about.
    for (GObject* each = shown.object(); each; each = each->parent()) {
        if (each->getParamInt(kShownPlace, -1) >= 0)
            each->setParamInt(kShownPlace, -1);
    }
    // Set after the loop, which has cleared the window itself as well. Without such a window
    // nothing is marked, but the place still goes into "param".
    shown.set(kShownPlace, index);
    object.setParamInt("param", index);
    session.isParamUsed = true;
}

} // namespace tessarine::viewer::economy
