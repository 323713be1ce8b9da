/*
 * Keeps one connection to a server on this machine. Its thread waits on the socket, feeds
 * LineReader and sends what an earlier send had to leave over. That thread and the callers share
 * m_unsent and m_open under m_mutex; close and disconnect use them without it, as they join the
 * thread first. close tries to deliver the rest, while disconnect drops it.
 */
#include "plugin/cabinet/TCPClient.h"

#include "plugin/cabinet/Log.h"

#include <array>
#include <cerrno>
#include <chrono>
#include <utility>

namespace tessarine::plugin {

namespace {

constexpr std::size_t kReceiveSize = 1024;
constexpr std::size_t kMostUnsent = 1 << 20;
/// How long the rest of a line may take.
constexpr int kLineEndWaitMs = 100;
/// A local server answers at once unless it has stopped accepting or reading.
constexpr int kServerWaitMs = 250;

} // namespace

bool TCPClient::connect() {
    disconnect();
    const std::error_code error = m_socket.open("127.0.0.1", m_port);
    if (error && error != std::errc::connection_refused) {
        printFailure("socket", error.value());
    } else if (error || !m_socket.awaitWritable(kServerWaitMs)) {
        print("Unable to connect to server.\n");
    } else {
        // Set before the thread starts, because its first step may already send.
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
    // A server that does not read lets the rest grow, so the connection is given up beyond 1048576
    // bytes.
    if (m_unsent.size() > kMostUnsent)
        return failSend(ENOBUFS);
    // The thread may be waiting for input alone; once woken it sees the unsent bytes and waits for
    // room to write as well.
    if (!m_unsent.empty())
        m_socket.wake();
    return true;
}

// Needs m_mutex held or the thread joined. A partial send keeps the rest in order: with 30 of 50
// bytes sent, the last 20 stay for the next try.
bool TCPClient::sendKept() {
    if (m_unsent.empty())
        return true;
    const TcpSocket::Outcome sent = m_socket.send(m_unsent);
    if (sent.error)
        return failSend(sent.error.value());
    if (!sent.isBusy)
        print("Sent " + std::to_string(sent.bytes) + " bytes\n");
    m_unsent.erase(0, sent.bytes);
    return true;
}

bool TCPClient::failSend(int error) {
    printFailure("WSASend", error);
    m_unsent.clear();
    // Hangs up just once for each connection. The socket is closed later, in disconnect, when the
    // thread has ended.
    if (std::exchange(m_open, false))
        m_socket.hangUp();
    return false;
}

bool TCPClient::close() {
    stopThread();
    const auto deadline = std::chrono::steady_clock::now() + std::chrono::milliseconds(kServerWaitMs);
    // With the thread gone, the rest must be sent from here. A failed send empties m_unsent and so
    // ends the loop too.
    while (!m_unsent.empty() && std::chrono::steady_clock::now() < deadline && m_socket.awaitWritable(kServerWaitMs))
        sendKept();

    int error = 0;
    if (!m_open || !m_unsent.empty())
        error = m_open ? ETIMEDOUT : ENOTCONN;
    else
        error = m_socket.endSending().value();
    if (error != 0)
        printFailure("shutdown", error);
    disconnect();
    return error == 0;
}

void TCPClient::disconnect() {
    stopThread();
    // Closing a socket with unread bytes resets the connection, which would lose the last lines sent.
    std::array<char, kReceiveSize> ignored;
    std::size_t taken = 0;
    // Reads until nothing more comes, with a limit so that a server that keeps sending cannot hold
    // this up.
    for (bool more = std::exchange(m_open, false); more && taken < kMostUnsent;) {
        const std::size_t bytes = m_socket.receive(ignored).bytes;
        taken += bytes;
        more = bytes > 0;
    }
    m_socket.close();
    m_unsent.clear();
}

void TCPClient::stopThread() {
    // The wake must come before the join: a thread that waits without a time limit would not
    // notice the stop.
    if (m_thread.request_stop())
        m_socket.wake();
    m_thread = {};
}

void TCPClient::receiveLoop(const std::stop_token& stop) {
    LineReader reader(m_handler);
    while (!stop.stop_requested()) {
        bool hasUnsent = false;
        {
            // Held only while sending, since a lock kept during the wait would block the game's
            // send.
            const std::lock_guard lock(m_mutex);
            sendKept();
            hasUnsent = !m_unsent.empty();
        }
        // An unfinished line shortens the wait to 100 ms, after which it is handed on as it is.
        if (!m_socket.await(hasUnsent, reader.hasRest() ? kLineEndWaitMs : TcpSocket::kForEver))
            reader.takeRest();
        else if (!receive(reader, stop))
            return;
    }
}

bool TCPClient::receive(LineReader& reader, const std::stop_token& stop) {
    std::array<char, kReceiveSize> buffer;
    while (!stop.stop_requested()) {
        const auto [bytes, isBusy, error] = m_socket.receive(buffer);
        if (isBusy)
            return true;
        if (error) {
            error == std::errc::connection_aborted ? print("Socket was closed.\n")
                                                   : printFailure("WSAGetOverlappedResult", error.value());
            return false;
        }
        print("Read " + std::to_string(bytes) + " bytes\n");
        reader.add({buffer.data(), bytes});
        // No bytes and no error mean that the server has ended its side; an unfinished last line
        // still counts.
        if (bytes == 0) {
            reader.takeRest();
            return false;
        }
    }
    return true;
}

} // namespace tessarine::plugin
