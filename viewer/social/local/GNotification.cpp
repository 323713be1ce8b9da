/*
 * Turns the object's parameters into a reminder and hands it to the platform, to the cloud as a
 * push, or to both. The states work as commands: enterState() carries one out and then returns to
 * Idle. For Set, set() builds a single Notification from the parameters, using some of them up,
 * and gives the same one to each chosen channel. What is still planned from an earlier run is
 * cancelled at the start, but not after a reload of the game, which a service of the engine
 * remembers.
 */
#include "viewer/social/local/GNotification.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/social/cloud/GCloud.h"
#include "viewer/social/common/Numbers.h"

namespace tessarine::viewer::social {
namespace {

constexpr std::string_view kCounter = "notifNum";

/// The values of "send".
enum class Channels { Both = 0, Local = 1, Push = 2 };

/// A time from 22:00 to 08:00 becomes 08:00, with its seconds.
std::int64_t notAtNight(std::int64_t time) {
    constexpr int kEvening = 22;
    constexpr int kMorning = 8;
    constexpr int kHoursPerDay = 24;
    constexpr int kSixty = 60;
    const std::tm local = localTime(time);
    // 08:00 still counts as day and 22:00 already as night, so 21:59 stays and 22:00 moves.
    if (local.tm_hour >= kMorning && local.tm_hour < kEvening)
        return time;
    // At 23:30:15 this gives (8 + 24 - 23) % 24 = 9 hours, and the next line adds 9 * 60 - 30 =
    // 510 minutes, which leads to 08:00:15. At 02:15 it gives 6 hours, and 345 minutes are added.
    const int hours = (kMorning + kHoursPerDay - local.tm_hour) % kHoursPerDay;
    return time + (hours * kSixty - local.tm_min) * kSixty;
}

/// What was planned for the player's absence is taken back when the program starts, but not when the game is reloaded.
struct ReminderRun final : IGService {
    // The flag is not reset, so after the first reload neither onLoaded() nor onOptionsCreate()
    // clears anything for the rest of the run.
    void onReload() override { reloaded = true; }
    bool reloaded = false;
};

} // namespace

StateNames GNotification::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Idle, "idle"},
        {State::Set, "set", "Plans the notification"},
        {State::Clear, "clear", "Cancels all notifications"},
        {State::Erase, "erase", "Cancels the notification"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

void GNotification::onLoaded() {
    engine().singletons.notification = this;
    if (!engine().services.registerService<ReminderRun>().reloaded)
        ClearAllNotifications();
}

// Clears once more, because onLoaded() may run while there are no options yet.
// ClearAllNotifications() then gets no further than the platform's notifications, and the counter
// and the pushes are left for this call.
void GNotification::onOptionsCreate() {
    if (!engine().services.registerService<ReminderRun>().reloaded)
        state(State::Clear);
}

// Borrows the object's parameters for one reminder: they are copied, overwritten, used by the Set
// state and put back. The state has to be done with them before they are restored. Restoring
// matters for "notifnum" and "name_add" too, since set() leaves both at -1.
void GNotification::plan(const Reminder& reminder) {
    const std::pair<const char*, std::int64_t> values[] = {{"notifnum", reminder.number},
                                                           {"delay", reminder.delaySeconds},
                                                           {"name", reminder.titleRow},
                                                           {"name_sense", reminder.titlePart},
                                                           {"name_add", -1},
                                                           {"message", reminder.messageRow},
                                                           {"message_sense", reminder.messagePart}};
    // What the game has set is for a reminder of its own.
    const GDataPtr own = params().copy();
    for (const auto& [key, value] : values)
        setParamInt(key, value);
    setParamInt("event_data", reminder.eventData);
    state(State::Set);
    for (const auto& [key, value] : values)
        setParam(key, own->getStr(key));
}

void GNotification::enterState(int code) {
    recordState(code);
    // Ends in Clear instead of Idle and plans nothing. ClearAllNotifications() is not called on
    // this path, so earlier reminders stay.
    if (is(State::Set) && areRemindersDisabled(*this)) {
        logMessage("\nGNotification::state(ST_SET) - disabled \n");
        return recordState(State::Clear);
    }
    if (is(State::Set)) {
        set();
    } else if (is(State::Clear)) {
        logMessage("\nGNotification::state(ST_CLEAR) clear all notifications");
        ClearAllNotifications();
    } else if (is(State::Erase)) {
        logMessage("\nGNotification::state(ST_ERASE)");
        // Reminders are found by their texts, so the parameters have to give the same title as
        // when it was planned. If "name_add" was 3 then, it has to be set to 3 again, because
        // takeTitle() has used it up.
        EraseNotification(message(), takeTitle());
    }
    recordState(State::Idle);
}

void GNotification::ClearAllNotifications() const {
    if (auto* platform = engine().services.find<ILocalNotifications>())
        platform->clearAll();
    GOptions* options = engine().singletons.options;
    if (!options)
        return;
    // The next reminder without a number of its own gets 1 again.
    options->setInt(kCounter, 0);
    if (auto* pushes = engine().services.find<PlannedPushes>())
        pushes->clear(options->currentPlayer());
}

void GNotification::EraseNotification(const std::string& message, const std::string& title) {
    logMessage("\nGNotification::EraseNotification erase notification title: %s, message: %s\n", title.c_str(),
               message.c_str());
    if (auto* platform = engine().services.find<ILocalNotifications>())
        platform->erase(message, title);
    if (GCloud* cloud = GCloud::instance(engine()))
        cloud->removeNotification(title);
}

void GNotification::set() {
    logMessage("\nGNotification::state(ST_SET) \n");
    const ILocalNotifications::Notification notification{takeNumber(), takeTitle(), message(), notAtNight(dueTime()),
                                                         getParamStr("eventdata", "-1")};
    // A value other than 0, 1 and 2 plans nothing, though the number and the title have been taken
    // by then.
    const auto channels = static_cast<Channels>(getParamInt("send"));
    logMessage("\nGNotification::state(ST_SET) ntype = %d\n", static_cast<int>(channels));
    if (channels == Channels::Both || channels == Channels::Local)
        scheduleLocally(notification);
    if (channels == Channels::Both || channels == Channels::Push)
        schedulePush(notification);
}

// With the text "Gift" and "name_add" at 3 the title is "Gift3", and the next one is plain "Gift"
// unless the parameter is set again.
std::string GNotification::takeTitle() {
    const std::string title = engine().getText(getParamInt("name", kNoId), getParamInt("name_sense"));
    const int addition = getParamInt("name_add", -1);
    if (addition < 0)
        return title;
    setParamInt("name_add", -1);
    return title + std::to_string(addition);
}

std::string GNotification::message() const {
    return engine().getText(getParamInt("message", kNoId), getParamInt("message_sense"));
}

// The counter goes up even when "notifnum" decides. With a counter of 4 and "notifnum" at 12, the
// result is 12 and the counter is left at 5. The cast keeps the low 16 bits, so 65536 becomes 0.
std::uint16_t GNotification::takeNumber() {
    int number = 1;
    if (GOptions* options = engine().options()) {
        number = addClamped(options->getInt(kCounter), 1);
        options->setInt(kCounter, number);
    }
    if (const int given = getParamInt("notifnum", -1); given >= 0) {
        number = given;
        setParamInt("notifnum", -1);
    }
    return static_cast<std::uint16_t>(number);
}

// A delay of 0 or more wins over the date, and 0 means now. The date is in local time and follows
// std::tm: "month" counts from 0 and "day" from 1, so year 2030, month 11, day 25 is 25 December
// 2030, with 2030 - 1900 = 130 as tm_year.
std::int64_t GNotification::dueTime() const {
    constexpr int kDefaultYear = 1971;
    constexpr int kFirstYear = 1900;
    if (const int delay = getParamInt("delay", -1); delay >= 0) {
        const std::int64_t now = engine().clock.now();
        logMessage("\n\n\nGNotification::state(ST_SET) getAccurateTime()/1000 = %lld delay = %d\n\n\n",
                   static_cast<long long>(now), delay);
        return now + delay;
    }
    std::tm date{};
    date.tm_sec = getParamInt("sec");
    date.tm_min = getParamInt("min");
    date.tm_hour = getParamInt("hour");
    date.tm_mday = getParamInt("day", 1);
    date.tm_mon = getParamInt("month");
    date.tm_year = addClamped(getParamInt("year", kDefaultYear), -kFirstYear);
    // Lets mktime() find out whether daylight saving time applies on that date.
    date.tm_isdst = -1;
    return std::mktime(&date);
}

void GNotification::scheduleLocally(const ILocalNotifications::Notification& notification) const {
    logMessage("\nGNotification::state(ST_SET) set notification time:%lld, title: %s, message: %s\n",
               static_cast<long long>(notification.dueTime), notification.title.c_str(), notification.message.c_str());
    if (auto* platform = engine().services.find<ILocalNotifications>())
        platform->schedule(notification);
    else
        logMessage("\nGNotification::state() - Extention not supported \n");
}

// The cloud reads its own parameters, so they have to be filled before its state is set.
// "notif_date" has already been moved out of the night, while "notif_delay" is the delay as given,
// or -1 for a date.
void GNotification::schedulePush(const ILocalNotifications::Notification& notification) {
    logMessage("\nGNotification::state(ST_SET) seting parse push\n");
    GCloud* cloud = GCloud::instance(engine());
    if (!cloud)
        return;
    cloud->setParam("notif_name", notification.title);
    cloud->setParamInt("notif_date", notification.dueTime);
    cloud->setParamInt("notif_delay", getParamInt("delay", -1));
    cloud->setParam("notif_message", notification.message);
    cloud->setParamInt("notif_permanent", getParamInt("notif_permanent"));
    setParamInt("notif_permanent", 0);
    cloud->state(GCloud::State::AddNotification);
}

} // namespace tessarine::viewer::social
