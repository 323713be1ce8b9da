#include "extensions/facebook/KnownObjects.h"

#include "extensions/glue/Host.h"

#include <algorithm>
#include <vector>

namespace tessarine::extensions {

namespace {

constexpr int kMostWithAnswers = 64;

} // namespace

void* KnownObjects::addKnownObject(const Jni& jni, jobject object) {
    const jobject reference = object ? jni->NewGlobalRef(object) : nullptr;
    if (!reference)
        return nullptr;
    void* handle = reinterpret_cast<void*>(++m_lastNumber);
    s3eEdkTvmTrace(kVerboseChannel, "Adding known object %p", handle);
    const bool isNew = getKnownObject(jni, object) == nullptr;
    bool hasRoom = false;
    {
        const std::lock_guard lock(m_mutex);
        hasRoom =
            std::ranges::count_if(m_known, [](const auto& each) { return each.second.getsAnswers; }) < kMostWithAnswers;
        m_known[handle] = {reference, isNew && hasRoom};
    }
    if (isNew && !hasRoom)
        trace("Out of known object storage!");
    return handle;
}

void* KnownObjects::getKnownObject(const Jni& jni, jobject object) {
    s3eEdkTvmTrace(kVerboseChannel, "Getting known object %p", static_cast<void*>(object));
    // Traced afterwards: the host is never called with the mutex held.
    std::vector<void*> compared;
    void* found = nullptr;
    {
        const std::lock_guard lock(m_mutex);
        for (const auto& [handle, known] : m_known) {
            if (known.getsAnswers && !found) {
                compared.push_back(handle);
                found = jni->IsSameObject(known.reference, object) ? handle : nullptr;
            }
        }
    }
    for (void* handle : compared)
        s3eEdkTvmTrace(kVerboseChannel, "Comparing with %p", handle);
    return found;
}

void KnownObjects::removeKnownObject(const Jni& jni, void* handle) {
    const std::lock_guard lock(m_mutex);
    if (const auto removed = m_known.extract(handle))
        jni->DeleteGlobalRef(removed.mapped().reference);
}

jobject KnownObjects::objectOf(void* handle) {
    const std::lock_guard lock(m_mutex);
    const auto known = m_known.find(handle);
    return known == m_known.end() ? nullptr : known->second.reference;
}

} // namespace tessarine::extensions
