#include "extensions/facebook/KnownObjects.h"

#include "extensions/glue/Host.h"

#include <algorithm>
#include <vector>

namespace tessarine::extensions {

void KnownObjects::addKnownObject(const Jni& jni, jobject handle) {
    s3eEdkTvmTrace(kVerboseChannel, "Adding known object %p", static_cast<void*>(handle));
    if (getKnownObject(jni, handle))
        return;
    {
        const std::lock_guard lock(m_mutex);
        if (const auto free = std::ranges::find(m_handles, nullptr); free != m_handles.end()) {
            *free = handle;
            return;
        }
    }
    trace("Out of known object storage!");
}

jobject KnownObjects::getKnownObject(const Jni& jni, jobject object) {
    s3eEdkTvmTrace(kVerboseChannel, "Getting known object %p", static_cast<void*>(object));
    // Traced afterwards: the host is never called with the mutex held.
    std::vector<jobject> compared;
    jobject found = nullptr;
    {
        const std::lock_guard lock(m_mutex);
        for (const jobject handle : m_handles) {
            if (handle && !found && jni->IsSameObject(compared.emplace_back(handle), object))
                found = handle;
        }
    }
    for (const jobject handle : compared)
        s3eEdkTvmTrace(kVerboseChannel, "Comparing with %p", static_cast<void*>(handle));
    return found;
}

void KnownObjects::removeKnownObject(const Jni& jni, jobject handle) {
    const std::lock_guard lock(m_mutex);
    for (jobject& known : m_handles) {
        if (known && jni->IsSameObject(known, handle))
            known = nullptr;
    }
}

} // namespace tessarine::extensions
