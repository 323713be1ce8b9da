#pragma once

#include "common/sockets/TcpSocket.h"
#include "plugin/cabinet/LineReader.h"

#include <cstdint>
#include <mutex>
#include <thread>

namespace tessarine::plugin {

/// The connection to the cabinet's server on this machine. No call waits for the server longer than a moment, and
/// every failure is printed.
class TCPClient {
public:
    /// The handler gets the server's lines on a thread of the client's.
    TCPClient(std::uint16_t port, LineReader::Handler handler) : m_port(port), m_handler(std::move(handler)) {}
    ~TCPClient() { disconnect(); }

    /// Tries once.
    bool connect();
    /// What the server does not take at once is kept, up to a limit beyond which the connection counts as failed.
    bool send(std::string_view bytes);
    /// Sends what is kept and ends the connection. False when there was none, or something was left unsent.
    bool close();
    /// Ends the connection, if there is one, without a word. The handler is not called afterwards.
    void disconnect();

private:
    void receiveLoop(const std::stop_token& stop);
    /// Takes all that has come. False when the connection has ended.
    bool receive(LineReader& reader, const std::stop_token& stop);
    void stopThread();

    // These need the mutex.
    bool sendKept();
    bool failSend(int error);

    std::uint16_t m_port;
    LineReader::Handler m_handler;
    /// Closed only once the thread has ended, so that the thread never polls a number that has gone to another file.
    TcpSocket m_socket;
    std::jthread m_thread;

    std::mutex m_mutex;
    bool m_open = false;
    std::string m_unsent;
};

} // namespace tessarine::plugin
