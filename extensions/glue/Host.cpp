#include "extensions/glue/Host.h"

#include <vector>

namespace tessarine::extensions {

namespace {

static_assert(has32BitSize<s3eEdkExternalFuncsT>(52));

s3eEdkExternalFuncsT s3eEdkExternalFuncs{};
Identity self;

constexpr s3eBool kNotUnique = 0;

template <typename Service, typename... Arguments>
s3eResult callHost(Service* service, Arguments... arguments) {
    return service ? service(arguments...) : S3E_RESULT_ERROR;
}

void traceList(const char* channel, const char* format, va_list arguments) {
    if (s3eEdkExternalFuncs.m_s3eEdkTvmTrace)
        s3eEdkExternalFuncs.m_s3eEdkTvmTrace(L_EDK_INFO, channel, format, arguments);
}

} // namespace

void registerSlots(const s3eEdkExternalFuncsT& services, const Identity& identity, void* slots, std::size_t slotCount,
                   s3eEdkInitFn init, s3eEdkTermFn terminate) {
    s3eEdkExternalFuncs = services;
    self = identity;
    std::vector<int> attributes(slotCount);
    callHost(services.m_s3eEdkRegister, self.name, slots, static_cast<int>(slotCount * sizeof(void (*)())),
             attributes.data(), init, terminate, self.globalDataSize);
}

const Identity& identity() {
    return self;
}

s3eResult s3eEdkCallbacksRegister(int notification, s3eCallback callback, void* userData) {
    return callHost(s3eEdkExternalFuncs.m_s3eEdkCallbacksRegister, self.id, self.notificationCount, notification,
                    callback, userData, kNotUnique);
}

s3eResult s3eEdkCallbacksRegisterSpecific(int notification, s3eEdkCallbackSpecific callback, void* userData,
                                          void* instance) {
    return callHost(s3eEdkExternalFuncs.m_s3eEdkCallbacksRegisterSpecific, self.id, self.notificationCount,
                    notification, callback, userData, kNotUnique, instance);
}

s3eResult s3eEdkCallbacksUnRegister(int notification, s3eCallback callback, void* instance, int maxNotification) {
    return callHost(s3eEdkExternalFuncs.m_s3eEdkCallbacksUnRegister, self.id, maxNotification, notification, callback,
                    instance);
}

bool s3eEdkCallbacksIsRegistered(int notification, void* instance) {
    const auto service = s3eEdkExternalFuncs.m_s3eEdkCallbacksIsRegistered;
    return !service || service(self.id, notification, instance) != 0;
}

bool hasQueue() {
    return s3eEdkExternalFuncs.m_s3eEdkCallbacksEnqueue != nullptr;
}

s3eResult s3eEdkCallbacksEnqueue(const QueueEntry& entry) {
    return callHost(s3eEdkExternalFuncs.m_s3eEdkCallbacksEnqueue, self.id, entry.notification,
                    const_cast<void*>(entry.data), static_cast<int>(entry.size), entry.instance,
                    static_cast<s3eBool>(entry.oneShot), entry.complete, entry.completeData);
}

s3eResult s3eEdkErrorSet(int32 error) {
    return callHost(s3eEdkExternalFuncs.m_s3eEdkErrorSet, self.id, error, S3E_EXT_ERROR_PRI_NORMAL);
}

int s3eEdkErrorGet() {
    return s3eEdkExternalFuncs.m_s3eEdkErrorGet ? s3eEdkExternalFuncs.m_s3eEdkErrorGet(self.id) : 0;
}

void s3eEdkTvmTrace(const char* channel, const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    traceList(channel, format, arguments);
    va_end(arguments);
}

void trace(const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    traceList(self.channel, format, arguments);
    va_end(arguments);
}

} // namespace tessarine::extensions
