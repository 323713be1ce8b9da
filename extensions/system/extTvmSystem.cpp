/*
 * Fills the function table through which the host reaches the system services, and answers by
 * calling Java or with a fixed value. Java's events come the other way, through onEvent, which
 * packs them into a struct of fixed size and enqueues it for the registered callbacks. Crash
 * reports start only after startApp has armed the catcher, and then take the same route to Java as
 * sendError.
 */
#include "extensions/system/extTvmSystem.h"

#include "extensions/glue/java/Calls.h"
#include "extensions/glue/java/Natives.h"
#include "extensions/system/CrashCatcher.h"
#include <cstring>

using namespace tessarine::extensions;

namespace {

static_assert(sizeof(TvmSystemEventInfo) == 132);

constexpr std::size_t kLongestDeviceString = 2047;

// The class must have it, though nothing calls it.
RequiredMethod uncalled{
    "extTvmSystemStartApp",
    signatureOf<void(jstring, jstring, jstring, jint, jstring, jstring, jstring, jstring, jstring)>()};

template <Name name>
void copyAnswerTo(char* buffer) {
    const std::string text = callJava<name, Text>().value_or("");
    if (buffer)
        std::memcpy(buffer, text.c_str(), text.size() + 1);
}

template <Name name, typename Value>
void setAppStateParam(const char* paramName, Value value, bool replace) {
    // Of the three setters only the one for texts has a pointer as its value, so only there is
    // null dropped; a number such as 0 goes on to Java.
    if constexpr (std::is_pointer_v<Value>) {
        if (!value)
            return;
    }
    if (paramName)
        callJava<name>(paramName, value, replace);
}

void sendError(const char* message, const char* stack) {
    const std::string text = stack && *stack != '\0' ? stack : describeStack("", currentStack());
    callJava<"extTvmSystemSendError">(message, text.c_str());
}

// Passes the described stack on as text, since an empty one would make sendError describe the
// stack of this call instead.
void crashReport(const std::string& signal, const Stack& stack) {
    sendError("Crash::signal", describeStack(signal, stack).c_str());
}

// The arguments are unused: this only arms the crash catcher, for the thread that calls it, and a
// failure shows in the trace alone.
void startApp(const char*, const char*, const char*, int, const char*, const char*, const char*, const char*,
              const char*) {
    if (catchCrashesOfThisThread(crashReport))
        trace("extTvmSystemStartApp_platform init crash catch");
    else
        trace("extTvmSystemStartApp_platform could not init crash catch");
}

template <Name name>
s3eResult changeFile(const char* path) {
    return callJava<name, bool>(path) ? S3E_RESULT_SUCCESS : S3E_RESULT_ERROR;
}

template <Name name>
s3eResult changeNamedFile(const char* path) {
    return path ? changeFile<name>(path) : S3E_RESULT_ERROR;
}

void listDirectory(const char* dirName, extTvmSystemFileList* fileList) {
    if (!fileList)
        return;
    // Set before anything can fail, so that each early return leaves a list of no names.
    fileList->m_size = 0;
    const Jni jni;
    const auto names = callJava<"extTvmSystemGetFileListDirectory", Local<Object<"java/util/ArrayList">>>(dirName);
    const Local<jclass> type = jni.findClass("java/util/ArrayList");
    const jmethodID size = jni.method(type, "size", "()I");
    const jmethodID get = jni.method(type, "get", "(I)Ljava/lang/Object;");
    if (!names || !size || !get)
        return;
    const int count = fileList->m_size = callMethod<int>(jni, names, size);
    // An empty list gets a null array, on which `delete[]` does nothing.
    fileList->m_fileNames = count > 0 ? new char*[static_cast<std::size_t>(count)] : nullptr;
    for (int index = 0; index < count; ++index) {
        char* name = jni.JStringToChar(callMethod<Local<jstring>>(jni, names, get, index));
        // A missing name becomes an empty text on the heap, so that the indices still match Java's
        // and the caller can free it like the others.
        fileList->m_fileNames[index] = name ? name : new char[1]{};
    }
}

const char* getString(s3eDeviceProperty property) {
    static char buffer[kLongestDeviceString + 1];
    const std::string text = callJava<"extTvmSystemGetString", Text>(property).value_or("");
    // A text of 2047 characters fits, with its terminator at index 2047; one of 2048 is not cut
    // but gives an empty text.
    buffer[text.size() <= kLongestDeviceString ? text.copy(buffer, text.size()) : 0] = '\0';
    return buffer;
}

void onEvent(Jni jni, jint id, jstring data) {
    trace("extTvmSystemEventCallback fire");
    const std::string text = jni.text(data).value_or("");
    TvmSystemEventInfo event{.id = id};
    // copy() returns at most 128. A text of 127 characters passes and keeps a terminator from the
    // zeroed struct; at 128 there would be no room for one.
    if (text.copy(event.data, sizeof event.data) < sizeof event.data)
        enqueueCopy(EXT_TVMSYSTEM_EVENT_CALLBACK, event);
}

} // namespace

void RegisterExt(s3eEdkExternalFuncsT funcs) {
    // Filled by position: slots of the same signature, such as those of FileIsDir and FileIsFile,
    // can be swapped here without a compiler error.
    const extTvmSystemFunctions table{
        registerCallback,
        unregisterCallback,
        forward<"extTvmSystemLocalDeviceSynchronizationAvailable">,
        always<nullptr>, // LocalDeviceSynchronize
        forward<"extTvmSystemLoadStepCompleted">,
        copyAnswerTo<"extTvmSystemAppBundleID">,
        copyAnswerTo<"extTvmSystemAppInstallReferrer">,
        startApp,
        setAppStateParam<"extTvmSystemSetAppStateParam">,
        setAppStateParam<"extTvmSystemSetAppStateParamF">,
        setAppStateParam<"extTvmSystemSetAppStateParamI">,
        sendError,
        forward<"extTvmSystemPreventSleep">,
        doesNothing, // PasteStringToBoard
        forward<"extTvmSystemExit">,
        changeFile<"extTvmSystemMakeDirectory">,
        listDirectory,
        forward<"extTvmSystemFileIsDir">,
        forward<"extTvmSystemFileIsFile">,
        forward<"extTvmSystemGetInt">,
        getString,
        alwaysEmptyText, // GetUserDocumentsDir
        alwaysEmptyText, // GetUserCacheDir
        forward<"extTvmSystemCanOpenURL">,
        forward<"extTvmSystemOpenURL">,
        changeNamedFile<"extTvmSystemDeleteFile">,
        changeNamedFile<"extTvmSystemDeleteDirectory">,
        changeNamedFile<"extTvmSystemLoadLibrary">,
    };
    registerBridge(funcs, {"extTvmSystem", EXT_TVMSYSTEM_ID, EXT_TVMSYSTEM_CALLBACK_MAX, "TVMSYSTEM"}, table,
                   {.javaClass = "com/tarvelmont/extensions/extTvmSystem/extTvmSystem",
                    .instanceField = "instance",
                    .natives = {native<onEvent>("extTvmSystemEventCallback")},
                    .traces = {{InitStep::Succeeded, "TVMSYSTEM init success"}}});
}
