/*
 * Names this machine and tells whether a process is still running and when it started. Windows
 * reuses process numbers, so only the number and the start time together tell one process from a
 * later one.
 */
#include "common/files/Processes.h"

#include "common/files/Paths.h"

#include <array>
#include <windows.h>

namespace tessarine {

namespace {

/// Closed by its owner.
HANDLE openProcess(std::int64_t process) {
    return OpenProcess(SYNCHRONIZE | PROCESS_QUERY_LIMITED_INFORMATION, FALSE, static_cast<DWORD>(process));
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
    // The 64-bit view of the registry gives 32-bit and 64-bit builds the same value.
    RegGetValueA(HKEY_LOCAL_MACHINE, "SOFTWARE\\Microsoft\\Cryptography", "MachineGuid",
                 RRF_RT_REG_SZ | RRF_SUBKEY_WOW6464KEY, nullptr, number.data(), &size);
    return machineName() + number.data();
}

bool hasProcessEnded(std::int64_t process) {
    const HANDLE handle = openProcess(process);
    // This error means that no process has the number; others, such as a denied access, count as
    // still running.
    if (!handle)
        return GetLastError() == ERROR_INVALID_PARAMETER;
    // An ended process can still be opened while someone holds a handle to it, so its state is
    // asked for, without waiting.
    const bool ended = WaitForSingleObject(handle, 0) == WAIT_OBJECT_0;
    CloseHandle(handle);
    return ended;
}

std::int64_t ownProcess() {
    return GetCurrentProcessId();
}

std::uint64_t startOfProcess(std::int64_t process) {
    const HANDLE handle = openProcess(process);
    if (!handle)
        return 0;
    FILETIME start{};
    FILETIME others[3]{};
    GetProcessTimes(handle, &start, &others[0], &others[1], &others[2]);
    CloseHandle(handle);
    return static_cast<std::uint64_t>(start.dwHighDateTime) << 32 | start.dwLowDateTime;
}

} // namespace tessarine
