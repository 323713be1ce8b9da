/*
 * Writes the outcome of a game into the options and reads earlier values back to compare them.
 * Most results are stored twice, under a key of the game and its kind, and under "last_game." for
 * whichever game came last. Records have only the first key and never go down. The objects left
 * unfound follow a small cycle of their own: they are cleared once, then recorded until their ids
 * have been noted. Without options, reading gives 0 and writing does nothing.
 */
#include "viewer/games/hiddenobject/list/ListResults.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/games/hiddenobject/hint/ActionTypes.h"
#include "viewer/games/hiddenobject/object/GHiddenObject.h"

#include <algorithm>

namespace tessarine::viewer::hidden {
namespace {

// Hours are whole and each bound is exclusive, so 2 hours and 59 minutes give "h01_03" and exactly
// 3 hours give "h03_08". The bounds must stay in rising order, because the first match wins.
const char* playTimeBucket(std::int64_t seconds) {
    static constexpr std::pair<int, const char*> kBelowHours[] = {{1, "h00_01"},  {3, "h01_03"},  {8, "h03_08"},
                                                                  {16, "h08_16"}, {30, "h16_30"}, {45, "h30_45"},
                                                                  {60, "h45_60"}, {99, "h60_99"}};
    for (const auto& [hours, name] : kBelowHours) {
        if (seconds / kSecondsPerHour < hours)
            return name;
    }
    return "h99_inf";
}

// The names are picked by the enum's number, so they must stand in its order. A number outside the
// list gives an empty name, and so does a negative one, which turns into a huge index.
template <typename Enum>
std::string nameOf(Enum value, std::initializer_list<const char*> names) {
    const auto index = static_cast<std::size_t>(value);
    return index < names.size() ? names.begin()[index] : "";
}

} // namespace

// Callers rely on this to use the options without another check for null.
bool ListResults::storesResults() const {
    return m_list.engine().options() && !gameId().empty() && m_settings.kind != ListKind::Nothing;
}

// Game "g7" of kind 2 keeps its total under "g7.kind2.total_score", so each kind of a game has its
// own results.
std::string ListResults::resultKey(std::string_view name) const {
    return formatText("%s.kind%d.", gameId().c_str(), static_cast<int>(m_settings.kind)).append(name);
}

int ListResults::read(const std::string& key) const {
    const GOptions* options = m_list.engine().options();
    if (!options)
        return 0;
    return m_list.getParamInt("prof", 1) == 0 ? options->getInt(key) : options->getPlayerInt(key);
}

void ListResults::write(const std::string& key, const std::string& value) const {
    if (GOptions* options = m_list.engine().options())
        options->setStr(m_list.getParamInt("prof", 1) == 0 ? key : options->playerPath(key), value);
}

void ListResults::writeWithCopy(const std::string& name, int value) const {
    write(resultKey(name), value);
    write("last_game." + name, value);
}

// A stored 0 counts as no result, the same as a missing one.
bool ListResults::hasResult(const std::string& name) const {
    return read(resultKey(name)) != 0 || read("last_game." + name) != 0;
}

int ListResults::writeRecord(std::string_view name, int value) const {
    const int former = read(resultKey(name));
    // A record of 500 met by 620 is replaced and gives 120. Another 500 changes nothing and gives
    // 0.
    if (value <= former)
        return 0;
    write(resultKey(name), value);
    // Subtracting as double keeps the difference from overflowing an int.
    return truncateToInt(static_cast<double>(value) - former);
}

void ListResults::saveOptions(const Score& score, int foundCount, const GameTime& time) const {
    const Engine& engine = m_list.engine();
    const std::int64_t begun = engine.clock.milliseconds();
    if (storesResults()) {
        for (const auto& [name, won] : {std::pair{"star_time0", score.timeStar},
                                        {"star_combo0", score.comboStar},
                                        {"star_accuracy0", score.accuracyStar}}) {
            // The latest outcome goes under "last_star_time0" and the like, while the plain name
            // holds the record. A star once won therefore stays won when a later game misses it.
            writeWithCopy(std::string("last_") + name, won);
            writeRecord(name, won);
        }
        writeWithCopy("star_accuracy_wrong", score.fewMissesStar);
        writeWithCopy("total_score", score.total);
        writeWithCopy("normal_score", score.normal);
        writeWithCopy("bonus_for_speed", score.speedBonus);
        // Without a limit they only take the place of an earlier game's.
        if (time.isLimited() || hasResult("bonus_for_time"))
            writeWithCopy("bonus_for_time", score.timeBonus);
        if (time.isLimited() || hasResult("time_spent"))
            saveTimeSpent(time);
        const double gain = writeRecord("record_total_score", score.total);
        // The pack grows only by the gain, so that a game played again is not counted twice. If
        // its record rises from 500 to 620, a pack score of 1300 becomes 1420.
        if (const std::string pack = m_list.getParamStr("pack_id"); gain > 0 && !pack.empty())
            write(pack + ".pack_score", truncateToInt(read(pack + ".pack_score") + gain));
        writeWithCopy("ecmbScore", score.combo);
        writeRecord("rec_ecmbScore", score.combo);
        writeWithCopy("ecmbRowMax", score.longestComboRow);
        writeRecord("rec_ecmbRowMax", score.longestComboRow);
        writeWithCopy("clicks", foundCount);
    }
    if (engine.options())
        logMessage("\nGHiddenList::saveOptions() took %d milliseconds",
                   static_cast<int>(engine.clock.milliseconds() - begun));
}

void ListResults::saveTimeSpent(const GameTime& time) const {
    if (!storesResults())
        return;
    writeWithCopy("time_spent", time.secondsSpent());
    // This further value has one fixed key for all games and ignores "prof". The check above has
    // made sure that there are options.
    m_list.engine().options()->setInt("time_spent_hidden", time.secondsSpent());
}

int ListResults::session() const {
    if (!gameId().empty())
        return read(gameId() + ".ses");
    logMessage("\nGHiddenList::start(): current session cannot be determined");
    return 0;
}

void ListResults::setSession(int number) const {
    if (!gameId().empty())
        write(gameId() + ".ses", number);
}

void ListResults::clearUnfound() {
    m_unfoundRecorded = false;
    write("last_game.nfobjs", "");
    // A count of -1 tells that nothing was recorded yet, as 0 would mean that no object was left.
    write("last_game.nfcnt", -1);
}

void ListResults::recordUnfound(const std::vector<GHiddenObject*>& left) {
    // Once the ids are noted, count and ids both stay. With 5 left only the count is written, with
    // 2 left the count and both ids, and a later call with 1 left changes nothing.
    if (m_unfoundRecorded)
        return;
    write("last_game.nfcnt", static_cast<int>(left.size()));
    if (left.empty() || left.size() > 2)
        return;
    std::vector<int> ids;
    std::ranges::transform(left, std::back_inserter(ids), &GObject::id);
    write("last_game.nfobjs", joinInts(ids, ","));
    m_unfoundRecorded = true;
}

void ListResults::sendFlurryEventHintUsed(int actionType, const GameTime& time) const {
    // The event gives the time left in whole half minutes: 95,000 milliseconds become 3. A game
    // without a limit sends -1.
    constexpr double kHalfMinuteMs = 30'000;
    if (!storesResults())
        return logMessage("\nGHiddenList::sendFlurryEventHintUsed(): gameId or kind is not specified");
    const Engine& engine = m_list.engine();
    engine.logEvent(
        "hint_used",
        {{"T_play", playTimeBucket(engine.options()->playTime().playedSeconds())},
         {"location", gameId()},
         {"hint_id", std::string(hintActionName(actionType))},
         {"time_left", std::to_string(time.isLimited() ? truncateToInt(time.left() / kHalfMinuteMs) : -1)},
         {"mode", nameOf(m_settings.kind, {"nothing", "word", "sent", "delicon", "icon", "difference"})},
         {"anomaly", nameOf(m_settings.anomaly, {"none", "word", "night", "color_transformation", "smoke"})},
         {"N_exp", m_list.getParamStr("N_exp")}});
}

} // namespace tessarine::viewer::hidden
