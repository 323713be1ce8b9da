/*
 * Replaces the debugger's connection by two strings: one is filled by the test and emptied by
 * reading, the other collects what is written.
 */
#pragma once

#include "viewer/app/debug/DebuggerChannel.h"

#include <functional>
#include <utility>

namespace tessarine::test {

/// A hub that the test speaks for.
struct ScriptedChannel : viewer::DebuggerChannel {
    void open(const std::string&, int) override { opened = true; }
    bool isOpen() const override { return opened; }
    void write(std::string_view bytes) override { written += bytes; }
    std::string read() override { return std::exchange(arrived, {}); }
    bool waitAtBreakpoint(int) override { return whileStopped(); }

    void deliver(const std::string& breakpoints) {
        // The zero byte closes the message; several messages delivered before a read arrive
        // together, in order.
        arrived += R"({"from":"LC","to":"VE","command":29,"params":{"bp":[)" + breakpoints + "]}}" + '\0';
    }

    bool opened = false;
    std::string written;
    std::string arrived;
    std::function<bool()> whileStopped;
};

} // namespace tessarine::test
