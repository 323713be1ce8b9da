#include "common/files/OtherComputers.h"

#include "common/files/Entries.h"
#include "common/files/Paths.h"
#include "common/files/windows/LinkTarget.h"

#include <algorithm>
#include <array>
#include <windows.h>

namespace tessarine {

namespace fs = std::filesystem;

namespace {

/// In capitals; empty for this one. A device counts as a computer of its own.
std::string computerOf(const fs::path& path) {
    std::string text = pathToUtf8(comparablePath(path));
    if (text.starts_with(R"(/??/)"))
        text.replace(0, 2, "//");
    if (!text.starts_with("//"))
        return {};
    for (const std::string_view prefix : {"//?/UNC/", "//./UNC/"}) {
        if (text.starts_with(prefix))
            text.erase(0, prefix.size());
    }
    text.erase(0, text.find_first_not_of('/'));
    // What is added to such a path will name one.
    if (text.empty())
        return "?";
    std::size_t end = text.find('/');
    if (end == 1 && (text.front() == '?' || text.front() == '.'))
        end = text.find('/', end + 1);
    return text.substr(0, end);
}

/// Whether the user logs in there anyway.
bool hasDriveOn(const std::string& computer) {
    for (char letter = 'A'; letter <= 'Z'; ++letter) {
        // Such as "\Device\LanmanRedirector\;Z:0000000000012345\server\share".
        const std::string drive{letter, ':'};
        std::array<wchar_t, 1024> target{};
        QueryDosDeviceW(pathFromUtf8(drive).c_str(), target.data(), static_cast<DWORD>(target.size()));
        const std::string text = pathToUtf8(comparablePath(target.data()));
        const std::size_t start = text.find('/', std::min(text.find(';' + drive), text.size()));
        if (start != std::string::npos && text.substr(start + 1).starts_with(computer + '/'))
            return true;
    }
    return false;
}

/// How much of `path` is the same as in `home`, in whole names.
std::size_t sharedLength(const std::wstring& home, const std::wstring& path) {
    const auto endsAt = [](const std::wstring& text, std::size_t at) { return at == text.size() || text[at] == L'\\'; };
    auto same = static_cast<std::size_t>(std::ranges::mismatch(home, path).in1 - home.begin());
    while (same > 0 && !(endsAt(home, same) && endsAt(path, same)))
        --same;
    return same;
}

/// `links` says how many more may lead from one to the next.
bool staysOnComputer(const fs::path& home, const fs::path& path, const TargetOfLink& targetOf, int links) {
    const std::string computer = computerOf(path);
    if (!computer.empty() && computer != computerOf(home) && computer != computerOf(resolvedPath(home)) &&
        !hasDriveOn(computer))
        return false;
    // Links above what the project can name are the user's own.
    const std::wstring whole = absolutePath(path).native();
    const fs::path base = absolutePath(home.empty() ? "." : home);
    const std::size_t shared = sharedLength(comparablePath(base).native(), comparablePath(whole).native());
    for (std::size_t end = shared; end < whole.size();) {
        end = std::min(whole.find(L'\\', end + 1), whole.size());
        const fs::path entry = whole.substr(0, end);
        const fs::path target = targetOf(entry);
        if (target.empty())
            continue;
        // The standard library takes a path such as "\\server\art" for one of this disk.
        const fs::path start = computerOf(target).empty() ? entry.parent_path() / target : target;
        return links > 0 && staysOnComputer(home, start.native() + whole.substr(end), targetOf, links - 1);
    }
    return true;
}

} // namespace

bool staysOnComputer(const fs::path& home, const fs::path& path, const TargetOfLink& targetOf) {
    constexpr int kMostLinks = 63;
    return staysOnComputer(home, path, targetOf, kMostLinks);
}

Status checkComputer(const fs::path& home, const fs::path& path) {
    if (staysOnComputer(home, path, [](const fs::path& entry) { return targetIn(linkData(entry)); }))
        return {};
    return Failure{"Cannot open " + pathToUtf8(path) +
                   ": it lies on another computer than the project, to which Windows would log you in. If you trust "
                   "that computer, give one of its folders a drive letter."};
}

} // namespace tessarine
