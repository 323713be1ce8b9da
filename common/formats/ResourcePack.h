#pragma once

#include "common/files/AtomicFile.h"
#include "common/files/OpenFile.h"
#include "common/files/Result.h"

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

// A "res.dat" is a directory of 10-byte entries, one for each file id, followed by the files' bytes. An entry is a
// 16-bit zero, a 32-bit offset and a 32-bit length, little-endian. Offset 0 marks an empty slot.

namespace tessarine {

/// Reads files out of a "res.dat" by their file id.
class ResourcePackReader {
public:
    struct Entry {
        std::uint32_t offset = 0;
        std::uint32_t size = 0;
    };

    static Result<ResourcePackReader> open(const std::filesystem::path& path);

    /// Nothing for an empty slot, and for an entry that does not lie whole inside the file.
    [[nodiscard]] std::optional<Entry> find(int fid);
    [[nodiscard]] std::optional<std::string> read(int fid);
    /// Reads any part of the container; false unless all of it was there.
    [[nodiscard]] bool readAt(std::uint64_t position, char* buffer, std::size_t size);

private:
    ResourcePackReader(OpenFile file, std::uint64_t size) : m_file(std::move(file)), m_size(size) {}

    OpenFile m_file;
    std::uint64_t m_size;
};

/// Streams files into a "res.dat", in any order of slots. Nothing is at `path` before `commit`.
class ResourcePackWriter {
public:
    /// The directory gets the slots 0 to `lastSlot`.
    ResourcePackWriter(const std::filesystem::path& path, int lastSlot);

    /// These fail for a slot outside the directory, and when the container would reach 2 GiB.
    Status add(int slot, std::string_view bytes);
    Status addFile(int slot, const std::filesystem::path& source);

    /// Also reports a failure to create or write the file.
    Status commit();

private:
    Status checkRoom(int slot, std::uint64_t size) const;
    void append(std::string_view bytes);
    void enter(int slot, std::uint64_t offset);

    AtomicFile m_file;
    std::string m_directory;
    std::uint64_t m_size = 0;
};

} // namespace tessarine
