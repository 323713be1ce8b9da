#include "common/files/LinkGuard.h"

#include "common/files/Entries.h"
#include "common/files/Paths.h"

#include <algorithm>
#include <mutex>
#include <vector>

namespace tessarine {

namespace fs = std::filesystem;

namespace {

fs::path plainPath(const fs::path& path) {
    std::error_code ignored;
    const fs::path plain = comparablePath(fs::absolute(path, ignored).lexically_normal());
    return plain.has_filename() ? plain : plain.parent_path();
}

/// Goes by the names alone.
bool isBelow(const fs::path& folder, const fs::path& path) {
    return std::ranges::mismatch(folder, path).in1 == folder.end();
}

/// Quicker than to resolve every path, since most have no links.
bool passesLink(const fs::path& folder, const fs::path& path) {
    if (std::ranges::count(path, "..") > 0)
        return true;
    fs::path at = folder;
    return std::ranges::any_of(plainPath(path).lexically_relative(folder),
                               [&](const fs::path& name) { return entryKind(at /= name) == EntryKind::Link; });
}

/// The folders are kept under each name that they go by.
class ConfinedFolders {
public:
    void add(const fs::path& folder) {
        const std::scoped_lock lock(m_mutex);
        for (const fs::path& name : {plainPath(folder), plainPath(resolvedPath(folder))}) {
            if (std::ranges::count(m_folders, name) == 0)
                m_folders.push_back(name);
        }
    }

    /// The innermost of those that hold `path`; else empty.
    [[nodiscard]] fs::path holderOf(const fs::path& path) {
        const std::scoped_lock lock(m_mutex);
        if (m_folders.empty())
            return {};
        fs::path holder;
        const fs::path plain = plainPath(path);
        for (const fs::path& folder : m_folders) {
            if (folder.native().size() > holder.native().size() && isBelow(folder, plain))
                holder = folder;
        }
        return holder;
    }

private:
    std::mutex m_mutex;
    std::vector<fs::path> m_folders;
};

ConfinedFolders& confinedFolders() {
    // Never destroyed: a window that closes last may still write a file.
    static ConfinedFolders& instance = *new ConfinedFolders;
    return instance;
}

} // namespace

void confineLinks(const fs::path& folder) {
    confinedFolders().add(folder);
}

bool isLedOutside(const fs::path& path) {
    const fs::path folder = confinedFolders().holderOf(path);
    return !folder.empty() && passesLink(folder, path) && !isWithinFolder(folder, path);
}

Status checkLinks(std::string_view verb, const fs::path& path) {
    if (!isLedOutside(path))
        return {};
    return Failure{"Cannot " + std::string(verb) + " " + pathToUtf8(path) + ": a link leads it out of its folder"};
}

void removeLink(const fs::path& path) {
    if (std::error_code ignored; entryKind(path) == EntryKind::Link)
        removeEntry(path, ignored);
}

} // namespace tessarine
