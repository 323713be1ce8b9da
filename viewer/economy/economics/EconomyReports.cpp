/*
 * Turns the economy's current state into analytics events and into the player values that friends
 * see. Each reporting method gathers key and value pairs from the model, the session and the
 * stored options, and passes them to `send`, which adds the engine and the targets. Numbers are
 * coarsened on the way by bands, log scales or steps. Much of this only reads, but `checkPlayTime`
 * moves a mark in the history, `firstFood` leaves a player option behind, and `writePublicStats`
 * writes options instead of sending. The options may be absent, so they are checked or replaced by
 * a fallback wherever they are used.
 */
#include "viewer/economy/economics/EconomyReports.h"

#include "viewer/core/options/SaveSoon.h"
#include "viewer/media/resources/GResTxt.h"

namespace tessarine::viewer::economy {
namespace {

constexpr int kDefaultPurchasesGoal = 15;
constexpr int kPlaysPerStep = 10;
constexpr int kPlayTimeStep = 10;
constexpr int kBlitzMode = 4;
constexpr int kHoursPerDay = 24;
constexpr int kLargestPublicCount = 255;

/// The name of the values below a limit. The last band of a list has no limit.
struct Band {
    float below;
    const char* name;
};
// The limits must rise, since `bandOf` takes the first one above the value. They are exclusive: 5
// seconds is not below 5 but is below 8, and so falls in "05-08". The 0 of the last entry is never
// compared.
constexpr Band kSecondsPerObject[] = {{1, "00-01"},  {2, "01-02"},  {3, "02-03"},  {5, "03-05"}, {8, "05-08"},
                                      {12, "08-12"}, {18, "12-18"}, {30, "18-30"}, {0, "30-inf"}};
constexpr Band kHintsPerObject[] = {{0.04F, "0.00-0.04"}, {0.08F, "0.04-0.08"}, {0.11F, "0.08-0.11"},
                                    {0.15F, "0.11-0.15"}, {0.20F, "0.15-0.20"}, {0.28F, "0.20-0.28"},
                                    {0.35F, "0.28-0.35"}, {0.5F, "0.35-0.50"},  {0, "0.60-inf"}};
constexpr Band kBattleSeconds[] = {{3, "0-3"},    {10, "3-10"},    {30, "10-30"},
                                   {60, "30-60"}, {120, "60-120"}, {0, "120+"}};

// The search leaves out the last band, so when no limit is above the value, the iterator it
// returns points at that very band. The list must hold at least one band.
std::string bandOf(float value, std::span<const Band> bands) {
    return std::find_if(bands.begin(), bands.end() - 1, [value](const Band& band) { return value < band.below; })->name;
}

std::string yesOrNo(bool value) {
    return value ? "yes" : "no";
}

// Blitz wins over the stored mode, so a blitz location reports 4 whatever its mode is.
int modeNumber(const LocationProgress& progress) {
    return progress.blitz ? kBlitzMode : static_cast<int>(progress.mode);
}

// Zero and negative values pass through unchanged, so `logScale` is asked only about positive
// ones.
int logScaleIfPositive(int value) {
    return value > 0 ? logScale(value) : value;
}

// One number holds both kinds of game: a location is its index, a monster the bitwise complement
// of its index. So 3 gives "loc_3", -1 gives "mon_0" and -3 gives "mon_2". The casino's own value
// has to be tested first, or it would be formatted as one of these.
std::string gameName(int lastGame) {
    if (lastGame == History::kCasinoGame)
        return "casino";
    return lastGame >= 0 ? formatText("loc_%d", lastGame) : formatText("mon_%d", ~lastGame);
}

/// Each of the first launches counts, and every tenth after them.
int launchScale(int launches) {
    // Up to 100 the count is exact. Beyond it the integer division drops the remainder: 109 still
    // gives 100, 110 gives 101 and 257 gives 115.
    constexpr int kExact = 100;
    constexpr int kStep = 10;
    return launches > kExact ? (launches - kExact) / kStep + kExact : launches;
}

} // namespace

void EconomyReports::send(const std::string& event, const std::vector<EventValue>& values, EventTargets targets) const {
    report(m_economy.engine, event, values, targets);
}

// Without options the caller gets the same fallback as for a value that is not there.
std::string EconomyReports::playerValue(std::string_view key, std::string_view fallback) const {
    const GOptions* options = m_economy.engine.options();
    return options ? options->getPlayerStr(key, fallback) : std::string(fallback);
}

std::string EconomyReports::globalValue(std::string_view key, std::string_view fallback) const {
    const GOptions* options = m_economy.engine.options();
    return options ? options->getStr(key, fallback) : std::string(fallback);
}

int EconomyReports::lastOpenedTaskId() const {
    return m_economy.tasks() ? m_economy.tasks()->getLastOpenedTaskId() : kNoId;
}

// The coin amounts are sent on the log scale, the diamonds as they are. Location plays are counted
// in whole tens, so 37 plays give 3. `levelReached` looks up "coins_left_log" in this list, so
// that key has to stay.
std::vector<EventValue> EconomyReports::spending() const {
    const Resources& resources = m_model.resources;
    return {{"usd_spent", globalValue("total_usd", "0")}, {"coins_spent_log", logScale(resources.res1.spent)},
            {"diams_spent", resources.res2.spent},        {"coins_left_log", logScale(resources.res1.balance)},
            {"diams_left", resources.res2.balance},       {"loc10buf", m_model.history.locationPlays / kPlaysPerStep}};
}

void EconomyReports::levelReached() const {
    std::vector<EventValue> values = spending();
    // The two counters go in just before the coins that are left. The place is found by key and
    // not by number, so other entries of `spending` can move without harm.
    values.insert(values.begin() + positionOf(values, "coins_left_log", &EventValue::key),
                  {{"hints_used_total", playerValue("hints_used_total", "0")},
                   {"minigames_play_count", playerValue("minigames_play_count", "0")}});
    // The level is part of the event's name, padded to two digits: level 7 sends
    // "xplevel_07_reached".
    send(formatText("xplevel_%02d_reached", m_economy.level()), values);
    send("xplevel_up", {{"N_lev", m_economy.level()}});
}

// The event's name is also the key of the player option that remembers it. Items that give no
// energy are ignored, and without options nothing is sent, since there would be nowhere to keep
// the mark.
void EconomyReports::firstFood(const std::string& event, const ItemInfo& item) const {
    GOptions* options = m_economy.engine.options();
    if (item.effect.energy <= 0 || !options || options->getPlayerInt(event) != 0)
        return;
    // Marked before sending, so a later call with the same event stops at the check above.
    options->setPlayerInt(event, 1);
    saveAfterStep(m_economy.engine, &m_economy.object, CloudSave::No, "first food");
    send(event, {{"N_exp", paddedLevel(m_economy.level())},
                 {"food_id", item.id},
                 {"energy_left", m_model.resources.energy},
                 {"diams_price", item.price.res2},
                 {"last_task_open", lastOpenedTaskId()},
                 {"last_loc", m_economy.session.location}});
}

// One item can cause several events: it may give energy and also last for a time. `firstFood`
// tests the energy itself and can therefore be called for whatever was used.
void EconomyReports::itemUsed(const ItemInfo& item) const {
    const Resources& resources = m_model.resources;
    if (item.effect.energy > 0) {
        const auto most = static_cast<float>(m_model.tables.maxEnergyForLevel(resources.level));
        // The energy becomes a float before the division, or 30 of 120 would give 0 and not a
        // quarter. A maximum of 0 yields 0 percent instead of a division by zero.
        const float percent = most > 0 ? static_cast<float>(resources.energy) / most * kPercent : 0;
        send("food_eaten", {{"N_exp", paddedLevel(resources.level)},
                            {"food_id", item.id},
                            {"energy_left", resources.energy},
                            {"energy_left_pct", truncateToInt(resources.getMaxEnergyBonus() * percent)}});
    }
    firstFood("1st_run_use_energy", item);
    if (item.effect.durationMs > 0)
        send("amulet_used", {{"N_exp", paddedLevel(resources.level)}, {"amulet_id", item.id}});
}

void EconomyReports::itemBought(const ItemInfo& item, int count) const {
    const Engine& engine = m_economy.engine;
    // The test is "at least", so with the default goal the 15th purchase reports the achievement
    // and so does each one after it.
    if (count >= m_economy.object.getParamInt("achbuyn", kDefaultPurchasesGoal))
        reportAchievement(engine, {m_economy.object.getParamStr("achbuy")});
    firstFood("1st_run_buy_energy", item);
    // The item's section supplies the rest of the event's name. Without texts the name is just
    // "buy_".
    send("buy_" + (engine.texts ? engine.texts->getFirstText(item.section) : ""),
         {{"id", item.id},
          {"exp_level", m_economy.level()},
          {"discount", 0},
          {"coins_price", item.price.res1},
          {"diams_price", item.price.res2},
          {"t_log_ses", sessionLength(engine)},
          {"last_task_open", lastOpenedTaskId()},
          {"last_loc", m_economy.session.location}});
}

// The day count is whole days: 50 hours give 2. Without options it is 1. A missing launch count is
// read as 1, and a large one is coarsened by `launchScale`.
void EconomyReports::realPurchase() const {
    send("purchase_ok", {{"total_usd", globalValue("total_usd")},
                         {"price_usd", globalValue("price_usd")},
                         {"exp_level", m_economy.level()},
                         {"history", globalValue("purchases_history")},
                         {"last_game", gameName(m_model.history.lastGame)},
                         {"day_count", m_economy.engine.options() ? toInt(globalValue("r_hours")) / kHoursPerDay : 1},
                         {"session_count", launchScale(toInt(globalValue("r_launches", "1")))},
                         {"t_log_ses", sessionLength(m_economy.engine)}});
}

void EconomyReports::suspended() const {
    send(toInt(globalValue("r_launches")) > 1 ? "close_eco" : "close_first_eco",
         {{"coins_left_log", logScale(m_model.resources.res1.balance)},
          {"diams_left", m_model.resources.res2.balance},
          {"energy_left", m_model.resources.energy},
          {"t_log_ses", sessionLength(m_economy.engine)}});
}

void EconomyReports::checkPlayTime() const {
    GOptions* options = m_economy.engine.options();
    if (!options)
        return;
    options->updateInstallTime();
    // An edited mark far below the scale would be caught up with for ever.
    int& mark = m_model.history.playTimeMark;
    mark = std::max(mark, 0);
    // Reaching the mark is enough: at a scale of 30 the mark 30 is reported and moves to 40. One
    // call reports one mark, so if several have been passed, the following calls catch up one by
    // one.
    if (logScale(options->playTime().playedSeconds()) < mark)
        return;
    std::vector<EventValue> values = spending();
    values.emplace_back("num_loc", logScaleIfPositive(m_model.history.locationPlays));
    for (const char* key : {"num_bj_bl", "num_bj_sn", "num_bs_bl", "num_bs_sn"})
        values.emplace_back(key, logScaleIfPositive(m_economy.object.getParamInt(key)));
    send(formatText("t_log_play_%02d", mark), values);
    // `mark` refers to the model's history, so the step is already in the model when the save
    // below runs.
    mark += kPlayTimeStep;
    m_economy.save("GEconomics::flurryCheckLogPlayTime");
}

// The index must name a location, because the pointer from `at` is used unchecked. The same holds
// for `locationEnded`.
void EconomyReports::locationStarted(int index) const {
    const LocationProgress& progress = m_model.locations.at(index)->progress;
    send(formatText("loc_%d_started", index),
         {{"active_task", yesOrNo(m_economy.tasks() && m_economy.tasks()->isLocationWanted(index))},
          {"exp", paddedLevel(m_economy.level())},
          {"mode", modeNumber(progress)},
          {"anomaly", progress.anomaly}});
}

void EconomyReports::locationEnded(int index, bool won) const {
    const EventValue level{"N_exp", m_economy.level()};
    const EventValue mode{"mode", modeNumber(m_model.locations.at(index)->progress)};
    // Taken from the session's last play, while `locationStarted` reads the anomaly from the
    // location's progress.
    const EventValue anomaly{"anomaly", m_economy.session.lastPlayAnomaly};
    const EventValue objectsLeft{"obj_left_id", playerValue("last_game.nfobjs")};
    // A lost game reports how many objects were left. A won one reports bands for the time and the
    // hints per object instead.
    if (!won) {
        return send(formatText("loc_%d_failed", index),
                    {mode, level, anomaly, {"obj_left_n", playerValue("last_game.nfcnt")}, objectsLeft});
    }
    send(formatText("loc_%d_success", index),
         {level,
          {"sec_per_obj", bandOf(toFloat(playerValue("time_obj_num")), kSecondsPerObject)},
          {"hint_per_obj", bandOf(toFloat(playerValue("hints_obj_num")), kHintsPerObject)},
          mode,
          anomaly,
          objectsLeft,
          {"time_log", logScale(toInt(globalValue("time_spent_hidden")))}});
}

void EconomyReports::battleStarted(int index) const {
    const std::string level = paddedLevel(m_economy.level());
    send("match3_started",
         {{"active_task", yesOrNo(m_economy.tasks() && m_economy.tasks()->isMonsterWanted(index))},
          {"N_exp", level},
          {"disaster", index}},
         EventTargets::Service);
    // A second event is sent if the player fights although he holds enough of the item that would
    // drive the monster off: needing 3 and holding 3 counts. The item is looked up first, so an id
    // the economy does not know sends nothing.
    const ItemInfo::Ingredient repellent = elementAt(m_model.monsters, index)->repellent;
    if (m_economy.findItem(repellent.id) && m_economy.itemCount(repellent.id) >= repellent.amount)
        send("match3_play_no_ban", {{"exp", level}, {"disaster", index}}, EventTargets::Statistics);
}

void EconomyReports::battleEnded(int index, bool won, bool byItem) const {
    // Whole seconds, rounded down: 29,999 ms become 29 and fall in the band "10-30".
    const int seconds = toInt(globalValue("time_spent_match")) / kMillisecondsPerSecond;
    std::vector<EventValue> values{
        {"active_task", yesOrNo(m_economy.tasks() && m_economy.tasks()->isMonsterWanted(index))},
        {"N_exp", paddedLevel(m_economy.level())},
        {"disaster", index},
        {"time", bandOf(static_cast<float>(seconds), kBattleSeconds)}};
    // Using the item ends the report here, whatever `won` says. A monster without a level asks for
    // no energy, so the player counts as having enough.
    if (byItem) {
        const std::optional<MonsterLevel> level = elementAt(m_model.monsters, index)->level();
        values.emplace_back("has_energy", !level || m_model.resources.energy >= level->energy ? 1 : 0);
        return send("match3_banish", values, EventTargets::Statistics);
    }
    values.emplace_back("time_log", logScale(seconds));
    // Quitting matters only if the battle was not won, as `won` is looked at first below.
    const char* loss = toInt(playerValue("last_game.quit")) == 1 ? "match3_quit" : "match3_loss";
    send(won ? "match3_win" : loss, values, EventTargets::Service);
}

void EconomyReports::collectionGathered(int index) const {
    const Collection* gathered = m_model.collections.at(index);
    if (!gathered || !gathered->isComplete())
        return;
    int total = 0;
    int different = 0;
    for (const Collection& each : m_model.collections.all()) {
        // Both the complete sets in hand and the completions already counted go into the total. A
        // collection with 2 sets and 3 completions adds 5 to `total` but just 1 to `different`.
        total = plus(total, plus(each.getCompleteSets(), each.completions));
        different += each.isComplete() || each.completions > 0 ? 1 : 0;
    }
    send("collect_collect", {{"collect_id", gathered->name},
                             {"exp_level", m_economy.level()},
                             {"collect_n_tot", total},
                             {"collect_n_uniq", different}});
}

void EconomyReports::collectionSold(int name) const {
    send("collect_charge", {{"collect_id", name},
                            {"exp_level", m_economy.level()},
                            {"collect_n_tot", m_model.collections.totalCompletions()},
                            {"collect_n_uniq", m_model.collections.countCompletedCollections()}});
}

void EconomyReports::writePublicStats() const {
    GOptions* options = m_economy.engine.options();
    if (!options)
        return;
    options->setPlayerInt("public.EconomicsLevel", m_economy.level());
    const std::string key = m_economy.object.getParamStr("fbopt");
    if (key.empty())
        return;
    // Each count is held within 0 to 255, so that it fits its half of the packed value below.
    const auto asByte = [](int value) { return std::clamp(value, 0, kLargestPublicCount); };
    const int different = asByte(m_model.collections.countCompletedCollections());
    options->setPlayerInt("public.EconomicsCollectionsUniq", different);
    options->setPlayerInt("public.EconomicsCollectionsTotal", asByte(m_model.collections.totalCompletions()));
    // Two counts in one number: level 12 with 5 different collections gives 12 * 256 + 5 = 3077.
    // Dividing by 256 gives back the level, and the remainder is the collections. Without the
    // clamp a count of 256 would spill into the level.
    options->setPlayerInt(key, asByte(m_economy.level()) * (kLargestPublicCount + 1) + different);
}

} // namespace tessarine::viewer::economy
