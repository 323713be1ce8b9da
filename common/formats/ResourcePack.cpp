/*
 * Reads single files out of a packed container and writes such containers. The reader looks up an
 * entry in the directory, checks it against the size taken at opening and then reads the bytes it
 * names. The writer first puts an empty directory into the file, appends each added file behind it
 * and enters its place in a copy in memory. Only commit writes that copy over the empty directory,
 * so it must come after the last file.
 */
#include "common/formats/ResourcePack.h"

#include "common/files/Paths.h"
#include "common/files/ResolvedPath.h"
#include "common/formats/LittleEndian.h"

#include <algorithm>
#include <limits>

namespace tessarine {
namespace {

constexpr std::size_t kEntrySize = 10;
constexpr std::size_t kOffsetField = 2;
constexpr std::size_t kSizeField = 6;
// Up to this size, each offset and length fits its 32-bit field, even when read as signed.
constexpr std::uint64_t kMaxContainerSize = std::numeric_limits<std::int32_t>::max();
constexpr std::size_t kCopyChunk = 256 * 1024;

} // namespace

Result<ResourcePackReader> ResourcePackReader::open(const std::filesystem::path& path) {
    Result<OpenFile> file = openToRead("open", path);
    if (!file)
        return file.failure();
    const std::uint64_t size = sizeOfOpen(file->get());
    if (size > kMaxContainerSize)
        return fileFailure("open", path, std::make_error_code(std::errc::file_too_large));
    return ResourcePackReader(*std::move(file), size);
}

std::optional<ResourcePackReader::Entry> ResourcePackReader::find(int fid) {
    std::string bytes(kEntrySize, '\0');
    if (fid < 0 || !readAt(fid * kEntrySize, bytes.data(), bytes.size()))
        return std::nullopt;
    const Entry entry{readLittleEndian32(bytes, kOffsetField), readLittleEndian32(bytes, kSizeField)};
    // The sum is taken in 64 bits, since a damaged offset and size could wrap round in 32 and seem
    // to fit. The check also keeps read from allocating more than the file's size.
    if (entry.offset == 0 || std::uint64_t{entry.offset} + entry.size > m_size)
        return std::nullopt;
    return entry;
}

std::optional<std::string> ResourcePackReader::read(int fid) {
    const std::optional<Entry> entry = find(fid);
    if (!entry)
        return std::nullopt;
    std::string bytes(entry->size, '\0');
    if (!readAt(entry->offset, bytes.data(), bytes.size()))
        return std::nullopt;
    return bytes;
}

bool ResourcePackReader::readAt(std::uint64_t position, char* buffer, std::size_t size) {
    return seekFile(m_file.get(), position) && std::fread(buffer, 1, size, m_file.get()) == size;
}

// With a lastSlot of 2 the directory takes 30 bytes, so the first file begins at 30. No file can
// get offset 0, the mark of an empty slot.
ResourcePackWriter::ResourcePackWriter(const std::filesystem::path& path, int lastSlot)
    : m_file(path, AtomicFile::Durability::Derived),
      m_directory((static_cast<std::size_t>(std::max(lastSlot, 0)) + 1) * kEntrySize, '\0') {
    append(m_directory);
}

Status ResourcePackWriter::add(int slot, std::string_view bytes) {
    if (Status room = checkRoom(slot, bytes.size()); !room)
        return room;
    const std::uint64_t offset = m_size;
    append(bytes);
    enter(slot, offset);
    return {};
}

Status ResourcePackWriter::addFile(int slot, const std::filesystem::path& source) {
    const Result<OpenFile> file = openToRead("open", source);
    if (!file)
        return file.failure();
    const std::uint64_t size = sizeOfOpen(file->get());
    if (Status room = checkRoom(slot, size); !room)
        return room;

    const std::uint64_t offset = m_size;
    std::string chunk;
    // A file of 600 KiB goes in chunks of 256, 256 and 88. If a read falls short, the slot keeps
    // its old entry; the bytes already appended stay and are counted in m_size, so later offsets
    // still hold.
    for (std::uint64_t left = size; left > 0; left -= chunk.size()) {
        chunk.resize(std::min<std::uint64_t>(left, kCopyChunk));
        if (std::fread(chunk.data(), 1, chunk.size(), file->get()) != chunk.size())
            return fileFailure("read", source, std::make_error_code(std::errc::io_error));
        append(chunk);
    }
    enter(slot, offset);
    return {};
}

Status ResourcePackWriter::commit() {
    m_file.seek(0);
    m_file.write(m_directory);
    return m_file.commit();
}

Status ResourcePackWriter::checkRoom(int slot, std::uint64_t size) const {
    if (slot < 0 || slot * kEntrySize >= m_directory.size())
        return Failure{"The packed resources have no slot " + std::to_string(slot)};
    if (m_size + size > kMaxContainerSize)
        return Failure{"The packed resources would reach 2 GiB; move some of them to another pack"};
    return {};
}

void ResourcePackWriter::append(std::string_view bytes) {
    m_file.write(bytes);
    m_size += bytes.size();
}

// The length is all that was appended since `offset`, so this must follow the file's last append
// directly. A second file for a slot replaces the entry, but the first one's bytes stay in the
// container.
void ResourcePackWriter::enter(int slot, std::uint64_t offset) {
    writeLittleEndian32(m_directory, slot * kEntrySize + kOffsetField, static_cast<std::uint32_t>(offset));
    writeLittleEndian32(m_directory, slot * kEntrySize + kSizeField, static_cast<std::uint32_t>(m_size - offset));
}

} // namespace tessarine
