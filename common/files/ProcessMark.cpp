#include "common/files/ProcessMark.h"

#include "common/files/Files.h"
#include "common/files/Paths.h"

#include <array>
#include <cerrno>
#include <charconv>

#ifdef _WIN32
#include <process.h>
#include <windows.h>
#else
#include <csignal>
#include <unistd.h>
#endif

namespace tessarine {

namespace {

#ifdef _WIN32

std::string machineIdentity() {
    const char* name = std::getenv("COMPUTERNAME");
    return name ? name : "";
}

#else

/// Two machines that share a folder may well have the same name.
std::string machineIdentity() {
    std::array<char, 256> name{};
    gethostname(name.data(), name.size() - 1);
    return name.data() + readFile("/etc/machine-id").valueOr({});
}

#endif

const std::string& machinePrefix() {
    static const std::string prefix = std::to_string(std::hash<std::string>()(machineIdentity())) + '-';
    return prefix;
}

/// The original must still be there: a folder may also have been moved under its user's hands.
bool isCopy(const std::filesystem::path& marker, const std::string& text) {
    const std::size_t line = text.find('\n');
    if (line == std::string::npos || !text.starts_with(machinePrefix()))
        return false;
    const std::filesystem::path original = pathFromUtf8(std::string_view(text).substr(line + 1));
    std::error_code missing;
    const bool same = std::filesystem::equivalent(marker, original, missing);
    return !missing && !same && readFile(original).valueOr({}) == text;
}

} // namespace

bool hasProcessEnded(std::int64_t process) {
#ifdef _WIN32
    const HANDLE handle = OpenProcess(SYNCHRONIZE, FALSE, static_cast<DWORD>(process));
    if (!handle)
        return GetLastError() == ERROR_INVALID_PARAMETER;
    const bool ended = WaitForSingleObject(handle, 0) == WAIT_OBJECT_0;
    CloseHandle(handle);
    return ended;
#else
    if (kill(static_cast<pid_t>(process), 0) != 0)
        return errno == ESRCH;
    const std::string status = readFile("/proc/" + std::to_string(process) + "/status").valueOr({});
    return status.find("\nState:\tZ") != std::string::npos;
#endif
}

std::string processMark() {
    return machinePrefix() + std::to_string(getpid());
}

bool isMarkOfEndedProcess(std::string_view text) {
    if (!text.starts_with(machinePrefix()))
        return false;
    int process = 0;
    std::from_chars(text.data() + machinePrefix().size(), text.data() + text.size(), process);
    return process > 0 && hasProcessEnded(process);
}

std::string markerText(const std::filesystem::path& marker) {
    std::error_code ignored;
    return processMark() + '\n' + pathToUtf8(std::filesystem::absolute(marker, ignored));
}

bool isMarkerHeld(const std::filesystem::path& marker) {
    std::error_code ignored;
    if (!std::filesystem::exists(marker, ignored))
        return false;
    const std::string text = readFile(marker).valueOr({});
    return !isMarkOfEndedProcess(text) && !isCopy(marker, text);
}

} // namespace tessarine
