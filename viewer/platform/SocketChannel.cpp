#include "viewer/platform/SocketChannel.h"

#include "viewer/base/Log.h"
#include "viewer/platform/window/OWindow.h"

#include <cerrno>
#include <cstring>
#include <netdb.h>
#include <sys/socket.h>
#include <unistd.h>

namespace tessarine::viewer {

namespace {

/// Of one frame's reading, and of what a hub may leave unread before it counts as gone.
constexpr std::size_t kMostBytes = 1 << 20;

} // namespace

void SocketChannel::open(const std::string& address, int port) {
    close();
    const addrinfo wanted{.ai_flags = AI_NUMERICHOST | AI_NUMERICSERV, .ai_socktype = SOCK_STREAM};
    addrinfo* found = nullptr;
    const char* host = address == "localhost" ? "127.0.0.1" : address.c_str();
    if (getaddrinfo(host, std::to_string(port).c_str(), &wanted, &found) != 0)
        return logMessage("\nThe debugger's address %s is none", host);
    m_socket = socket(found->ai_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    if (isOpen() && connect(m_socket, found->ai_addr, found->ai_addrlen) != 0)
        closeUnlessBusy(errno);
    freeaddrinfo(found);
}

void SocketChannel::write(std::string_view bytes) {
    m_unsent += bytes;
    if (!isOpen() || m_unsent.size() > kMostBytes)
        return close();
    if (m_unsent.empty())
        return;
    const ssize_t sent = send(m_socket, m_unsent.data(), m_unsent.size(), MSG_NOSIGNAL);
    if (sent < 0)
        closeUnlessBusy(errno);
    else
        m_unsent.erase(0, static_cast<std::size_t>(sent));
}

std::string SocketChannel::read() {
    write({});
    std::string bytes;
    for (char piece[4096]; isOpen() && bytes.size() < kMostBytes;) {
        const ssize_t count = recv(m_socket, piece, sizeof piece, 0);
        if (count <= 0) {
            closeUnlessBusy(count == 0 ? ECONNRESET : errno);
            break;
        }
        bytes.append(piece, static_cast<std::size_t>(count));
    }
    return bytes;
}

bool SocketChannel::waitAtBreakpoint(int milliseconds) {
    return m_window.waitWithoutInput(milliseconds);
}

void SocketChannel::closeUnlessBusy(int error) {
    if (error == EAGAIN || error == EINTR || error == EINPROGRESS)
        return;
    logMessage("\nNo connection to the debugger: %s", std::strerror(error));
    close();
}

void SocketChannel::close() {
    if (isOpen())
        ::close(std::exchange(m_socket, -1));
    m_unsent.clear();
}

} // namespace tessarine::viewer
