#pragma once

// Asks the player to rate the game, after so many days, launches and events.

#include "extensions/glue/s3eTypes.h"

/// It comes with the button's index, an `int32`.
enum extAndroidAppiraterCallback : int32 {
    EXT_ANDROIDAPPIRATER_BUTTON_CLICK = 0,
    EXT_ANDROIDAPPIRATER_CALLBACK_MAX = 1
};

/// The slots, in the order in which the host gets them.
struct extAndroidAppiraterFunctions {
    s3eResult (*extAndroidAppiraterRegister)(extAndroidAppiraterCallback cbid, s3eCallback fn, void* userData);
    s3eResult (*extAndroidAppiraterUnRegister)(extAndroidAppiraterCallback cbid, s3eCallback fn);
    s3eResult (*AppiraterInit)(const char* title, const char* appName, const char* emailAddress,
                               const char* emailSubject, const char* emailText, bool needEmailButton, int days,
                               int launches, int events);
    s3eResult (*AppiraterEventOccured)();
};
