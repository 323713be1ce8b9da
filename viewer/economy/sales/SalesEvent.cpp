/*
 * Reads sales events and user groups from their elements and tests them against a player's
 * history. A group is a coarse filter in whole days, while an event compares spans in seconds and
 * adds conditions on date and level. Both only answer questions; what has already fired, including
 * the events listed in "before", is for the caller to check.
 */
#include "viewer/economy/sales/SalesEvent.h"

#include "viewer/economy/common/Elements.h"
#include "viewer/economy/common/Numbers.h"

namespace tessarine::viewer::economy {
namespace {

constexpr int kDefaultYear = 1971;
// std::tm counts its years from here.
constexpr int kFirstCalendarYear = 1900;

// A bound that is missing gets the fallback on its own, so an element may give just one end.
Span readSpan(const GData& element, const std::string& stem, int fallback) {
    return {element.getInt(stem + "_min", fallback), element.getInt(stem + "_max", fallback)};
}

} // namespace

SalesEvent::SalesEvent(const GData& element)
    : id(element.getInt("ev_id", -1)), levelKey(element.getStr("ev_opt")), lowestLevel(element.getInt("ev_lev", -1)),
      levels(element.getIntArray("ev_levs")), before(element.getIntArray("ev_before")),
      sinceInstall(readSpan(element, "ev_inst", -1)), sincePurchase(readSpan(element, "ev_purch", -1)),
      sinceEvent(readSpan(element, "ev_ev", -1)), date(static_cast<Date>(element.getInt("ev_date"))),
      year(element.getInt("ev_year", kDefaultYear)), month(element.getInt("ev_month")),
      day(element.getInt("ev_day", 1)), objectId(element.getInt("ev_obj", -1)), state(element.getStr("ev_st")),
      repeats(element.getBool("ev_repeat")) {}

// The month is compared with tm_mon, which starts at 0, so January is 0 and December 11, while
// days start at 1. A year of 2024 is compared as 124, and only for Date::OneYear; other dated
// events come back every year.
bool SalesEvent::fits(const PlayerHistory& history, std::int64_t sinceLastEvent, int level) const {
    const std::tm& today = history.today;
    const bool onDate =
        date <= Date::Any || (today.tm_mday == day && today.tm_mon == month &&
                              (date != Date::OneYear || today.tm_year == minus(year, kFirstCalendarYear)));
    // Every condition must hold. The level has to reach the lowest one and, if a list is given,
    // also be in it.
    return onDate && sinceInstall.holdsOpenEnded(history.sinceInstall) &&
           sincePurchase.holdsOpenEnded(history.sincePurchase) && sinceEvent.holdsOpenEnded(sinceLastEvent) &&
           level >= lowestLevel && (levels.empty() || contains(levels, level));
}

UsersGroup::UsersGroup(const GData& element)
    : daysSinceLastSession(readSpan(element, "t_last_ses", 0)), daysSincePurchase(readSpan(element, "t_last_buy", 0)),
      daysSinceInstall(readSpan(element, "t_days", 0)),
      events(readGroup(element, "event", [](const GData& event) { return SalesEvent(event); })) {}

// The division drops part days: 172799 seconds are still 1 day, and 172800 are 2.
bool UsersGroup::includes(const PlayerHistory& history) const {
    return daysSinceLastSession.holds(history.sinceLastSession / kSecondsPerDay) &&
           daysSincePurchase.holds(history.sincePurchase / kSecondsPerDay) &&
           daysSinceInstall.holds(history.sinceInstall / kSecondsPerDay);
}

} // namespace tessarine::viewer::economy
