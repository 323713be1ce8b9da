/*
 * Carries the debugger's bytes both ways over one TcpSocket. What the socket does not take at once
 * stays in m_unsent, and each read() tries to send it again, so steady reading is also what gets
 * writes out. An error from the socket is logged and closes the channel, which drops the unsent
 * rest.
 */
#include "viewer/platform/SocketChannel.h"

#include "common/files/Paths.h"
#include "viewer/base/Log.h"
#include "viewer/platform/window/OWindow.h"

#include <array>
#include <limits>

namespace tessarine::viewer {
namespace {

/// Of one frame's reading, and of what a hub may leave unread before it counts as gone.
constexpr std::size_t kMostBytes = 1 << 20;

} // namespace

void SocketChannel::open(const std::string& address, int port) {
    close();
    // The cast would turn 70000 into 4464, so the range is checked first.
    const bool isPort = port > 0 && port <= std::numeric_limits<std::uint16_t>::max();
    endAfter(isPort ? m_socket.open(address == "localhost" ? "127.0.0.1" : address, static_cast<std::uint16_t>(port))
                    : std::make_error_code(std::errc::address_not_available));
}

void SocketChannel::write(std::string_view bytes) {
    m_unsent += bytes;
    if (!isOpen() || m_unsent.size() > kMostBytes)
        return close();
    if (m_unsent.empty())
        return;
    const TcpSocket::Outcome sent = m_socket.send(m_unsent);
    m_unsent.erase(0, sent.bytes);
    endAfter(sent.error);
}

std::string SocketChannel::read() {
    write({});
    std::string bytes;
    std::array<char, 4096> piece;
    while (isOpen() && bytes.size() < kMostBytes) {
        const auto [count, isBusy, error] = m_socket.receive(piece);
        if (isBusy)
            break;
        bytes.append(piece.data(), count);
        // No bytes and no error means that the other side has closed; without an error of its own
        // the loop would run on.
        if (count == 0)
            endAfter(error ? error : std::make_error_code(std::errc::connection_reset));
    }
    return bytes;
}

bool SocketChannel::waitAtBreakpoint(int milliseconds) {
    return m_window.waitWithoutInput(milliseconds);
}

void SocketChannel::endAfter(std::error_code error) {
    if (!error)
        return;
    logMessage("\nNo connection to the debugger: %s", errorText(error).c_str());
    close();
}

void SocketChannel::close() {
    m_socket.close();
    m_unsent.clear();
}

} // namespace tessarine::viewer
