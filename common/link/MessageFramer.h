#pragma once

#include <QByteArray>

#include <optional>

namespace tessarine {

/// Cuts the bytes of one connection into the NUL-ended texts of link messages.
class MessageFramer {
public:
    static constexpr int kLargestFrame = 64 * 1024 * 1024;

    void append(const QByteArray& bytes);
    /// The next whole text. Frames that do not begin with "{" are passed over, and a closing "p" is cut off.
    [[nodiscard]] std::optional<QByteArray> next();
    /// Whether the unfinished frame that `next` stopped at is longer than any message can be.
    [[nodiscard]] bool overflowed() const { return m_searched - m_start > kLargestFrame; }

private:
    QByteArray m_buffer;
    /// Where the next frame begins, and how far it is known to hold no terminator.
    int m_start = 0;
    int m_searched = 0;
};

} // namespace tessarine
