#pragma once

// How a library finds its Java object, and lets go of it.

#include "extensions/glue/Host.h"
#include "extensions/glue/java/Jni.h"

#include <string_view>
#include <vector>

namespace tessarine::extensions {

/// A method that the library's Java class must have. Making one, which happens as the library loads, puts it on the
/// list that `initBridge` looks up.
struct RequiredMethod {
    RequiredMethod(const char* name, std::string signature);

    const char* name;
    std::string signature;
    jmethodID id = nullptr;
};

/// A native method of that class, with the function that serves it.
struct Native {
    const char* name;
    std::string signature;
    void* function;
};

/// The moments of an initialisation at which a library may trace.
enum class InitStep {
    Begun,
    ClassFound,
    /// The static field, or the constructor.
    WayToInstanceFound,
    InstanceFound,
    MethodsFound,
    Succeeded,
    /// The line may take the method's name and signature, as two "%s".
    MethodMissing,
    /// The line may take JNI's code, as "%d".
    NativesRefused,
    /// Any failure but that of the natives.
    LookupFailed,
    Failed,
    /// Failed, and with an exception that no checked call has cleared.
    ExceptionLeft,
};

struct InitTrace {
    InitStep step;
    /// Null for silence.
    const char* line;
    /// Null for the library's own.
    const char* channel = nullptr;
};

inline constexpr char kMethodsMissing[] = "One or more java methods could not be found";
inline constexpr InitTrace kTestChannelRefusal{InitStep::NativesRefused, "TEST RegisterNatives failed error:%d",
                                               "TEST"};

/// A library's Java side.
struct Bridge {
    const char* javaClass;
    /// The static field that holds the object; null when the library constructs one.
    const char* instanceField = nullptr;
    std::vector<Native> natives;
    /// Without a line for `ExceptionLeft`, that is `kMethodsMissing` on the channel of the library's name.
    std::vector<InitTrace> traces;
    /// Methods that are looked up only once the natives are registered.
    std::vector<std::string_view> lateMethods;
    s3eEdkTermFn terminate = [] {};
};

/// The library is then not initialised.
void setBridge(Bridge bridge);
/// Leaves no exception pending, and may be repeated. A failure leaves what an earlier success has found.
s3eResult initBridge();

/// Registers a library that the host initialises and terminates.
template <typename Table>
void registerBridge(const s3eEdkExternalFuncsT& services, const Identity& identity, const Table& table, Bridge bridge) {
    const s3eEdkTermFn terminate = bridge.terminate;
    setBridge(std::move(bridge));
    registerTable(services, identity, table, initBridge, terminate);
}

/// Null before the initialisation.
[[nodiscard]] jobject javaInstance();
void releaseInstance();
/// False when Java refuses.
[[nodiscard]] bool unregisterNatives();

} // namespace tessarine::extensions
