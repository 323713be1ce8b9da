/*
 * Splits a stream into lines, keeping the unfinished one in m_line between calls.
 */
#include "plugin/cabinet/LineReader.h"

#include <utility>

namespace tessarine::plugin {

void LineReader::add(std::string_view bytes) {
    for (const char byte : bytes) {
        if (byte == '\r' || byte == '\n' || byte == '\0') {
            m_dropping = false;
            takeRest();
        } else if (m_line.size() == kLongestLine) {
            // The cleared m_line would accept bytes again, so the flag keeps them out until the
            // next line end.
            m_dropping = true;
            m_line.clear();
        } else if (!m_dropping) {
            m_line += byte;
        }
    }
}

void LineReader::takeRest() {
    if (hasRest())
        m_handler(std::exchange(m_line, {}));
}

} // namespace tessarine::plugin
