/*
 * Loads the built plugin and calls its exports by name. A LoadedPlugin unloads the library at the
 * end of its scope, so pointers got from it must not be used after that.
 */
#pragma once

#include "tests/support/cabinet/CabinetServer.h"

#include "tests/support/files/TestFolders.h"

#include <QLibrary>

namespace tessarine::test {

inline constexpr quint16 kCabinetPort = 20027;

/// The built library, loaded as a game loads it.
class LoadedPlugin {
public:
    LoadedPlugin() : m_library(fromPath(binFolder() / "RVPPlugin")) { EXPECT_TRUE(m_library.load()); }
    ~LoadedPlugin() { m_library.unload(); }

    template <typename Function>
    Function* find(const char* name) const {
        return reinterpret_cast<Function*>(m_library.resolve(name));
    }

private:
    // QLibrary::resolve is not const, while find is.
    mutable QLibrary m_library;
};

// Takes both the signature and the looked-up symbol from one name, so the two cannot drift apart.
#define CALL(plugin, name) (plugin).find<decltype(name)>(#name)

inline QString awaitEvent(const LoadedPlugin& plugin) {
    if (!waitUntil([&] { return CALL(plugin, RVP_IsThereEvent)() == 1; }))
        return "nothing";
    return describe(*CALL(plugin, RVP_GetNextEvent)());
}

inline void startCountdown(const LoadedPlugin& plugin) {
    CALL(plugin, RVP_Initialize)(true, nullptr);
    CALL(plugin, RVP_SetState)(RVP_STATE_PLAYING);
    CALL(plugin, RVP_SetState)(RVP_STATE_PLAYING);
}

} // namespace tessarine::test
