#include "common/files/Paths.h"

#include "common/files/LinkGuard.h"

#include <algorithm>

namespace tessarine {

namespace fs = std::filesystem;

namespace {

bool staysInside(const fs::path& relative) {
    return !relative.empty() && *relative.begin() != "..";
}

bool isHidden(const fs::path& name) {
    return pathToUtf8(name).starts_with('.');
}

bool startsWithDrive(std::string_view name) {
    return name.size() >= 2 && name[1] == ':' && (name.size() == 2 || name[2] == '/');
}

fs::path resolved(const fs::path& path) {
    std::error_code error;
    const fs::path absolute = fs::absolute(path, error);
    const fs::path canonical = fs::weakly_canonical(absolute, error);
    return (error ? absolute : canonical).lexically_normal();
}

} // namespace

fs::path pathFromUtf8(std::string_view text) {
#ifdef _WIN32
    return std::u8string(text.begin(), text.end());
#else
    return text;
#endif
}

std::string pathToUtf8(const fs::path& path) {
    const std::u8string text = path.generic_u8string();
    return {text.begin(), text.end()};
}

std::optional<fs::path> containedPath(const fs::path& folder, std::string_view name) {
    std::string text(name);
    std::ranges::replace(text, '\\', '/');
    if (text.find('\0') != std::string::npos || startsWithDrive(text))
        return std::nullopt;
    const fs::path relative = pathFromUtf8(text).lexically_normal();
    if (relative.has_root_path() || !staysInside(relative) || relative == "." ||
        std::ranges::any_of(relative, isHidden))
        return std::nullopt;
    fs::path path = folder / relative;
    return isLedOutside(path) ? std::nullopt : std::optional(std::move(path));
}

bool isPlainName(std::string_view name) {
    constexpr std::string_view kSeparators("/\\\0", 3);
    return !name.empty() && name != "." && name != ".." && name.find_first_of(kSeparators) == std::string_view::npos;
}

bool isWithinFolder(const fs::path& folder, const fs::path& path) {
    return !folder.empty() && !path.empty() && staysInside(resolved(path).lexically_relative(resolved(folder)));
}

Failure fileFailure(std::string_view verb, const fs::path& path, std::error_code error) {
    return {"Cannot " + std::string(verb) + " " + pathToUtf8(path) + ": " + error.message()};
}

} // namespace tessarine
