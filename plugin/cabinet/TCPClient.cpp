#include "plugin/cabinet/TCPClient.h"

#include "plugin/cabinet/Log.h"

#include <array>
#include <cerrno>
#include <chrono>
#include <fcntl.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>
#include <utility>

namespace tessarine::plugin {

namespace {

constexpr std::size_t kReceiveSize = 1024;
constexpr std::size_t kMostUnsent = 1 << 20;
/// How long the rest of a line may take.
constexpr int kLineEndWaitMs = 100;
/// A local server answers at once unless it has stopped accepting or reading.
constexpr int kServerWaitMs = 250;
constexpr int kForEver = -1;

bool mayGoOn(int error) {
    return error == EAGAIN || error == EINTR;
}

bool awaitWritable(int socket) {
    pollfd watched{socket, POLLOUT, 0};
    return poll(&watched, 1, kServerWaitMs) > 0;
}

bool connectToLoopback(int socket, std::uint16_t port) {
    const sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(port), .sin_addr = {htonl(INADDR_LOOPBACK)}};
    if (::connect(socket, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0)
        return true;
    int error = 0;
    socklen_t size = sizeof error;
    return errno == EINPROGRESS && awaitWritable(socket) &&
           getsockopt(socket, SOL_SOCKET, SO_ERROR, &error, &size) == 0 && error == 0;
}

/// Reads and forgets what waits, up to a limit, since the other end may never stop.
void drain(int descriptor) {
    std::array<char, kReceiveSize> ignored;
    for (std::size_t taken = 0; taken < kMostUnsent && read(descriptor, ignored.data(), ignored.size()) > 0;)
        taken += ignored.size();
}

} // namespace

bool TCPClient::connect() {
    disconnect();
    m_socket = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
    if (m_socket < 0) {
        printFailure("socket", errno);
    } else if (!connectToLoopback(m_socket, m_port)) {
        print("Unable to connect to server.\n");
    } else if (pipe2(m_wakePipe, O_CLOEXEC | O_NONBLOCK) != 0) {
        print("WSACreateEvent() failed with error " + std::to_string(errno) + '\n');
    } else {
        m_open = true;
        m_thread = std::jthread([this](const std::stop_token& stop) { receiveLoop(stop); });
        return true;
    }
    disconnect();
    return false;
}

bool TCPClient::send(std::string_view bytes) {
    const std::lock_guard lock(m_mutex);
    if (!m_open)
        return failSend(ENOTCONN);
    m_unsent += bytes;
    if (!sendKept())
        return false;
    if (m_unsent.size() > kMostUnsent)
        return failSend(ENOBUFS);
    if (!m_unsent.empty())
        wake();
    return true;
}

bool TCPClient::sendKept() {
    if (m_unsent.empty())
        return true;
    const ssize_t sent = ::send(m_socket, m_unsent.data(), m_unsent.size(), MSG_NOSIGNAL);
    if (sent < 0)
        return mayGoOn(errno) || failSend(errno);
    m_unsent.erase(0, static_cast<std::size_t>(sent));
    print("Sent " + std::to_string(sent) + " bytes\n");
    return true;
}

bool TCPClient::failSend(int error) {
    printFailure("WSASend", error);
    m_unsent.clear();
    if (std::exchange(m_open, false))
        shutdown(m_socket, SHUT_RDWR);
    return false;
}

bool TCPClient::close() {
    stopThread();
    const auto deadline = std::chrono::steady_clock::now() + std::chrono::milliseconds(kServerWaitMs);
    while (!m_unsent.empty() && std::chrono::steady_clock::now() < deadline && awaitWritable(m_socket))
        sendKept();

    int error = 0;
    if (!m_open || !m_unsent.empty())
        error = m_open ? ETIMEDOUT : ENOTCONN;
    else if (shutdown(m_socket, SHUT_WR) != 0)
        error = errno;
    if (error != 0)
        printFailure("shutdown", error);
    disconnect();
    return error == 0;
}

void TCPClient::disconnect() {
    stopThread();
    // Closing a socket with unread bytes resets the connection, which would lose the last lines sent.
    if (std::exchange(m_open, false))
        drain(m_socket);
    for (int* descriptor : {&m_socket, &m_wakePipe[0], &m_wakePipe[1]}) {
        if (*descriptor >= 0)
            ::close(std::exchange(*descriptor, -1));
    }
    m_unsent.clear();
}

void TCPClient::stopThread() {
    if (m_thread.request_stop())
        wake();
    m_thread = {};
}

void TCPClient::wake() const {
    // A full pipe wakes the thread just as well.
    [[maybe_unused]] const ssize_t written = write(m_wakePipe[1], "", 1);
}

void TCPClient::receiveLoop(const std::stop_token& stop) {
    LineReader reader(m_handler);
    while (!stop.stop_requested()) {
        std::array<pollfd, 2> watched{{{m_socket, POLLIN, 0}, {m_wakePipe[0], POLLIN, 0}}};
        auto& [connection, wakeUp] = watched;
        {
            const std::lock_guard lock(m_mutex);
            sendKept();
            if (!m_unsent.empty())
                connection.events |= POLLOUT;
        }
        const int ready = poll(watched.data(), watched.size(), reader.hasRest() ? kLineEndWaitMs : kForEver);
        if (ready < 0 && errno != EINTR)
            return printFailure("WSAWaitForMultipleEvents", errno);
        if (ready == 0)
            reader.takeRest();
        if (wakeUp.revents != 0)
            drain(wakeUp.fd);
        if ((connection.revents & ~POLLOUT) != 0 && !receive(reader))
            return;
    }
}

bool TCPClient::receive(LineReader& reader) {
    std::array<char, kReceiveSize> buffer;
    const ssize_t count = recv(m_socket, buffer.data(), buffer.size(), 0);
    if (count < 0) {
        const int error = errno;
        if (error == ECONNABORTED)
            print("Socket was closed.\n");
        else if (!mayGoOn(error))
            printFailure("WSAGetOverlappedResult", error);
        return mayGoOn(error);
    }
    print("Read " + std::to_string(count) + " bytes\n");
    reader.add({buffer.data(), static_cast<std::size_t>(count)});
    if (count == 0)
        reader.takeRest();
    return count > 0;
}

} // namespace tessarine::plugin
