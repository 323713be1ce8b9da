#pragma once

// The system's dialog for sharing a picture and two texts.

#include "extensions/glue/s3eTypes.h"

/// None ever comes.
enum extShareDialogCallback : int32 {
    EXT_SHAREDIALOG_CALLBACK_INIT = 0,
    EXT_SHAREDIALOG_CALLBACK_REGISTER = 1,
    EXT_SHAREDIALOG_CALLBACK_UNREGISTER = 2
};

/// The slots, in the order in which the host gets them.
struct extShareDialogFunctions {
    s3eResult (*extShareDialogRegister)(extShareDialogCallback cbid, s3eCallback fn, void* userData);
    s3eResult (*extShareDialogUnRegister)(extShareDialogCallback cbid, s3eCallback fn);
    void (*extShareDialogShowShareDialog)(const char* pic, const char* text1, const char* text2);
};
