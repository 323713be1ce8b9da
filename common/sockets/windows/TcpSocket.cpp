/*
 * Runs the connection on Winsock with two event objects. The system sets the first when something
 * happens on the socket, and `wake` sets the second from another thread; `await` waits for either.
 * `open` starts Winsock when first needed and may return while the connection is under way. Until
 * it stands, `send` and `receive` report busy, and `awaitWritable` tells how the attempt went.
 */
#include "common/sockets/TcpSocket.h"

#include <array>
#include <utility>

#include <winsock2.h>

#include <ws2tcpip.h>

namespace tessarine {

namespace {

std::error_code lastError() {
    return {WSAGetLastError(), std::system_category()};
}

/// What has become of the attempt to connect, and since then.
std::error_code stateOf(std::intptr_t handle) {
    int error = 0;
    int size = sizeof error;
    getsockopt(handle, SOL_SOCKET, SO_ERROR, reinterpret_cast<char*>(&error), &size);
    return {error, std::system_category()};
}

TcpSocket::Outcome outcomeOf(std::intptr_t handle, int bytes) {
    if (bytes >= 0)
        return {.bytes = static_cast<std::size_t>(bytes)};
    // Read first, because the call in `stateOf` may replace the thread's last error.
    const std::error_code error = lastError();
    // "Not connected" is also said of a connection that is still under way.
    const std::error_code state = error.value() == WSAENOTCONN ? stateOf(handle) : error;
    // With WSAENOTCONN, a socket error of 0 means the attempt still runs, hence busy. If it was
    // refused, SO_ERROR holds WSAECONNREFUSED, and that is returned in place of the vaguer "not
    // connected".
    if (!state || state.value() == WSAEWOULDBLOCK)
        return {.isBusy = true};
    return {.error = state};
}

/// The system wants this before the first connection.
std::error_code startNetwork() {
    // Runs once, even if several threads arrive together, and later calls get the same result.
    // WSAStartup returns its error code directly, as WSAGetLastError cannot be relied on before it
    // has succeeded.
    static const int failed = [] {
        WSADATA ignored;
        return WSAStartup(MAKEWORD(2, 2), &ignored);
    }();
    return {failed, std::system_category()};
}

WSAEVENT eventOf(std::intptr_t handle) {
    return reinterpret_cast<WSAEVENT>(handle);
}

} // namespace

std::error_code TcpSocket::open(const std::string& address, std::uint16_t port) {
    close();
    if (const std::error_code error = startNetwork())
        return error;
    addrinfo wanted{};
    wanted.ai_flags = AI_NUMERICHOST | AI_NUMERICSERV;
    wanted.ai_socktype = SOCK_STREAM;
    addrinfo* found = nullptr;
    if (getaddrinfo(address.c_str(), std::to_string(port).c_str(), &wanted, &found) != 0)
        return std::make_error_code(std::errc::address_not_available);
    // INVALID_SOCKET has all bits set and becomes -1 here, which is `kClosed`, so `isOpen` also
    // detects a failed call.
    m_handle = static_cast<std::intptr_t>(socket(found->ai_family, SOCK_STREAM, 0));
    for (std::intptr_t& bell : m_bell)
        bell = reinterpret_cast<std::intptr_t>(WSACreateEvent());
    // The events are selected before `connect`, so that its outcome is not missed. On a
    // non-blocking socket WSAEWOULDBLOCK is the normal answer and means that the attempt has
    // begun.
    std::error_code error;
    // This also keeps every call from waiting.
    if (!isOpen() || WSAEventSelect(m_handle, eventOf(m_bell[0]), FD_READ | FD_WRITE | FD_CONNECT | FD_CLOSE) != 0 ||
        (connect(m_handle, found->ai_addr, static_cast<int>(found->ai_addrlen)) != 0 &&
         WSAGetLastError() != WSAEWOULDBLOCK))
        error = lastError();
    // Only now, since `connect` reads the address from this list.
    freeaddrinfo(found);
    if (error)
        close();
    return error;
}

void TcpSocket::close() {
    if (isOpen())
        closesocket(std::exchange(m_handle, kClosed));
    for (std::intptr_t& bell : m_bell) {
        if (bell != kClosed)
            WSACloseEvent(eventOf(std::exchange(bell, kClosed)));
    }
}

TcpSocket::Outcome TcpSocket::send(std::string_view bytes) {
    return outcomeOf(m_handle, ::send(m_handle, bytes.data(), static_cast<int>(bytes.size()), 0));
}

TcpSocket::Outcome TcpSocket::receive(std::span<char> buffer) {
    return outcomeOf(m_handle, recv(m_handle, buffer.data(), static_cast<int>(buffer.size()), 0));
}

bool TcpSocket::awaitWritable(int milliseconds) const {
    const auto handle = static_cast<SOCKET>(m_handle);
    // A Windows fd_set is a count followed by socket handles, not a bit mask, so it can be filled
    // in directly.
    fd_set writable{1, {handle}};
    // Windows reports a failed attempt to connect in this set and not among the writable ones.
    // Without it, a refusal would go unnoticed until the time is over.
    fd_set failed{1, {handle}};
    // Whole seconds and the rest in microseconds: 1500 becomes 1 and 500000.
    timeval patience{milliseconds / 1000, milliseconds % 1000 * 1000};
    return select(0, nullptr, &writable, &failed, &patience) > 0 && FD_ISSET(handle, &writable) && !stateOf(m_handle);
}

// The first parameter has no effect, as FD_WRITE is among the selected events anyway. Wait for
// room only after `send` has reported busy, or the event may not come.
bool TcpSocket::await(bool, int milliseconds) {
    // The system tells only once that more may be sent, after it had refused some.
    const std::array<WSAEVENT, 2> events{eventOf(m_bell[0]), eventOf(m_bell[1])};
    const DWORD ready = WSAWaitForMultipleEvents(
        events.size(), events.data(), FALSE, milliseconds < 0 ? WSA_INFINITE : static_cast<DWORD>(milliseconds), FALSE);
    WSANETWORKEVENTS ignored;
    // Clears the socket's recorded events and resets the event object in one step. What happened
    // is not passed on.
    WSAEnumNetworkEvents(m_handle, events[0], &ignored);
    // Events from WSACreateEvent stay set until reset by hand; left set, this one would end every
    // later wait at once.
    WSAResetEvent(events[1]);
    // A failed wait also counts as true; only the timeout gives false.
    return ready != WSA_WAIT_TIMEOUT;
}

void TcpSocket::wake() const {
    // Setting an event that is already set changes nothing, so several calls before a wait end
    // just that one.
    WSASetEvent(eventOf(m_bell[1]));
}

std::error_code TcpSocket::endSending() {
    return shutdown(m_handle, SD_SEND) == 0 ? std::error_code() : lastError();
}

void TcpSocket::hangUp() {
    shutdown(m_handle, SD_BOTH);
    // Wakes a thread in `await` directly instead of relying on a network event for a shutdown from
    // this side.
    wake();
}

} // namespace tessarine
