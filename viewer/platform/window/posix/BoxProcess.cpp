/*
 * Has the kernel kill forked children when their parent ends, while the flag is on.
 */
#include "viewer/platform/window/BoxProcess.h"

#include <csignal>
#include <mutex>

#include <pthread.h>
#include <sys/prctl.h>

namespace tessarine::viewer {
namespace {

bool endsWithProgram = false;

} // namespace

const bool kBoxesKeepLines = true;

void endBoxesWithProgram(bool on) {
    static std::once_flag registered;
    // A fork handler can't be taken back, so it is registered once and reads the flag in each new
    // child.
    std::call_once(registered, pthread_atfork, nullptr, nullptr, [] {
        if (endsWithProgram)
            prctl(PR_SET_PDEATHSIG, SIGKILL);
    });
    endsWithProgram = on;
}

} // namespace tessarine::viewer
