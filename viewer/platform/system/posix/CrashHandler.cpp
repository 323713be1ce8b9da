#include "viewer/platform/system/CrashHandler.h"

#include <array>
#include <csignal>
#include <string_view>

#include <execinfo.h>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace tessarine::viewer {
namespace {

constexpr const char* kDumpFile = "viewer_crash.mdmp";

CrashQuestions installedQuestions;
volatile std::sig_atomic_t crashSignal = 0;

bool writeAll(int file, std::string_view text) {
    return write(file, text.data(), text.size()) == std::ssize(text);
}

bool appendMemoryMap(int file) {
    const int map = open("/proc/self/maps", O_RDONLY);
    bool written = writeAll(file, "\nMemory map:\n");
    std::array<char, 4096> chunk;
    for (ssize_t count = 0; (count = read(map, chunk.data(), chunk.size())) > 0;)
        written &= writeAll(file, {chunk.data(), static_cast<std::size_t>(count)});
    close(map);
    return written;
}

bool writeDump(int signal, CrashDump kind) {
    // Whatever has the name goes first: writing through a link would reach another file.
    unlink(kDumpFile);
    const int file = open(kDumpFile, O_WRONLY | O_CREAT | O_EXCL, S_IRUSR | S_IWUSR);
    const char number[]{static_cast<char>('0' + signal / 10), static_cast<char>('0' + signal % 10), '\0'};
    bool written = writeAll(file, "Signal ") && writeAll(file, number) && writeAll(file, "\n\nCalls:\n");
    std::array<void*, 128> calls;
    backtrace_symbols_fd(calls.data(), backtrace(calls.data(), calls.size()), file);
    if (kind == CrashDump::Full)
        written &= appendMemoryMap(file);
    return close(file) == 0 && written;
}

void endWithCrashSignal(int) {
    // It is blocked for as long as its own handler runs.
    sigset_t all;
    sigfillset(&all);
    pthread_sigmask(SIG_UNBLOCK, &all, nullptr);
    raise(crashSignal);
}

void onCrash(int signal) {
    crashSignal = signal;
    std::signal(SIGALRM, endWithCrashSignal);
    alarm(installedQuestions.patienceSeconds);
    writeAll(STDERR_FILENO, "The Viewer has crashed.\n");
    const CrashDump kind = installedQuestions.askForDump();
    if (kind != CrashDump::None && !writeDump(signal, kind))
        installedQuestions.reportUnsaved();
    raise(signal);
}

} // namespace

void installCrashHandler(CrashQuestions questions) {
    installedQuestions = questions;
    // The first call loads a library, which a signal handler must not.
    void* caller = nullptr;
    backtrace(&caller, 1);

    // A stack of its own lets the handler run after the program's has overflowed.
    static std::array<char, 512 * 1024> memory;
    const stack_t stack{.ss_sp = memory.data(), .ss_flags = 0, .ss_size = memory.size()};
    sigaltstack(&stack, nullptr);
    struct sigaction action {};
    action.sa_handler = onCrash;
    action.sa_flags = SA_ONSTACK | SA_RESETHAND;
    for (const int signal : {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT})
        sigaction(signal, &action, nullptr);
}

} // namespace tessarine::viewer
