/*
 * Buffers received bytes and hands out whole frames: append() after each read, then next() until
 * it returns nothing.
 */
#include "common/link/MessageFramer.h"

#include "common/link/LinkLog.h"

namespace tessarine {

void MessageFramer::append(const QByteArray& bytes) {
    // Handed-out frames are dropped only here, and both positions move back by the same amount.
    m_buffer.remove(0, m_start);
    m_searched -= m_start;
    m_start = 0;
    m_buffer += bytes;
}

std::optional<QByteArray> MessageFramer::next() {
    for (int end = m_buffer.indexOf('\0', m_searched); end >= 0; end = m_buffer.indexOf('\0', m_searched)) {
        QByteArray frame = m_buffer.mid(m_start, end - m_start);
        m_start = m_searched = end + 1;
        if (frame.startsWith('{')) {
            if (frame.endsWith('p'))
                frame.chop(1);
            return frame;
        }
        qCDebug(linkLog) << "readyRead"
                         << "Not a JSON";
    }
    // The next search starts at the new bytes, so a long frame is not scanned again.
    m_searched = m_buffer.size();
    return std::nullopt;
}

} // namespace tessarine
