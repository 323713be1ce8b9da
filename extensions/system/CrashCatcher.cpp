#include "extensions/system/CrashCatcher.h"

#include <algorithm>
#include <atomic>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <poll.h>
#include <pthread.h>
#include <semaphore.h>
#include <unistd.h>

namespace tessarine::extensions {

namespace {

constexpr int kSignals[] = {SIGABRT, SIGBUS, SIGFPE, SIGILL, SIGSEGV, SIGTRAP};
/// The crashed thread may hold a lock that the report needs.
constexpr int kLongestReportSeconds = 5;

struct sigaction formerActions[std::size(kSignals)];
alignas(std::max_align_t) char handlerStack[64 * 1024];
std::atomic<pthread_t> watchedThread;
CrashReporter report = nullptr;

sem_t crashed;
siginfo_t crashSignal;
Stack crashStack;

void* awaitCrash(void*) {
    while (sem_wait(&crashed) != 0) {
    }
    char text[128];
    std::snprintf(text, sizeof text, "signal %d (%s) at address %p", crashSignal.si_signo,
                  strsignal(crashSignal.si_signo), crashSignal.si_code > 0 ? crashSignal.si_addr : nullptr);
    report(text, crashStack);
    std::fflush(nullptr);
    _exit(EXIT_FAILURE);
}

void passOn(int signal, siginfo_t* info, void* context) {
    const struct sigaction& former = formerActions[std::ranges::find(kSignals, signal) - kSignals];
    if ((former.sa_flags & SA_SIGINFO) != 0) {
        former.sa_sigaction(signal, info, context);
    } else if (former.sa_handler == SIG_DFL) {
        sigaction(signal, &former, nullptr);
        raise(signal);
    } else if (former.sa_handler != SIG_IGN) {
        former.sa_handler(signal);
    }
}

void onSignal(int signal, siginfo_t* info, void* context) {
    if (pthread_equal(pthread_self(), watchedThread) == 0)
        return passOn(signal, info, context);
    crashSignal = *info;
    crashStack = currentStack();
    sem_post(&crashed);
    for (int second = 0; second < kLongestReportSeconds; ++second)
        poll(nullptr, 0, 1000);
    _exit(EXIT_FAILURE);
}

bool install() {
    // The first unwinding loads what it needs, which a handler must not.
    static_cast<void>(currentStack());
    pthread_t reporter;
    if (sem_init(&crashed, 0, 0) != 0 || pthread_create(&reporter, nullptr, awaitCrash, nullptr) != 0)
        return false;
    pthread_detach(reporter);

    struct sigaction action {};
    action.sa_sigaction = onSignal;
    action.sa_flags = SA_SIGINFO | SA_ONSTACK;
    for (std::size_t index = 0; index < std::size(kSignals); ++index)
        sigaction(kSignals[index], &action, &formerActions[index]);
    return true;
}

} // namespace

bool catchCrashesOfThisThread(CrashReporter reporter) {
    // A stack of its own lets the handler run when the thread's has overflowed.
    const stack_t stack{.ss_sp = handlerStack, .ss_size = sizeof handlerStack};
    if (sigaltstack(&stack, nullptr) != 0)
        return false;
    watchedThread = pthread_self();
    report = reporter;
    static bool installed = false;
    return installed || (installed = install());
}

} // namespace tessarine::extensions
