#pragma once

// The system: application state, error and crash reports, files, addresses, the device, and Java's events.

#include "extensions/glue/s3eTypes.h"

enum extTvmSystemCallback : int32 { EXT_TVMSYSTEM_EVENT_CALLBACK = 0, EXT_TVMSYSTEM_CALLBACK_MAX = 1 };

enum s3eDeviceProperty : int32 {
    S3E_DEVICE_OS = 0,
    S3E_DEVICE_ID = 2,
    S3E_DEVICE_LANGUAGE = 4,
    S3E_DEVICE_NAME = 21,
    S3E_DEVICE_MEM_FREE = 30,
    S3E_DEVICE_LOCALE = 31,
    S3E_DEVICE_OS_VERSION = 32,
    S3E_DEVICE_UNIQUE_ID = 33
};

inline constexpr uint32 EXT_TVMSYSTEM_ID = 0xBD6C8F0B;

/// An event whose text does not fit is dropped.
struct TvmSystemEventInfo {
    int id;
    char data[128];
};

/// The caller frees each name and the array with `delete[]`.
struct extTvmSystemFileList {
    int m_size;
    char** m_fileNames;
};

/// The slots, in the order in which the host gets them.
struct extTvmSystemFunctions {
    s3eResult (*extTvmSystemRegister)(extTvmSystemCallback cbid, s3eCallback fn, void* userData);
    s3eResult (*extTvmSystemUnRegister)(extTvmSystemCallback cbid, s3eCallback fn);
    bool (*extTvmSystemLocalDeviceSynchronizationAvailable)();
    char* (*extTvmSystemLocalDeviceSynchronize)(const char* groupName, const char* paramName, const char* objParamValue,
                                                int saveVersion, int currentVersion);
    void (*extTvmSystemLoadStepCompleted)(int loadStep);
    /// The buffers of these two must be large enough for any answer of the application's Java class.
    void (*extTvmSystemAppBundleID)(char* bundleBuf);
    void (*extTvmSystemAppInstallReferrer)(char* referrerBuf);
    /// From now on a crash of the calling thread is reported to Java, and ends the process with status 1.
    void (*extTvmSystemStartApp)(const char* deviceID, const char* deviceModel, const char* market, int gameVersion,
                                 const char* osVersion, const char* cloudAppID, const char* crashURL,
                                 const char* crashAppID, const char* crashAppKey);
    void (*extTvmSystemSetAppStateParam)(const char* paramName, const char* paramValue, bool repl);
    void (*extTvmSystemSetAppStateParamF)(const char* paramName, float paramValue, bool repl);
    void (*extTvmSystemSetAppStateParamI)(const char* paramName, int paramValue, bool repl);
    /// Without a stack text, the caller's own stack is sent.
    void (*extTvmSystemSendError)(const char* message, const char* stack);
    void (*extTvmSystemPreventSleep)(bool val);
    void (*extTvmSystemPasteStringToBoard)(const char* str);
    void (*extTvmSystemExit)();
    s3eResult (*extTvmSystemMakeDirectory)(const char* dirName);
    void (*extTvmSystemGetFileListDirectory)(const char* dirName, extTvmSystemFileList* fileList);
    bool (*extTvmSystemFileIsDir)(const char* fileName);
    bool (*extTvmSystemFileIsFile)(const char* fileName);
    int32 (*extTvmSystemGetInt)(s3eDeviceProperty property);
    /// Good until its next call.
    const char* (*extTvmSystemGetString)(s3eDeviceProperty property);
    const char* (*extTvmSystemGetUserDocumentsDir)();
    const char* (*extTvmSystemGetUserCacheDir)();
    bool (*extTvmSystemCanOpenURL)(const char* url);
    bool (*extTvmSystemOpenURL)(const char* url);
    s3eResult (*extTvmSystemDeleteFile)(const char* fileName);
    s3eResult (*extTvmSystemDeleteDirectory)(const char* dirName);
    s3eResult (*extTvmSystemLoadLibrary)(const char* libName);
};
