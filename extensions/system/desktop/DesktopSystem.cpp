// The system extension for a desktop host: the same table without Java, so that a game runs unchanged.

#include "common/desktop/Desktop.h"
#include "extensions/glue/Slot.h"
#include "extensions/system/extTvmSystem.h"

#include <algorithm>
#include <array>
#include <sys/stat.h>
#include <unistd.h>

using namespace tessarine;
using namespace tessarine::extensions;

namespace {

// The numbers by which games know a desktop and its language.
constexpr int32 kDesktopOs = 3;
constexpr int32 kEnglish = 1;

char emptyAnswer[] = "";

template <auto change, auto... more>
s3eResult changeFile(const char* path) {
    return path && change(path, more...) == 0 ? S3E_RESULT_SUCCESS : S3E_RESULT_ERROR;
}

/// Such as "de-DE".
std::string localeName() {
    std::string name = userLocale();
    std::ranges::replace(name, '_', '-');
    return name.empty() || name == "C" || name == "POSIX" ? "en-US" : name;
}

const char* deviceName() {
    static std::array<char, 256> name{};
    gethostname(name.data(), name.size() - 1);
    return name.data();
}

int32 extTvmSystemGetInt(s3eDeviceProperty property) {
    if (property == S3E_DEVICE_OS)
        return kDesktopOs;
    return property == S3E_DEVICE_LANGUAGE ? kEnglish : 0;
}

const char* extTvmSystemGetString(s3eDeviceProperty property) {
    static std::string language;
    static std::string locale;
    switch (property) {
    case S3E_DEVICE_OS:
        return "WINDOWS";
    case S3E_DEVICE_ID:
        return "S3E_DEVICE_ID_TODO";
    case S3E_DEVICE_LANGUAGE:
        return language.assign(localeName(), 0, 2).c_str();
    case S3E_DEVICE_NAME:
        return deviceName();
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
    return url && *url != '\0' && openWithDesktop(url).ok();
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
        .extTvmSystemMakeDirectory = changeFile<mkdir, mode_t{S_IRWXU | S_IRWXG | S_IRWXO}>,
        .extTvmSystemGetFileListDirectory = doesNothing,
        .extTvmSystemFileIsDir = always<false>,
        .extTvmSystemFileIsFile = always<false>,
        .extTvmSystemGetInt = extTvmSystemGetInt,
        .extTvmSystemGetString = extTvmSystemGetString,
        .extTvmSystemGetUserDocumentsDir = alwaysEmptyText,
        .extTvmSystemGetUserCacheDir = alwaysEmptyText,
        .extTvmSystemCanOpenURL = always<false>,
        .extTvmSystemOpenURL = extTvmSystemOpenURL,
        .extTvmSystemDeleteFile = changeFile<unlink>,
        .extTvmSystemDeleteDirectory = changeFile<rmdir>,
        .extTvmSystemLoadLibrary = always<S3E_RESULT_SUCCESS>,
    };
    registerTable(funcs, {"extTvmSystem", EXT_TVMSYSTEM_ID, EXT_TVMSYSTEM_CALLBACK_MAX}, table,
                  always<S3E_RESULT_SUCCESS>, doesNothing);
}
