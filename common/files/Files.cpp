/*
 * Reads, writes, copies and removes files and whole trees, and returns failures as values that
 * callers pass on. New file contents go through AtomicFile, while links and folders are made and
 * removed through a HeldFolder, which refuses a parent folder that links lead out of bounds. A
 * tree is copied by copyTree and copyEntry calling each other, and what was copied before a
 * failure stays.
 */
#include "common/files/Files.h"

#include "common/files/Drafts.h"
#include "common/files/Entries.h"
#include "common/files/LargestFile.h"
#include "common/files/LinkGuard.h"
#include "common/files/Names.h"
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

// As a mask this drops the execute bits and keeps those for reading and writing.
constexpr fs::perms kReadAndWrite = static_cast<fs::perms>(0666);

// The sink must use or copy its view before it returns, as the next read overwrites the same
// chunk.
template <typename Sink>
Status readInChunks(std::FILE* file, const fs::path& path, Sink sink) {
    std::array<char, 64 * 1024> chunk;
    while (const std::size_t count = std::fread(chunk.data(), 1, chunk.size(), file))
        sink(std::string_view(chunk.data(), count));
    // A count of 0 means the end of the file or an error, and only ferror tells them apart.
    if (std::ferror(file))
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
    // "a/b/" has no file name, and its parent path is "a/b".
    return folder.has_filename() ? folder : folder.parent_path();
}

Status copyLinkOver(const fs::path& source, const fs::path& target, IfExists ifExists) {
    const Result<HeldFolder> held = HeldFolder::of("write", target);
    if (!held)
        return held.failure();
    std::error_code error;
    if (ifExists == IfExists::Skip && entryKind(held->entry()) != EntryKind::None)
        return {};
    // Under Fail nothing is removed, and an existing target is left for copyLink to deal with.
    if (ifExists == IfExists::Replace)
        removeEntry(held->entry(), error);
    return statusOf("write", target, copyLink(source, held->entry()));
}

Status copyTree(const fs::path& source, const fs::path& target, IfExists ifExists);

Status copyEntry(const fs::path& source, const fs::path& target, IfExists ifExists) {
    if (isVersionControl(pathToUtf8(source.filename())))
        return {};
    const EntryKind kind = entryKind(source);
    // Links are dealt with before folders and files, so the walk never descends through one.
    if (kind == EntryKind::Link)
        return isLedOutside(source) ? Status() : copyLinkOver(source, target, ifExists);
    // If a link to a folder stayed here, makeFolder would accept it as the folder, and the copies
    // would land where it leads.
    if (entryKind(target) == EntryKind::Link) {
        if (ifExists == IfExists::Skip)
            return {};
        if (ifExists == IfExists::Fail || !removeEntry(target))
            return fileFailure("write", target, std::make_error_code(std::errc::file_exists));
    }
    if (kind == EntryKind::Folder)
        return copyTree(source, target, ifExists);
    // Drafts and entries of other kinds are passed over without a failure.
    if (kind == EntryKind::File && !isDraft(source))
        return copyFile(source, target, ifExists, Durability::Derived);
    return {};
}

Status copyTree(const fs::path& source, const fs::path& target, IfExists ifExists) {
    // The source is listed before the target is made, so an unreadable source leaves no empty
    // folder behind.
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
    const Result<OpenFile> file = openToRead("read", path);
    if (!file)
        return file.failure();
    const std::uint64_t size = sizeOfOpen(file->get());
    // Checked before the reserve below, which would otherwise ask for memory of any size that the
    // file claims.
    if (std::cmp_greater(size, kLargestFile))
        return fileFailure("read", path, std::make_error_code(std::errc::file_too_large));
    std::string bytes;
    bytes.reserve(size);
    if (Status read = readInChunks(file->get(), path, [&](std::string_view chunk) { bytes += chunk; }); !read)
        return read.failure();
    return bytes;
}

Status writeFile(const fs::path& path, std::string_view bytes, Durability durability) {
    AtomicFile file(path, durability);
    // The result needs no check here, because commit reports a failed write.
    file.write(bytes);
    return file.commit();
}

Status copyFile(const fs::path& source, const fs::path& target, IfExists ifExists, Durability durability) {
    // entryKind follows no link, so even a link that leads nowhere counts as a target that is
    // there.
    if (ifExists != IfExists::Replace && entryKind(target) != EntryKind::None) {
        if (ifExists == IfExists::Skip)
            return {};
        return fileFailure("write", target, std::make_error_code(std::errc::file_exists));
    }
    const Result<OpenFile> from = openToRead("read", source);
    if (!from)
        return from.failure();
    AtomicFile to(target, durability);
    // The sink cannot report a failed write, so that comes out at commit. If reading fails, the
    // destructor of the uncommitted file drops the draft and the old target stays.
    if (Status read = readInChunks(from->get(), source, [&](std::string_view chunk) { to.write(chunk); }); !read)
        return read;
    if (Status written = to.commit(); !written)
        return written;
    const fs::perms access = statusAt(source).permissions();
    // This must follow commit, since AtomicFile gives the new file the permissions of the one it
    // replaces. A source with 0555 gives 0444 after the mask and 0644 with the owner's write bit.
    // A failure to set them does not fail the copy.
    if (const Result<HeldFolder> held = HeldFolder::of("write", target); held && access != fs::perms::unknown)
        setAccess(held->entry(), (access & kReadAndWrite) | fs::perms::owner_write);
    return {};
}

Status makeFolder(const fs::path& folder) {
    const fs::path path = withoutTrailingSeparator(folder);
    // Comes before the test for a folder, which follows links and would accept one that leads
    // outside.
    if (Status contained = checkLinks("create", path); !contained)
        return contained;
    if (fs::is_directory(statusAt(path)))
        return {};
    const fs::path parent = path.parent_path();
    // The recursion ends at a folder that exists, at an empty parent or at the root, which is its
    // own parent. For "a/b/c" with only "a" there, "b" is made first and then "c".
    if (Status made = parent.empty() || parent == path ? Status() : makeFolder(parent); !made)
        return made;
    const Result<HeldFolder> held = HeldFolder::of("create", path);
    if (!held)
        return held.failure();
    return statusOf("create", folder, addFolder(held->entry()));
}

Status copyFolder(const fs::path& source, const fs::path& target, IfExists ifExists) {
    if (statusAt(source).type() == fs::file_type::not_found)
        return {};
    // A target inside the source could turn up among the entries still to be copied, and the copy
    // would go on into itself.
    if (isWithinFolder(source, target))
        return Failure{"Cannot copy " + pathToUtf8(source) + " into itself"};
    return copyTree(source, target, ifExists);
}

Status removeFolder(const fs::path& folder) {
    const fs::path path = withoutTrailingSeparator(folder);
    // Refuses an empty path and a bare root such as "/", neither of which has a relative part.
    if (path.relative_path().empty())
        return fileFailure("remove", folder, std::make_error_code(std::errc::invalid_argument));
    const Result<HeldFolder> held = HeldFolder::of("remove", path);
    return held ? statusOf("remove", folder, removeTree(held->entry())) : held.failure();
}

Status removeEmptyFolders(const fs::path& folder) {
    const fs::path path = withoutTrailingSeparator(folder);
    // Files and links end the recursion here and stay, and so keep the folders above them.
    if (entryKind(path) != EntryKind::Folder)
        return {};
    const auto entries = entriesOf(path);
    if (!entries)
        return entries.failure();
    // Sub-folders go first, so that a folder which held only empty ones is itself empty when it is
    // listed again below.
    for (const fs::path& entry : *entries) {
        if (Status removed = removeEmptyFolders(entry); !removed)
            return removed;
    }
    const Result<HeldFolder> held = HeldFolder::of("remove", path);
    if (!held)
        return held.failure();
    std::error_code error;
    // A listing that failed may look empty too, so the folder is removed only when there was no
    // error.
    if (entriesWithin(held->entry(), error).empty() && !error)
        removeEntry(held->entry(), error);
    return statusOf("remove", folder, error);
}

} // namespace tessarine
