#include "common/files/Processes.h"

#include "common/files/Paths.h"

#include <array>
#include <charconv>
#include <windows.h>

namespace tessarine {

namespace {

/// Closed by its owner.
HANDLE openProcess(std::int64_t process) {
    return OpenProcess(SYNCHRONIZE | PROCESS_QUERY_LIMITED_INFORMATION, FALSE, static_cast<DWORD>(process));
}

std::uint64_t startOf(HANDLE process) {
    FILETIME start{};
    FILETIME others[3]{};
    GetProcessTimes(process, &start, &others[0], &others[1], &others[2]);
    return static_cast<std::uint64_t>(start.dwHighDateTime) << 32 | start.dwLowDateTime;
}

} // namespace

std::string machineName() {
    std::array<wchar_t, 256> name{};
    DWORD size = name.size();
    GetComputerNameW(name.data(), &size);
    return pathToUtf8(name.data());
}

std::string machineIdentity() {
    std::array<char, 256> number{};
    DWORD size = number.size() - 1;
    RegGetValueA(HKEY_LOCAL_MACHINE, "SOFTWARE\\Microsoft\\Cryptography", "MachineGuid",
                 RRF_RT_REG_SZ | RRF_SUBKEY_WOW6464KEY, nullptr, number.data(), &size);
    return machineName() + number.data();
}

bool hasProcessEnded(std::int64_t process) {
    const HANDLE handle = openProcess(process);
    if (!handle)
        return GetLastError() == ERROR_INVALID_PARAMETER;
    const bool ended = WaitForSingleObject(handle, 0) == WAIT_OBJECT_0;
    CloseHandle(handle);
    return ended;
}

// Windows gives the number of an ended process to the next one, so the time of its start goes with it.

std::string processIdentity() {
    return std::to_string(startOf(GetCurrentProcess())) + '-' + std::to_string(GetCurrentProcessId());
}

bool isIdentityOfEndedProcess(std::string_view text) {
    std::uint64_t start = 0;
    std::int64_t process = 0;
    const char* const end = text.data() + text.size();
    const auto [dash, failed] = std::from_chars(text.data(), end, start);
    if (failed != std::errc() || dash == end || *dash != '-' ||
        std::from_chars(dash + 1, end, process).ec != std::errc())
        return false;
    if (hasProcessEnded(process))
        return true;
    const HANDLE handle = openProcess(process);
    if (!handle)
        return false;
    const std::uint64_t startOfNamesake = startOf(handle);
    CloseHandle(handle);
    return startOfNamesake != 0 && startOfNamesake != start;
}

} // namespace tessarine
