#include "viewer/platform/system/CrashHandler.h"

#include <atomic>
#include <csignal>
#include <windows.h>

#include <dbghelp.h>

namespace tessarine::viewer {
namespace {

constexpr const wchar_t* kDumpFile = L"viewer_crash.mdmp";

CrashQuestions installedQuestions;
decltype(&MiniDumpWriteDump) crashDumpWriter = nullptr;
std::atomic<bool> answered = false;

bool writeDump(EXCEPTION_POINTERS* exception, CrashDump kind) {
    MINIDUMP_EXCEPTION_INFORMATION information{GetCurrentThreadId(), exception, TRUE};
    // Whatever has the name goes first: writing through a link would reach another file.
    DeleteFileW(kDumpFile);
    const HANDLE file = CreateFileW(kDumpFile, GENERIC_WRITE, 0, nullptr, CREATE_NEW, FILE_ATTRIBUTE_NORMAL, nullptr);
    const bool written = crashDumpWriter && file != INVALID_HANDLE_VALUE &&
                         crashDumpWriter(GetCurrentProcess(), GetCurrentProcessId(), file,
                                         kind == CrashDump::Full ? MiniDumpWithFullMemory : MiniDumpNormal,
                                         &information, nullptr, nullptr);
    CloseHandle(file);
    return written;
}

DWORD WINAPI endAfterPatience(void* code) {
    // A dump of all the memory can take as long again as the answer did.
    do
        Sleep(installedQuestions.patienceSeconds * 1000);
    while (answered.exchange(false));
    return TerminateProcess(GetCurrentProcess(), static_cast<DWORD>(reinterpret_cast<UINT_PTR>(code)));
}

LONG WINAPI onCrash(EXCEPTION_POINTERS* exception) {
    const DWORD code = exception->ExceptionRecord->ExceptionCode;
    if (code == EXCEPTION_BREAKPOINT)
        return EXCEPTION_CONTINUE_SEARCH;
    // A crash inside the box ends the program.
    SetUnhandledExceptionFilter(nullptr);
    CreateThread(nullptr, 0, endAfterPatience, reinterpret_cast<void*>(static_cast<UINT_PTR>(code)), 0, nullptr);
    const CrashDump kind = installedQuestions.askForDump();
    answered = true;
    if (kind != CrashDump::None && !writeDump(exception, kind))
        installedQuestions.reportUnsaved();
    TerminateProcess(GetCurrentProcess(), code);
    return EXCEPTION_EXECUTE_HANDLER;
}

/// The C library ends a program that gives up without an exception.
void onAbort(int) {
    RaiseException(static_cast<DWORD>(STATUS_FATAL_APP_EXIT), EXCEPTION_NONCONTINUABLE, 0, nullptr);
}

} // namespace

void installCrashHandler(CrashQuestions questions) {
    installedQuestions = questions;
    if (const HMODULE library = LoadLibraryExA("dbghelp.dll", nullptr, LOAD_LIBRARY_SEARCH_SYSTEM32)) {
        crashDumpWriter = reinterpret_cast<decltype(crashDumpWriter)>(
            reinterpret_cast<void*>(GetProcAddress(library, "MiniDumpWriteDump")));
    }
    // Kept free, so that the handler can run after the program's stack has overflowed.
    ULONG reserve = 256 * 1024;
    SetThreadStackGuarantee(&reserve);
    SetUnhandledExceptionFilter(onCrash);
    std::signal(SIGABRT, onAbort);
}

} // namespace tessarine::viewer
