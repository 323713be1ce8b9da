// The system extension for a desktop host: the same table without Java, so that a game runs unchanged.

#include "common/desktop/Desktop.h"
#include "common/desktop/Opening.h"
#include "common/files/Entries.h"
#include "common/files/Processes.h"
#include "extensions/glue/Slot.h"
#include "extensions/system/desktop/GamePath.h"
#include "extensions/system/extTvmSystem.h"

#include <algorithm>

using namespace tessarine;
using namespace tessarine::extensions;

namespace {

static_assert(has32BitSize<extTvmSystemFunctions>(112));

// The numbers by which games know a desktop and its language.
constexpr int32 kDesktopOs = 3;
constexpr int32 kEnglish = 1;

char emptyAnswer[] = "";

s3eResult extTvmSystemMakeDirectory(const char* path) {
    std::error_code ignored;
    return path && std::filesystem::create_directory(gamePath(path), ignored) ? S3E_RESULT_SUCCESS : S3E_RESULT_ERROR;
}

/// Removes only a folder, or only what is none.
template <bool isFolder>
s3eResult removeNamed(const char* name) {
    std::error_code ignored;
    const std::filesystem::path path = gamePath(name);
    return (entryKind(path) == EntryKind::Folder) == isFolder && removeEntry(path, ignored) ? S3E_RESULT_SUCCESS
                                                                                            : S3E_RESULT_ERROR;
}

/// Such as "de-DE".
std::string localeName() {
    std::string name = userLocale();
    std::ranges::replace(name, '_', '-');
    return name.empty() || name == "C" || name == "POSIX" ? "en-US" : name;
}

int32 extTvmSystemGetInt(s3eDeviceProperty property) {
    if (property == S3E_DEVICE_OS)
        return kDesktopOs;
    return property == S3E_DEVICE_LANGUAGE ? kEnglish : 0;
}

const char* extTvmSystemGetString(s3eDeviceProperty property) {
    static std::string language;
    static std::string locale;
    static const std::string name = machineName();
    switch (property) {
    case S3E_DEVICE_OS:
        return "WINDOWS";
    case S3E_DEVICE_ID:
        return "S3E_DEVICE_ID_TODO";
    case S3E_DEVICE_LANGUAGE:
        return language.assign(localeName(), 0, 2).c_str();
    case S3E_DEVICE_NAME:
        return name.c_str();
    case S3E_DEVICE_LOCALE:
        return locale.assign(localeName(), 0).c_str();
    case S3E_DEVICE_OS_VERSION:
        return "Windows";
    case S3E_DEVICE_UNIQUE_ID:
        return "SIMULATOR_ID";
    default:
        return "";
    }
}

bool extTvmSystemOpenURL(const char* url) {
    return url && *url != '\0' && openAddress(url).ok();
}

} // namespace

void RegisterExt(s3eEdkExternalFuncsT funcs) {
    const extTvmSystemFunctions table{
        .extTvmSystemRegister = registerCallback,
        .extTvmSystemUnRegister = unregisterCallback,
        .extTvmSystemLocalDeviceSynchronizationAvailable = always<false>,
        .extTvmSystemLocalDeviceSynchronize = always<emptyAnswer>,
        .extTvmSystemLoadStepCompleted = doesNothing,
        .extTvmSystemAppBundleID = doesNothing,
        .extTvmSystemAppInstallReferrer = doesNothing,
        .extTvmSystemStartApp = doesNothing,
        .extTvmSystemSetAppStateParam = doesNothing,
        .extTvmSystemSetAppStateParamF = doesNothing,
        .extTvmSystemSetAppStateParamI = doesNothing,
        .extTvmSystemSendError = doesNothing,
        .extTvmSystemPreventSleep = doesNothing,
        .extTvmSystemPasteStringToBoard = doesNothing,
        .extTvmSystemExit = doesNothing,
        .extTvmSystemMakeDirectory = extTvmSystemMakeDirectory,
        .extTvmSystemGetFileListDirectory = doesNothing,
        .extTvmSystemFileIsDir = always<false>,
        .extTvmSystemFileIsFile = always<false>,
        .extTvmSystemGetInt = extTvmSystemGetInt,
        .extTvmSystemGetString = extTvmSystemGetString,
        .extTvmSystemGetUserDocumentsDir = alwaysEmptyText,
        .extTvmSystemGetUserCacheDir = alwaysEmptyText,
        .extTvmSystemCanOpenURL = always<false>,
        .extTvmSystemOpenURL = extTvmSystemOpenURL,
        .extTvmSystemDeleteFile = removeNamed<false>,
        .extTvmSystemDeleteDirectory = removeNamed<true>,
        .extTvmSystemLoadLibrary = always<S3E_RESULT_SUCCESS>,
    };
    registerTable(funcs, {"extTvmSystem", EXT_TVMSYSTEM_ID, EXT_TVMSYSTEM_CALLBACK_MAX}, table,
                  always<S3E_RESULT_SUCCESS>, doesNothing);
}
