#pragma once

#include "viewer/app/debug/DebuggerChannel.h"

namespace tessarine::viewer {

class OWindow;

/// The debugger's channel on a TCP socket that never blocks. It takes an address in numbers, or "localhost", since
/// looking a name up could.
class SocketChannel final : public DebuggerChannel {
public:
    explicit SocketChannel(OWindow& window) : m_window(window) {}
    ~SocketChannel() override { close(); }

    void open(const std::string& address, int port) override;
    bool isOpen() const override { return m_socket >= 0; }
    void write(std::string_view bytes) override;
    std::string read() override;
    bool waitAtBreakpoint(int milliseconds) override;

private:
    void closeUnlessBusy(int error);
    void close();

    OWindow& m_window;
    int m_socket = -1;
    std::string m_unsent;
};

} // namespace tessarine::viewer
