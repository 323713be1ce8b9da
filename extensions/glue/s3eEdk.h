#pragma once

// What a host and an extension library give each other.

#include "extensions/glue/s3eTypes.h"

#include <cstdarg>

enum TraceLevelEdk : int32 { L_EDK_INFO = 1, L_EDK_DEBUG = 2, L_EDK_WARNING = 4, L_EDK_ERROR = 8 };

enum s3eEdkErrorPriority : int32 {
    S3E_EXT_ERROR_PRI_MINOR = 0,
    S3E_EXT_ERROR_PRI_NORMAL = 1,
    S3E_EXT_ERROR_PRI_MAJOR = 2,
    S3E_EXT_ERROR_PRI_MAX = 3
};

/// A game's callback for one instance, which is its first argument.
using s3eEdkCallbackSpecific = int32 (*)(void* instance, void* systemData, void* userData);
/// Called by the host once a queued callback has been delivered.
using s3eEdkCallbackCompleteFn = void (*)(uint32 extID, int32 notification, void* systemData, void* instance,
                                          int32 returnCode, void* completeData);
using s3eEdkInitFn = s3eResult (*)();
using s3eEdkTermFn = void (*)();

/// The host's services. Any may be null.
struct s3eEdkExternalFuncsT {
    s3eResult (*m_s3eEdkRegister)(const char* name, void* funcs, int size, int* funcAttrs, s3eEdkInitFn init,
                                  s3eEdkTermFn term, int globalDataSize);
    s3eResult (*m_s3eEdkCallbacksRegister)(uint32 extID, int maxNotification, int notification, s3eCallback callback,
                                           void* userData, s3eBool requireUnique);
    s3eResult (*m_s3eEdkCallbacksRegisterSpecific)(uint32 extID, int maxNotification, int notification,
                                                   s3eEdkCallbackSpecific callback, void* userData,
                                                   s3eBool requireUnique, void* instance);
    s3eResult (*m_s3eEdkCallbacksUnRegister)(uint32 extID, int maxNotification, int notification, s3eCallback callback,
                                             void* instance);
    /// Called from any thread. With a size above 0 the host copies the data before it returns.
    s3eResult (*m_s3eEdkCallbacksEnqueue)(uint32 extID, int notification, void* systemData, int sysDataSize,
                                          void* instance, s3eBool oneShot, s3eEdkCallbackCompleteFn cbFunc,
                                          void* completeData);
    s3eBool (*m_s3eEdkCallbacksIsRegistered)(uint32 extID, int32 notification, void* instance);
    s3eResult (*m_s3eEdkErrorSet)(uint32 extID, int32 error, s3eEdkErrorPriority priority);
    void (*m_s3eEdkErrorSetString)(const char* fmt, va_list args);
    int (*m_s3eEdkErrorGet)(uint32 extID);
    const char* (*m_s3eEdkErrorGetString)(uint32 extID);
    void (*m_s3eEdkTvmTrace)(TraceLevelEdk level, const char* channel, const char* fmt, va_list args);
    void* (*m_s3eEdkGetHwnd)();
    void* (*m_s3eEdkGetHinstance)();
};

/// The one export of every library. The host calls it once, before anything else.
extern "C" void RegisterExt(s3eEdkExternalFuncsT funcs);
