#include "extensions/notifications/extNotifications.h"

#include "extensions/glue/java/Calls.h"

using namespace tessarine::extensions;

namespace {

static_assert(has32BitSize<extNotificationsEventInfo>(32));

std::int8_t getScheduleSize() {
    return static_cast<std::int8_t>(callJava<"extNotificationsGetScheduleSize", int>());
}

void create(extNotificationsEventInfo* item) {
    if (item) {
        callJava<"extNotificationsCreate">(item->m_EventName, item->m_EventMessage, item->m_EventData,
                                           static_cast<int64>(item->m_FireDateS), int{item->m_BadgeNo},
                                           item->m_BigPictureFile);
    }
}

} // namespace

void RegisterExt(s3eEdkExternalFuncsT funcs) {
    const extNotificationsFunctions table{
        registerCallback,
        unregisterCallback,
        forward<"extNotificationsGetLaunchNotification">,
        alwaysEmptyText, // GetRemoteNotificationToken
        getScheduleSize,
        create,
        forward<"extNotificationsErase">,
        forward<"extNotificationsSetAppBadge">,
        always<false>, // AppStartedWithNotification
    };
    registerBridge(funcs, {"extNotifications", 0x8BFE26EA, EXT_NOTIFICATIONS_CALLBACK_MAX, "NOTIFICATIONS"}, table,
                   {.javaClass = "com/tarvelmont/extensions/extNotifications/extNotifications",
                    .traces = {{InitStep::Succeeded, "NOTIFICATIONS init success"}},
                    .terminate = forward<"extNotificationsTerminate">});
}
