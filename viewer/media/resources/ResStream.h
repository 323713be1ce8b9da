#pragma once

#include "common/formats/ResourcePack.h"

#include <algorithm>
#include <memory>
#include <span>

namespace tessarine::viewer {

/// An open "res.dat". While somebody besides the resource base holds it, it is theirs alone.
struct BaseFileHandler {
    ResourcePackReader reader;
    int pack = 0;
    std::string owner;
};

/// One packed file, read piece by piece. Destroying it gives its handler back.
class ResStream {
public:
    ResStream(std::shared_ptr<BaseFileHandler> handler, ResourcePackReader::Entry entry)
        : m_handler(std::move(handler)), m_entry(entry) {}

    /// How many bytes were read: 0 at the end and on a failure.
    std::size_t read(std::span<char> buffer) {
        const std::size_t count = std::min<std::size_t>(buffer.size(), m_entry.size - m_position);
        if (!m_handler->reader.readAt(m_entry.offset + m_position, buffer.data(), count))
            return 0;
        m_position += count;
        return count;
    }
    [[nodiscard]] std::size_t size() const { return m_entry.size; }
    void rewind() { m_position = 0; }

private:
    std::shared_ptr<BaseFileHandler> m_handler;
    ResourcePackReader::Entry m_entry;
    std::size_t m_position = 0;
};

} // namespace tessarine::viewer
