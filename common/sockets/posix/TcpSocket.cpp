/*
 * Runs the connection on a non-blocking descriptor and leaves the waiting to `poll`. `open` makes
 * a pipe along with the socket; `await` watches both, so that a byte written by `wake` in another
 * thread ends the wait. A successful `open` may leave the connection under way, and
 * `awaitWritable` then tells how it went.
 */
#include "common/sockets/TcpSocket.h"

#include <array>
#include <cerrno>
#include <utility>

#include <fcntl.h>
#include <netdb.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

namespace tessarine {

namespace {

int descriptor(std::intptr_t handle) {
    return static_cast<int>(handle);
}

std::error_code lastError() {
    return {errno, std::system_category()};
}

// Has to follow the system call directly, since it reads `errno`. Zero bytes are neither busy nor
// an error, which is how `receive` reports the end of the connection. An interrupted call counts
// as busy, so it can simply be tried again.
TcpSocket::Outcome outcomeOf(ssize_t bytes) {
    if (bytes >= 0)
        return {.bytes = static_cast<std::size_t>(bytes)};
    if (errno == EAGAIN || errno == EINTR)
        return {.isBusy = true};
    return {.error = lastError()};
}

} // namespace

std::error_code TcpSocket::open(const std::string& address, std::uint16_t port) {
    close();
    const addrinfo wanted{.ai_flags = AI_NUMERICHOST | AI_NUMERICSERV, .ai_socktype = SOCK_STREAM};
    addrinfo* found = nullptr;
    if (getaddrinfo(address.c_str(), std::to_string(port).c_str(), &wanted, &found) != 0)
        return std::make_error_code(std::errc::address_not_available);
    m_handle = socket(found->ai_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    std::error_code error;
    int pipe[2];
    // If there is no socket, `pipe2` is not called, and `errno` still tells why.
    if (!isOpen() || pipe2(pipe, O_CLOEXEC | O_NONBLOCK) != 0) {
        error = lastError();
    } else {
        // Stored before connecting, so that `close` below also releases the pipe when `connect`
        // fails.
        m_bell[0] = pipe[0];
        m_bell[1] = pipe[1];
        if (connect(descriptor(m_handle), found->ai_addr, found->ai_addrlen) != 0 && errno != EINPROGRESS)
            error = lastError();
    }
    freeaddrinfo(found);
    if (error)
        close();
    return error;
}

void TcpSocket::close() {
    // Each handle is marked closed as it is released. A second call does nothing, and cannot hit a
    // descriptor whose number has been given out again.
    for (std::intptr_t* handle : {&m_handle, &m_bell[0], &m_bell[1]}) {
        if (*handle != kClosed)
            ::close(descriptor(std::exchange(*handle, kClosed)));
    }
}

TcpSocket::Outcome TcpSocket::send(std::string_view bytes) {
    // Without MSG_NOSIGNAL, sending on a broken connection would raise SIGPIPE, which by default
    // ends the program.
    return outcomeOf(::send(descriptor(m_handle), bytes.data(), bytes.size(), MSG_NOSIGNAL));
}

TcpSocket::Outcome TcpSocket::receive(std::span<char> buffer) {
    return outcomeOf(recv(descriptor(m_handle), buffer.data(), buffer.size(), 0));
}

bool TcpSocket::awaitWritable(int milliseconds) const {
    pollfd watched{descriptor(m_handle), POLLOUT, 0};
    int error = 0;
    socklen_t size = sizeof error;
    // A failed attempt to connect makes the socket writable too; only SO_ERROR tells it from a
    // success.
    return poll(&watched, 1, milliseconds) > 0 && getsockopt(watched.fd, SOL_SOCKET, SO_ERROR, &error, &size) == 0 &&
           error == 0;
}

bool TcpSocket::await(bool toSend, int milliseconds) {
    const auto events = static_cast<short>(toSend ? POLLIN | POLLOUT : POLLIN);
    std::array<pollfd, 2> watched{{{descriptor(m_handle), events, 0}, {descriptor(m_bell[0]), POLLIN, 0}}};
    const int ready = poll(watched.data(), watched.size(), milliseconds);
    // Empties the pipe, or old rings would end the next wait at once. 100 rings are read as 64 and
    // 36, then the non-blocking read fails and ends the loop.
    for (std::array<char, 64> rings; watched[1].revents != 0 && read(watched[1].fd, rings.data(), rings.size()) > 0;) {
    }
    // Only 0 means that the time is over. A wait cut short by a signal gives -1 and returns true.
    return ready != 0;
}

void TcpSocket::wake() const {
    // A full pipe wakes the thread just as well.
    [[maybe_unused]] const ssize_t written = write(descriptor(m_bell[1]), "", 1);
}

std::error_code TcpSocket::endSending() {
    return shutdown(descriptor(m_handle), SHUT_WR) == 0 ? std::error_code() : lastError();
}

void TcpSocket::hangUp() {
    // The descriptor stays open, so a thread still in `poll` keeps a valid one and sees the
    // hang-up.
    shutdown(descriptor(m_handle), SHUT_RDWR);
}

} // namespace tessarine
