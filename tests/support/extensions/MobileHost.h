#pragma once

#include "extensions/glue/s3eEdk.h"

#include <list>
#include <map>
#include <mutex>
#include <string>
#include <vector>

namespace tessarine::test {

/// Stands in for the player that loads extension libraries. There is one at a time.
class MobileHost {
public:
    struct Library {
        std::string name;
        std::vector<void*> slots;
        s3eEdkInitFn init;
        s3eEdkTermFn terminate;
        int globalDataSize;

        /// By position, as a game does.
        template <typename Result = void, typename... Arguments>
        Result call(std::size_t slot, Arguments... arguments) const {
            return reinterpret_cast<Result (*)(Arguments...)>(slots.at(slot))(arguments...);
        }
    };

    struct Callback {
        uint32 extension;
        int count;
        int notification;
        void* function;
        void* userData;
        /// Only for a callback that takes it first.
        void* instance;
    };

    MobileHost();
    ~MobileHost();

    /// A library of bin/extensions/, such as "extVK". With `services` the host may offer fewer than it has.
    const Library& load(const std::string& name, s3eEdkExternalFuncsT services = allServices());
    [[nodiscard]] static s3eEdkExternalFuncsT allServices();
    [[nodiscard]] static std::string pathOf(const std::string& name);

    [[nodiscard]] std::size_t queued() const;
    /// Hands what is queued to the callbacks, on the calling thread.
    void deliver();
    /// As "channel: line", a line each.
    [[nodiscard]] std::string takeTraces();

    std::vector<Callback> callbacks;
    std::map<uint32, int> errors;

private:
    struct Entry {
        uint32 extension;
        int notification;
        void* data;
        std::vector<char> copy;
        void* instance;
        bool oneShot;
        s3eEdkCallbackCompleteFn complete;
        void* completeData;
    };

    static s3eResult addCallback(const Callback& callback);

    std::list<Library> m_libraries;
    mutable std::mutex m_mutex;
    std::vector<Entry> m_queue;
    std::string m_traces;
};

} // namespace tessarine::test
