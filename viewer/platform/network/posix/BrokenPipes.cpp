/*
 * Blocks SIGPIPE for the calling thread alone, so that writes there fail with EPIPE.
 */
#include "viewer/platform/network/BrokenPipes.h"

#include <csignal>

namespace tessarine::viewer {

void ignoreBrokenPipes() {
    sigset_t signals;
    sigemptyset(&signals);
    sigaddset(&signals, SIGPIPE);
    pthread_sigmask(SIG_BLOCK, &signals, nullptr);
}

} // namespace tessarine::viewer
