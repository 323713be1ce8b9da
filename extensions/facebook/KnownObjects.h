#pragma once

#include "extensions/glue/java/Jni.h"

#include <array>
#include <mutex>

namespace tessarine::extensions {

/// The handles that the game holds, which are global references. Java answers with a reference of its own, on its own
/// thread, and this finds the handle for it.
class KnownObjects {
public:
    /// A handle for which there is no room works, but gets no answers.
    void addKnownObject(const Jni& jni, jobject handle);
    /// Null when it is unknown.
    [[nodiscard]] jobject getKnownObject(const Jni& jni, jobject object);
    void removeKnownObject(const Jni& jni, jobject handle);

private:
    std::mutex m_mutex;
    std::array<jobject, 64> m_handles{};
};

inline constexpr char kVerboseChannel[] = "FACEBOOK_VERBOSE";

} // namespace tessarine::extensions
