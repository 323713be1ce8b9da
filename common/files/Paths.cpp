/*
 * Keeps the paths that a project names inside its folder. `containedPath` judges the name as text
 * first, and only a path that passes goes to `isLedOutside`, which minds the links.
 * `isWithinFolder` resolves both of its paths before it compares them. Both read the relative path
 * through `staysInside`.
 */
#include "common/files/Paths.h"

#include "common/files/Entries.h"
#include "common/files/LinkGuard.h"

#include <algorithm>

namespace tessarine {

namespace fs = std::filesystem;

namespace {

bool staysInside(const fs::path& relative) {
    // A way out shows as ".." in front, and `lexically_relative` gives an empty path where there
    // is no way at all, as between two drives.
    return !relative.empty() && *relative.begin() != "..";
}

bool isHidden(const fs::path& name) {
    return pathToUtf8(name).starts_with('.');
}

bool startsWithDrive(std::string_view name) {
    return name.size() >= 2 && name[1] == ':' && (name.size() == 2 || name[2] == '/');
}

bool isImpossible(const fs::path& name) {
    // A path may end in a separator.
    return !name.empty() && !canNameEntry(pathToUtf8(name));
}

fs::path resolved(const fs::path& path) {
    return comparablePath(resolvedPath(path));
}

} // namespace

std::optional<fs::path> containedPath(const fs::path& folder, std::string_view name) {
    std::string text(name);
    std::ranges::replace(text, '\\', '/');
    // Needs the separators replaced already: "C:\art" is caught as "C:/art".
    if (text.find('\0') != std::string::npos || startsWithDrive(text))
        return std::nullopt;
    // Normal form brings every way out to the front: "a/../b" passes as "b", but "a/../../b"
    // becomes "../b" and is refused.
    const fs::path relative = pathFromUtf8(text).lexically_normal();
    if (relative.has_root_path() || !staysInside(relative) || relative == "." ||
        std::ranges::any_of(relative, isHidden) || std::ranges::any_of(relative, isImpossible))
        return std::nullopt;
    fs::path path = folder / relative;
    return isLedOutside(path) ? std::nullopt : std::optional(std::move(path));
}

bool isPlainName(std::string_view name) {
    // Without the length, the view would end before the null character.
    constexpr std::string_view kSeparators("/\\\0", 3);
    return !name.empty() && name != "." && name != ".." && name.find_first_of(kSeparators) == std::string_view::npos &&
           canNameEntry(name);
}

bool isWithinFolder(const fs::path& folder, const fs::path& path) {
    return !folder.empty() && !path.empty() && staysInside(resolved(path).lexically_relative(resolved(folder)));
}

Failure fileFailure(std::string_view verb, const fs::path& path, std::error_code error) {
    return {"Cannot " + std::string(verb) + " " + pathToUtf8(path) + ": " + errorText(error)};
}

} // namespace tessarine
