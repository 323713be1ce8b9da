#pragma once

// The host's services as a library uses them. Each library has its own copy of the glue, so none of these asks whose
// they are. Without its service a function gives `S3E_RESULT_ERROR`, unless it says otherwise.

#include "extensions/glue/s3eEdk.h"

namespace tessarine::extensions {

/// How a library is known to the host.
struct Identity {
    const char* name = "";
    uint32 id = 0;
    int notificationCount = 0;
    /// Of its ordinary trace lines.
    const char* channel = "";
    int globalDataSize = 0;
};

/// Keeps the services and hands the host `slotCount` function pointers.
void registerSlots(const s3eEdkExternalFuncsT& services, const Identity& identity, void* slots, std::size_t slotCount,
                   s3eEdkInitFn init, s3eEdkTermFn terminate);

/// `Table` is the structure of function pointers in the library's header.
template <typename Table>
void registerTable(const s3eEdkExternalFuncsT& services, const Identity& identity, Table table, s3eEdkInitFn init,
                   s3eEdkTermFn terminate) {
    registerSlots(services, identity, &table, sizeof table / sizeof(void (*)()), init, terminate);
}

[[nodiscard]] const Identity& identity();

s3eResult s3eEdkCallbacksRegister(int notification, s3eCallback callback, void* userData);
s3eResult s3eEdkCallbacksRegisterSpecific(int notification, s3eEdkCallbackSpecific callback, void* userData,
                                          void* instance);
s3eResult s3eEdkCallbacksUnRegister(int notification, s3eCallback callback, void* instance = nullptr,
                                    int maxNotification = identity().notificationCount);
/// True without the service.
[[nodiscard]] bool s3eEdkCallbacksIsRegistered(int notification, void* instance = nullptr);

/// One entry of the host's queue.
struct QueueEntry {
    int notification;
    const void* data = nullptr;
    /// Above 0 the host copies the data at once; with 0 it keeps the pointer.
    std::size_t size = 0;
    void* instance = nullptr;
    bool oneShot = false;
    s3eEdkCallbackCompleteFn complete = nullptr;
    void* completeData = nullptr;
};
[[nodiscard]] bool hasQueue();
s3eResult s3eEdkCallbacksEnqueue(const QueueEntry& entry);

template <typename Value>
void enqueueCopy(int notification, const Value& value) {
    s3eEdkCallbacksEnqueue({notification, &value, sizeof value});
}

s3eResult s3eEdkErrorSet(int32 error);
/// 0 without the service.
[[nodiscard]] int s3eEdkErrorGet();

/// A line of the level `L_EDK_INFO`.
[[gnu::format(printf, 2, 3)]] void s3eEdkTvmTrace(const char* channel, const char* format, ...);
/// The same on the library's own channel.
[[gnu::format(printf, 1, 2)]] void trace(const char* format, ...);

/// For a "%s".
[[nodiscard]] constexpr const char* printable(const char* text) {
    return text ? text : "null";
}

/// Whether a record has the size that 32-bit games count on. True when building for others.
template <typename Record>
[[nodiscard]] constexpr bool has32BitSize(std::size_t bytes) {
    return sizeof(void*) != sizeof(int32) || sizeof(Record) == bytes;
}

/// The other side of an interface declares its own pointer type for this function, and calls it as that.
template <typename Target, typename Function>
[[nodiscard]] Target asCallback(Function* function) {
    return reinterpret_cast<Target>(reinterpret_cast<void (*)()>(function));
}

} // namespace tessarine::extensions
