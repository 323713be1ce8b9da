#pragma once

// Shows and hides the parts of Android's own interface.

#include "extensions/glue/s3eTypes.h"

enum extAndroidSystemUIFlag : int32 {
    S3E_ANDROID_SYSTEM_UI_FLAG_FULLSCREEN = 0,
    S3E_ANDROID_SYSTEM_UI_FLAG_HIDE_NAVIGATION = 1,
    S3E_ANDROID_SYSTEM_UI_FLAG_IMMERSIVE = 2,
    S3E_ANDROID_SYSTEM_UI_FLAG_IMMERSIVE_STICKY = 3,
    S3E_ANDROID_SYSTEM_UI_FLAG_STATUS_BAR = 4
};

/// The slots, in the order in which the host gets them.
struct extAndroidSystemUIFunctions {
    void (*extAndroidSystemUISetVisibility)(extAndroidSystemUIFlag flag, bool on);
};
