/*
 * Rebuilds the player's notifications from the state of the economy: the old ones are erased
 * first, then the task reminder, the message about full energy and the reputation warnings are
 * planned anew. Energy and reputation messages each depend on a text parameter of the economy's
 * object. Without a notification service nothing happens, not even for the tasks.
 */
#include "viewer/economy/economics/Reminders.h"

#include "viewer/core/services/OnlineInterfaces.h"
#include "viewer/economy/economics/Economy.h"

namespace tessarine::viewer::economy {
namespace {

constexpr std::pair<std::string_view, float> kRepWarnings[] = {
    {"notifRep1", 760}, {"notifRep2", 520}, {"notifRep3", 260}};
constexpr int kMessagePart = static_cast<int>(Sense::Description);

} // namespace

void planReminders(Economy& economy) {
    INotification* notifications = economy.engine.singletons.notification;
    if (!notifications)
        return;
    const auto textOf = [&](std::string_view key) { return economy.object.getParamInt(key, kNoId); };
    const auto plan = [&](std::string_view key, std::int64_t seconds) {
        notifications->plan(
            {.delaySeconds = seconds, .titleRow = textOf(key), .messageRow = textOf(key), .messagePart = kMessagePart});
    };
    // Everything goes before anything is planned, so a message whose condition no longer holds,
    // such as energy that is full by now, does not stay behind.
    for (const std::string_view key : {"notifEn", "notifRep1", "notifRep2", "notifRep3"})
        notifications->EraseNotification(economy.engine.getText(textOf(key), kMessagePart),
                                         economy.engine.getText(textOf(key)));

    if (ITasks* tasks = economy.tasks())
        tasks->scheduleReminder(economy.model.tables.reminderDelaySeconds(economy.level()));
    const Resources& resources = economy.model.resources;
    if (textOf("notifEn") >= 0 && resources.energy < resources.getMaxEnergy())
        plan("notifEn", resources.secondsToFullEnergy());
    for (const auto& [key, threshold] : kRepWarnings) {
        if (textOf(key) < 0)
            continue;
        // No value means that no warning is due for this threshold; the others are still tried.
        if (const auto minutes =
                resources.minutesUntilRepFallsTo(threshold, economy.object.getParamFloat("KOfflineRep")))
            plan(key, std::int64_t{*minutes} * kSecondsPerMinute);
    }
}

} // namespace tessarine::viewer::economy
