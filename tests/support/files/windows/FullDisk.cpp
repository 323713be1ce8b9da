/*
 * Overwrites the start of NtWriteFile in this process with a jump to a check that refuses writes
 * to disk files beyond a given size. The constructor saves the function's first bytes and keeps a
 * runnable copy of them, through which permitted writes still reach the system; the destructor
 * puts the bytes back. The replacement gets no object from its callers, so the state sits in one
 * global and only one limit can be in force at a time.
 */
#include "tests/support/files/FullDisk.h"

#include <array>
#include <cstring>
#include <windows.h>
#include <winternl.h>

// Windows limits no program's files, so this stands in for the function through which every write goes.

namespace tessarine::test {

namespace {

using WriteFunction = NTSTATUS(NTAPI*)(HANDLE, HANDLE, void*, void*, IO_STATUS_BLOCK*, const void*, ULONG,
                                       LARGE_INTEGER*, ULONG*);
using Code = std::array<unsigned char, 32>;

struct Disk {
    std::uint64_t room = 0;
    FullDisk::Effect effect = FullDisk::Effect::Fail;
    unsigned char* function = nullptr;
    Code original{};
    WriteFunction write = nullptr;
};
Disk disk;

std::uint64_t placeOf(HANDLE file, const LARGE_INTEGER* offset) {
    // Negative ones stand for the current place and for the end of the file.
    LARGE_INTEGER place{};
    // A null offset means the current place too. Moving by zero from FILE_CURRENT changes nothing
    // and only reports where the file stands.
    if (offset && offset->QuadPart >= 0)
        place = *offset;
    else
        SetFilePointerEx(file, place, &place, FILE_CURRENT);
    return static_cast<std::uint64_t>(place.QuadPart);
}

NTSTATUS NTAPI writeWhileThereIsRoom(HANDLE file, HANDLE event, void* routine, void* context, IO_STATUS_BLOCK* status,
                                     const void* bytes, ULONG size, LARGE_INTEGER* offset, ULONG* key) {
    constexpr auto kDiskFull = static_cast<NTSTATUS>(0xC000007F);
    // With room for 100 bytes, 40 bytes at offset 60 end at 100 and pass, while at offset 61 the
    // whole write is refused. Pipes and consoles are not limited.
    if (GetFileType(file) != FILE_TYPE_DISK || placeOf(file, offset) + size <= disk.room)
        return disk.write(file, event, routine, context, status, bytes, size, offset, key);
    if (disk.effect == FullDisk::Effect::Kill)
        TerminateProcess(GetCurrentProcess(), 1);
    return kDiskFull;
}

void replaceFunction(const Code& code) {
    DWORD before = 0;
    VirtualProtect(disk.function, code.size(), PAGE_EXECUTE_READWRITE, &before);
    std::memcpy(disk.function, code.data(), code.size());
    VirtualProtect(disk.function, code.size(), before, &before);
    FlushInstructionCache(GetCurrentProcess(), disk.function, code.size());
}

/// The function only hands its arguments to the system, wherever its few bytes lie.
void findFunction() {
    disk.function = reinterpret_cast<unsigned char*>(GetProcAddress(GetModuleHandleW(L"ntdll.dll"), "NtWriteFile"));
    std::memcpy(disk.original.data(), disk.function, disk.original.size());
    void* const copy = VirtualAlloc(nullptr, sizeof(Code), MEM_COMMIT | MEM_RESERVE, PAGE_EXECUTE_READWRITE);
    std::memcpy(copy, disk.original.data(), disk.original.size());
    disk.write = reinterpret_cast<WriteFunction>(copy);
}

} // namespace

FullDisk::FullDisk(std::uint64_t bytes, Effect effect) {
    // Done once, before the first jump is written, so that the saved bytes are the system's own.
    if (!disk.function)
        findFunction();
    disk.room = bytes;
    disk.effect = effect;
    // mov rax, address; jmp rax
    Code jump = disk.original;
    const auto address = reinterpret_cast<std::uintptr_t>(&writeWhileThereIsRoom);
    // The jump takes 2 + 8 + 2 = 12 bytes; the other 20 stay as they were saved.
    jump[0] = 0x48;
    jump[1] = 0xB8;
    std::memcpy(&jump[2], &address, sizeof(address));
    jump[10] = 0xFF;
    jump[11] = 0xE0;
    replaceFunction(jump);
}

FullDisk::~FullDisk() {
    replaceFunction(disk.original);
}

} // namespace tessarine::test
