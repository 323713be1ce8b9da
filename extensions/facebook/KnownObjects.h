#pragma once

#include "extensions/glue/java/Jni.h"

#include <map>
#include <mutex>

namespace tessarine::extensions {

/// The handles that the game holds, each for a Java object. Java answers with a reference of its own, on its own
/// thread, and this finds the handle for it.
///
/// A handle is a number that never comes again, and not the reference, which JNI soon reuses: the host keeps the
/// callbacks of a deleted handle, and would call them for the new one.
class KnownObjects {
public:
    /// Null for null. A handle for which there is no room works, but gets no answers.
    [[nodiscard]] void* addKnownObject(const Jni& jni, jobject object);
    /// Null when it is unknown.
    [[nodiscard]] void* getKnownObject(const Jni& jni, jobject object);
    void removeKnownObject(const Jni& jni, void* handle);

    /// Null for a removed handle.
    [[nodiscard]] jobject objectOf(void* handle);

private:
    struct Known {
        jobject reference;
        bool getsAnswers;
    };

    std::mutex m_mutex;
    std::map<void*, Known> m_known;
    std::uintptr_t m_lastNumber = 0;
};

inline constexpr char kVerboseChannel[] = "FACEBOOK_VERBOSE";

} // namespace tessarine::extensions
