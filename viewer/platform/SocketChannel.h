#pragma once

#include "common/sockets/TcpSocket.h"
#include "viewer/app/debug/DebuggerChannel.h"

namespace tessarine::viewer {

class OWindow;

/// The debugger's channel on a TCP socket that never blocks. It takes an address in numbers, or "localhost".
class SocketChannel final : public DebuggerChannel {
public:
    explicit SocketChannel(OWindow& window) : m_window(window) {}

    void open(const std::string& address, int port) override;
    bool isOpen() const override { return m_socket.isOpen(); }
    void write(std::string_view bytes) override;
    std::string read() override;
    bool waitAtBreakpoint(int milliseconds) override;

private:
    void endAfter(std::error_code error);
    void close();

    OWindow& m_window;
    TcpSocket m_socket;
    std::string m_unsent;
};

} // namespace tessarine::viewer
