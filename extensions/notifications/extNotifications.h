#pragma once

// Local notifications and the application's badge.

#include "extensions/glue/s3eTypes.h"

/// Neither ever comes on Android.
enum extNotificationsCallback : int32 {
    EXT_NOTIFICATIONS_LOCAL = 1,
    EXT_NOTIFICATIONS_REMOTE = 2,
    EXT_NOTIFICATIONS_CALLBACK_MAX = 3
};

enum extNotificationsLaunchNotification : int32 {
    EXT_NOTIFICATIONS_LAUNCH_LOCAL = 1,
    EXT_NOTIFICATIONS_LAUNCH_REMOTE = 2,
    EXT_NOTIFICATIONS_LAUNCH_NONE = 3
};

struct extNotificationsEventInfo {
    const char* m_EventName;
    const char* m_EventMessage;
    std::uint64_t m_FireDateS;
    uint16 m_BadgeNo;
    const char* m_EventData;
    const char* m_BigPictureFile;
};

/// The slots, in the order in which the host gets them.
struct extNotificationsFunctions {
    s3eResult (*extNotificationsRegister)(extNotificationsCallback cbid, s3eCallback fn, void* userData);
    s3eResult (*extNotificationsUnRegister)(extNotificationsCallback cbid, s3eCallback fn);
    extNotificationsLaunchNotification (*extNotificationsGetLaunchNotification)();
    const char* (*extNotificationsGetRemoteNotificationToken)();
    /// The low 8 bits of the number.
    std::int8_t (*extNotificationsGetScheduleSize)();
    void (*extNotificationsCreate)(extNotificationsEventInfo* item);
    s3eResult (*extNotificationsErase)(const char* notificationID, const char* notificationMessage);
    void (*extNotificationsSetAppBadge)(int16 badgeNumber);
    s3eBool (*s3eIPhone_AppStartedWithNotification)();
};
