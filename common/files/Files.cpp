#include "common/files/Files.h"

#include "common/files/Drafts.h"
#include "common/files/Entries.h"
#include "common/files/LargestFile.h"
#include "common/files/LinkGuard.h"
#include "common/files/Paths.h"
#include "common/files/ResolvedPath.h"

#include <algorithm>
#include <array>
#include <cerrno>
#include <utility>
#include <vector>

namespace tessarine {

namespace fs = std::filesystem;

namespace {

constexpr fs::perms kReadAndWrite = static_cast<fs::perms>(0666);

template <typename Sink>
Status readInChunks(const fs::path& path, Sink sink) {
    const Result<fs::path> real = pathToOpen("read", path);
    if (!real)
        return real.failure();
    std::error_code error;
    const OpenFile file = openResolved(*real, error);
    if (!file)
        return fileFailure("read", path, error);
    std::array<char, 64 * 1024> chunk;
    while (const std::size_t count = std::fread(chunk.data(), 1, chunk.size(), file.get()))
        sink(std::string_view(chunk.data(), count));
    if (std::ferror(file.get()))
        return fileFailure("read", path, {errno, std::generic_category()});
    return {};
}

Status statusOf(std::string_view verb, const fs::path& path, std::error_code error) {
    return error ? Status(fileFailure(verb, path, error)) : Status();
}

/// Sorted by name, so that a walk fails at the same place every time.
Result<std::vector<fs::path>> entriesOf(const fs::path& folder) {
    std::error_code error;
    std::vector<fs::path> entries = entriesWithin(folder, error);
    if (error)
        return fileFailure("read", folder, error);
    std::ranges::sort(entries);
    return entries;
}

/// A trailing separator would make the system follow a link that the path ends in.
fs::path withoutTrailingSeparator(const fs::path& folder) {
    return folder.has_filename() ? folder : folder.parent_path();
}

Status copyLinkOver(const fs::path& source, const fs::path& target, IfExists ifExists) {
    std::error_code error;
    if (ifExists == IfExists::Skip && entryKind(target) != EntryKind::None)
        return {};
    if (ifExists == IfExists::Replace)
        removeEntry(target, error);
    return statusOf("write", target, copyLink(source, target));
}

Status copyTree(const fs::path& source, const fs::path& target, IfExists ifExists);

Status copyEntry(const fs::path& source, const fs::path& target, IfExists ifExists) {
    const EntryKind kind = entryKind(source);
    if (kind == EntryKind::Link)
        return isLedOutside(source) ? Status() : copyLinkOver(source, target, ifExists);
    if (entryKind(target) == EntryKind::Link) {
        if (ifExists == IfExists::Skip)
            return {};
        std::error_code error = std::make_error_code(std::errc::file_exists);
        if (ifExists == IfExists::Fail || !removeEntry(target, error))
            return fileFailure("write", target, error);
    }
    if (kind == EntryKind::Folder)
        return copyTree(source, target, ifExists);
    if (kind == EntryKind::File && !isDraft(source))
        return copyFile(source, target, ifExists, Durability::Derived);
    return {};
}

Status copyTree(const fs::path& source, const fs::path& target, IfExists ifExists) {
    const auto entries = entriesOf(source);
    if (!entries)
        return entries.failure();
    if (Status made = makeFolder(target); !made)
        return made;
    for (const fs::path& entry : *entries) {
        if (Status copied = copyEntry(entry, target / entry.filename(), ifExists); !copied)
            return copied;
    }
    return {};
}

} // namespace

Result<std::string> readFile(const fs::path& path) {
    std::string bytes;
    std::error_code error;
    if (const auto size = fs::file_size(path, error); !error) {
        if (std::cmp_greater(size, kLargestFile))
            return fileFailure("read", path, std::make_error_code(std::errc::file_too_large));
        bytes.reserve(size);
    }
    if (Status read = readInChunks(path, [&](std::string_view chunk) { bytes += chunk; }); !read)
        return read.failure();
    return bytes;
}

Status writeFile(const fs::path& path, std::string_view bytes, Durability durability) {
    AtomicFile file(path, durability);
    file.write(bytes);
    return file.commit();
}

Status copyFile(const fs::path& source, const fs::path& target, IfExists ifExists, Durability durability) {
    if (ifExists != IfExists::Replace && entryKind(target) != EntryKind::None) {
        if (ifExists == IfExists::Skip)
            return {};
        return fileFailure("write", target, std::make_error_code(std::errc::file_exists));
    }
    AtomicFile file(target, durability);
    if (Status read = readInChunks(source, [&](std::string_view chunk) { file.write(chunk); }); !read)
        return read;
    if (Status written = file.commit(); !written)
        return written;
    std::error_code error;
    if (const fs::file_status status = fs::status(source, error); !error)
        fs::permissions(target, (status.permissions() & kReadAndWrite) | fs::perms::owner_write, error);
    return {};
}

Status makeFolder(const fs::path& folder) {
    if (Status contained = checkLinks("create", folder); !contained)
        return contained;
    std::error_code error;
    fs::create_directories(folder, error);
    return statusOf("create", folder, error);
}

Status copyFolder(const fs::path& source, const fs::path& target, IfExists ifExists) {
    if (statusAt(source).type() == fs::file_type::not_found)
        return {};
    if (isWithinFolder(source, target))
        return Failure{"Cannot copy " + pathToUtf8(source) + " into itself"};
    return copyTree(source, target, ifExists);
}

Status removeFolder(const fs::path& folder) {
    const fs::path path = withoutTrailingSeparator(folder);
    if (path.relative_path().empty())
        return fileFailure("remove", folder, std::make_error_code(std::errc::invalid_argument));
    const Result<HeldFolder> held = HeldFolder::of("remove", path);
    return held ? statusOf("remove", folder, removeTree(held->entry())) : held.failure();
}

Status removeEmptyFolders(const fs::path& folder) {
    if (entryKind(withoutTrailingSeparator(folder)) != EntryKind::Folder)
        return {};
    const auto entries = entriesOf(folder);
    if (!entries)
        return entries.failure();
    for (const fs::path& entry : *entries) {
        if (Status removed = removeEmptyFolders(entry); !removed)
            return removed;
    }
    std::error_code error;
    if (fs::is_empty(folder, error))
        removeEntry(folder, error);
    return statusOf("remove", folder, error);
}

} // namespace tessarine
