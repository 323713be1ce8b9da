#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <system_error>

namespace tessarine {

/// A TCP connection that waits only where it says so.
class TcpSocket {
public:
    struct Outcome {
        std::size_t bytes = 0;
        /// The other end takes no more, or has nothing to say, for now.
        bool isBusy = false;
        std::error_code error;
    };
    static constexpr int kForEver = -1;

    TcpSocket() = default;
    ~TcpSocket() { close(); }
    TcpSocket(const TcpSocket&) = delete;
    TcpSocket& operator=(const TcpSocket&) = delete;

    /// Takes an address in numbers, since looking a name up could wait. The connection may still be under way
    /// afterwards.
    std::error_code open(const std::string& address, std::uint16_t port);
    [[nodiscard]] bool isOpen() const { return m_handle != kClosed; }
    void close();

    Outcome send(std::string_view bytes);
    /// Without bytes, error and excuse the other end has ended the connection.
    Outcome receive(std::span<char> buffer);

    /// Whether the connection stands by then, and takes more.
    [[nodiscard]] bool awaitWritable(int milliseconds) const;
    /// Waits until something has come, or may be sent if that is wanted, or another thread calls `wake`. False when the
    /// time is over.
    bool await(bool toSend, int milliseconds);
    void wake() const;

    /// Tells the other end that nothing more will come.
    std::error_code endSending();
    /// Ends the connection both ways, which a thread that waits notices.
    void hangUp();

private:
    static constexpr std::intptr_t kClosed = -1;

    std::intptr_t m_handle = kClosed;
    /// What `wake` uses.
    std::intptr_t m_bell[2] = {kClosed, kClosed};
};

} // namespace tessarine
