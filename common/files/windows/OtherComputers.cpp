#include "common/files/OtherComputers.h"

#include "common/files/Entries.h"
#include "common/files/Paths.h"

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

} // namespace

Status checkComputer(const fs::path& home, const fs::path& path) {
    const std::string computer = computerOf(path);
    if (computer.empty() || computer == computerOf(home) || computer == computerOf(resolvedPath(home)) ||
        hasDriveOn(computer))
        return {};
    return Failure{"Cannot open " + pathToUtf8(path) +
                   ": it lies on another computer than the project, to which Windows would log you in. If you trust "
                   "that computer, give one of its folders a drive letter."};
}

} // namespace tessarine
