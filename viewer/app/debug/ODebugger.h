#pragma once

#include "viewer/app/debug/DebuggerChannel.h"
#include "viewer/app/debug/IDebugger.h"
#include "viewer/app/debug/LogRelay.h"

#include <deque>

namespace tessarine::viewer {

/// The debugger client's transport: it speaks to LevelComposer through the editors' hub.
///
/// The hub keeps only one message for the Viewer and overwrites it with the next, so this asks far more often than the
/// client does, and queues the commands in the client's own form.
class ODebugger final : public IDebugger {
public:
    ODebugger(Player& player, std::unique_ptr<DebuggerChannel> channel)
        : IDebugger(player), m_channel(std::move(channel)) {}

    void update(int elapsedMs) override;

private:
    void connect(const std::string& address, int port) override;
    bool send(const std::string& text) override;
    std::optional<std::string> receive() override;
    bool sleep(int milliseconds) override;

    /// Takes what has arrived, and asks for more when it is time.
    void exchange(int elapsedMs);
    void takeFrame(std::string_view frame);
    /// What the game has logged since it was sent last.
    void sendLog(int elapsedMs);
    void sendFrame(std::string_view to, int command, std::string_view params = {});

    std::unique_ptr<DebuggerChannel> m_channel;
    std::optional<LogRelay> m_log;
    std::string m_unended;
    std::deque<std::string> m_commands;
    int m_sincePingMs = 0;
    int m_sinceLogMs = 0;
    bool m_awaitsFirstAnswer = false;
};

} // namespace tessarine::viewer
