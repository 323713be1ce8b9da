#pragma once

#include "tests/support/extensions/Java.h"
#include "tests/support/extensions/MobileHost.h"

#include <gmock/gmock.h>

#include <span>

namespace tessarine::test {

/// What games and applications know of a library.
struct Contract {
    const char* name;
    uint32 id;
    int notificationCount;
    std::size_t slotCount;
    /// Of Register, with UnRegister behind it; -1 for a library without that pair.
    int registerSlot;
    const char* javaClass;
    const char* successLine;
};

[[nodiscard]] std::span<const Contract> contracts();

/// Writes a record as a game reads it that knows only its layout. In `shape`: i int32, c a count, b bool, f float,
/// d double, s a text's pointer, t the text itself, *(...) a pointer to a record, #(...) one to as many as the last
/// count. "n" is a number in place of the pointer.
[[nodiscard]] std::string describeRecord(const void* data, std::string_view shape);

/// A game with one library, on a JVM whose every warning fails the test, as does a local reference left behind.
class ExtensionTest : public testing::Test {
protected:
    ExtensionTest() { java.command("reset"); }
    ~ExtensionTest() override {
        EXPECT_EQ(Java::takeWarnings(), "");
        EXPECT_EQ(java.localReferences(), m_localReferences) << "the game's thread never returns to Java";
    }

    /// Loads and initialises it.
    void start(const std::string& name);
    /// Has Java call a native on its own thread, and gives the native's result.
    std::string fire(const std::string& native, const std::string& arguments = {}, const char* thread = "own");
    /// Registers a callback that adds "notification: record" to `heard`.
    void listen(int notification, const char* shape, void* instance = nullptr);
    /// Delivers, and gives what was heard, a line each.
    std::string hear();

    template <typename Result = void, typename... Arguments>
    Result call(std::size_t slot, Arguments... arguments) const {
        return library->call<Result>(slot, arguments...);
    }

    Java& java = Java::instance();
    MobileHost host;
    const Contract* contract = nullptr;
    const MobileHost::Library* library = nullptr;

private:
    struct Listener {
        std::string* heard;
        int notification;
        const char* shape;
    };

    const int m_localReferences = java.localReferences();
    std::list<Listener> m_listeners;
    std::string m_heard;
};

} // namespace tessarine::test
