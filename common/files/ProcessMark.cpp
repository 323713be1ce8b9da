#include "common/files/ProcessMark.h"

#include "common/files/Files.h"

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

bool hasEnded(int process) {
    const HANDLE handle = OpenProcess(SYNCHRONIZE, FALSE, process);
    if (!handle)
        return GetLastError() == ERROR_INVALID_PARAMETER;
    const bool ended = WaitForSingleObject(handle, 0) == WAIT_OBJECT_0;
    CloseHandle(handle);
    return ended;
}

#else

/// Two machines that share a folder may well have the same name.
std::string machineIdentity() {
    std::array<char, 256> name{};
    gethostname(name.data(), name.size() - 1);
    return name.data() + readFile("/etc/machine-id").valueOr({});
}

bool hasEnded(int process) {
    return kill(process, 0) != 0 && errno == ESRCH;
}

#endif

const std::string& machinePrefix() {
    static const std::string prefix = std::to_string(std::hash<std::string>()(machineIdentity())) + '-';
    return prefix;
}

} // namespace

std::string processMark() {
    return machinePrefix() + std::to_string(getpid());
}

bool isMarkOfEndedProcess(std::string_view text) {
    if (!text.starts_with(machinePrefix()))
        return false;
    int process = 0;
    std::from_chars(text.data() + machinePrefix().size(), text.data() + text.size(), process);
    return process > 0 && hasEnded(process);
}

bool isMarkerHeld(const std::filesystem::path& marker) {
    std::error_code ignored;
    return std::filesystem::exists(marker, ignored) && !isMarkOfEndedProcess(readFile(marker).valueOr({}));
}

} // namespace tessarine
