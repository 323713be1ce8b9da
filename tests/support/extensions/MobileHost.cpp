/*
 * Plays the part of the player towards extension libraries: it loads them, hands them a table of
 * services, and keeps the callbacks and events they send in. The services are plain functions
 * without a context argument, so they find the object through `host`, and a MobileHost must exist
 * before a library calls one. Events may be queued from any thread, but their callbacks run only
 * inside deliver(), on the thread that calls it. The mutex guards the callbacks, the queue and the
 * traces on that way.
 */
#include "tests/support/extensions/MobileHost.h"

#include "tests/support/files/TestFolders.h"

#include <algorithm>
#include <cstdio>
#include <dlfcn.h>
#include <stdexcept>
#include <utility>

namespace tessarine::test {

namespace {

MobileHost* host = nullptr;

// The function and its user data are not compared, so unregistering removes every callback with
// the same extension, notification and instance.
auto isFor(uint32 extension, int notification, void* instance) {
    return [=](const MobileHost::Callback& each) {
        return each.extension == extension && each.notification == notification && each.instance == instance;
    };
}

} // namespace

MobileHost::MobileHost() {
    host = this;
}

MobileHost::~MobileHost() {
    // With no callbacks left, deliver() only runs the completion functions of what is still
    // queued, so that libraries can release their data.
    callbacks.clear();
    deliver();
}

std::string MobileHost::pathOf(const std::string& name) {
    const std::filesystem::path path = binFolder() / "extensions" / name;
    // "extVK" becomes "extensions/libextVK.so"; a folder in the name stays in front of the "lib".
    return path.parent_path() / ("lib" + path.filename().string() + ".so");
}

const MobileHost::Library& MobileHost::load(const std::string& name, s3eEdkExternalFuncsT services) {
    void* library = dlopen(pathOf(name).c_str(), RTLD_NOW);
    if (!library)
        throw std::runtime_error(dlerror());
    // RegisterExt calls the register service, which fills this last entry, so it must exist
    // beforehand. A list keeps references to libraries loaded earlier valid.
    m_libraries.emplace_back();
    reinterpret_cast<decltype(&RegisterExt)>(dlsym(library, "RegisterExt"))(services);
    // Natives must outlive this.
    dlclose(library);
    return m_libraries.back();
}

s3eResult MobileHost::addCallback(const Callback& callback) {
    // With a count of 3, notifications 0 to 2 are accepted. The same callback may be added twice
    // and is then called twice.
    if (callback.notification < 0 || callback.notification >= callback.count)
        return S3E_RESULT_ERROR;
    const std::lock_guard lock(host->m_mutex);
    host->callbacks.push_back(callback);
    return S3E_RESULT_SUCCESS;
}

s3eEdkExternalFuncsT MobileHost::allServices() {
    // Services that are not set below stay null.
    s3eEdkExternalFuncsT services{};
    services.m_s3eEdkRegister = [](const char* name, void* funcs, int size, int* attributes, s3eEdkInitFn init,
                                   s3eEdkTermFn terminate, int globalDataSize) {
        void** slots = static_cast<void**>(funcs);
        // `size` is in bytes: 24 bytes of 8-byte pointers make three slots, with one attribute for
        // each.
        const std::size_t count = static_cast<std::size_t>(size) / sizeof(void*);
        // If any attribute is not zero, the entry stays blank, and a later call() throws because
        // it has no slots.
        if (std::count(attributes, attributes + count, 0) == static_cast<std::ptrdiff_t>(count))
            host->m_libraries.back() = {name, std::vector(slots, slots + count), init, terminate, globalDataSize};
        return S3E_RESULT_SUCCESS;
    };
    services.m_s3eEdkCallbacksRegister = [](uint32 id, int count, int notification, s3eCallback callback,
                                            void* userData, s3eBool) {
        // The null instance tells deliver() to call this with two arguments instead of three. The
        // function pointer is cast back to its type by that rule alone.
        return addCallback({id, count, notification, reinterpret_cast<void*>(callback), userData, nullptr});
    };
    services.m_s3eEdkCallbacksRegisterSpecific = [](uint32 id, int count, int notification,
                                                    s3eEdkCallbackSpecific callback, void* userData, s3eBool,
                                                    void* instance) {
        return addCallback({id, count, notification, reinterpret_cast<void*>(callback), userData, instance});
    };
    services.m_s3eEdkCallbacksUnRegister = [](uint32 id, int, int notification, s3eCallback, void* instance) {
        const std::lock_guard lock(host->m_mutex);
        return std::erase_if(host->callbacks, isFor(id, notification, instance)) > 0 ? S3E_RESULT_SUCCESS
                                                                                     : S3E_RESULT_ERROR;
    };
    services.m_s3eEdkCallbacksEnqueue = [](uint32 id, int notification, void* data, int size, void* instance,
                                           s3eBool oneShot, s3eEdkCallbackCompleteFn complete, void* completeData) {
        // The sender's data may be gone by the time of delivery, so it is copied now. With a size
        // of 0 the copy is empty, and deliver() passes on the pointer itself.
        std::vector<char> copy(static_cast<std::size_t>(size));
        std::copy_n(static_cast<char*>(data), size, copy.begin());
        const std::lock_guard lock(host->m_mutex);
        host->m_queue.push_back(
            {id, notification, data, std::move(copy), instance, oneShot != 0, complete, completeData});
        return S3E_RESULT_SUCCESS;
    };
    services.m_s3eEdkCallbacksIsRegistered = [](uint32 id, int32 notification, void* instance) -> s3eBool {
        const std::lock_guard lock(host->m_mutex);
        return std::ranges::any_of(host->callbacks, isFor(id, notification, instance));
    };
    services.m_s3eEdkErrorSet = [](uint32 id, int32 error, s3eEdkErrorPriority) {
        host->errors[id] = error;
        return S3E_RESULT_SUCCESS;
    };
    // Reading does not clear the error. An extension that has set none reads 0.
    services.m_s3eEdkErrorGet = [](uint32 id) { return host->errors[id]; };
    services.m_s3eEdkTvmTrace = [](TraceLevelEdk, const char* channel, const char* format, va_list arguments) {
        char line[512];
        // A longer line is cut to 511 characters.
        std::vsnprintf(line, sizeof line, format, arguments);
        const std::lock_guard lock(host->m_mutex);
        host->m_traces.append(channel).append(": ").append(line).append("\n");
    };
    return services;
}

std::size_t MobileHost::queued() const {
    const std::lock_guard lock(m_mutex);
    return m_queue.size();
}

void MobileHost::deliver() {
    std::unique_lock lock(m_mutex);
    // Takes the whole queue at once, so events that a callback sends wait for the next deliver().
    std::vector<Entry> entries = std::exchange(m_queue, {});
    for (Entry& entry : entries) {
        const auto isAddressed = isFor(entry.extension, entry.notification, entry.instance);
        // Callbacks may register or unregister others while they run, which would upset a loop
        // over the shared list. This copy settles who gets the event.
        std::vector<Callback> addressed;
        std::ranges::copy_if(callbacks, std::back_inserter(addressed), isAddressed);
        // Removed before the calls, so that a callback which registers itself again stays
        // registered.
        if (entry.oneShot)
            std::erase_if(callbacks, isAddressed);
        // The services lock the same mutex, which is not recursive, so a callback that used one
        // would hang if it were still held.
        lock.unlock();
        void* data = entry.copy.empty() ? entry.data : entry.copy.data();
        for (const Callback& callback : addressed) {
            if (callback.instance)
                reinterpret_cast<s3eEdkCallbackSpecific>(callback.function)(callback.instance, data, callback.userData);
            else
                reinterpret_cast<s3eCallback>(callback.function)(data, callback.userData);
        }
        // Runs once per event, after its callbacks and even if there were none. It still sees the
        // same data, which the entry keeps alive until deliver() ends.
        if (entry.complete)
            entry.complete(entry.extension, entry.notification, data, entry.instance, 0, entry.completeData);
        lock.lock();
    }
}

std::string MobileHost::takeTraces() {
    const std::lock_guard lock(m_mutex);
    return std::exchange(m_traces, {});
}

} // namespace tessarine::test
