#pragma once

#include <string>
#include <string_view>

namespace tessarine::viewer {

/// A stream of bytes to the editors' hub. Only `waitAtBreakpoint` takes any time.
class DebuggerChannel {
public:
    virtual ~DebuggerChannel() = default;
    /// Ends the former connection. What is written before the new one stands is kept for it.
    virtual void open(const std::string& address, int port) = 0;
    /// False once the connection has failed or ended.
    [[nodiscard]] virtual bool isOpen() const = 0;
    virtual void write(std::string_view bytes) = 0;
    /// What has arrived since the last call.
    [[nodiscard]] virtual std::string read() = 0;
    /// Passes that time with the window alive and no input for the game. False when the program is to end.
    [[nodiscard]] virtual bool waitAtBreakpoint(int milliseconds) = 0;
};

} // namespace tessarine::viewer
