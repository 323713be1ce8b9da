/*
 * Sets the process's soft limit on file size, so that the kernel refuses to write beyond it, and
 * raises it again on destruction.
 */
#include "tests/support/files/FullDisk.h"

#include <algorithm>
#include <csignal>
#include <sys/resource.h>

namespace tessarine::test {

namespace {

void limitFiles(rlim_t bytes) {
    rlimit limit{};
    getrlimit(RLIMIT_FSIZE, &limit);
    limit.rlim_cur = std::min(bytes, limit.rlim_max);
    setrlimit(RLIMIT_FSIZE, &limit);
}

} // namespace

FullDisk::FullDisk(std::uint64_t bytes, Effect effect) {
    // SIGXFSZ would end the process by default; when it is ignored, the write fails with EFBIG
    // instead.
    std::signal(
        SIGXFSZ, effect == Effect::Fail ? SIG_IGN : [](int) { std::raise(SIGKILL); });
    limitFiles(bytes);
}

FullDisk::~FullDisk() {
    limitFiles(RLIM_INFINITY);
    std::signal(SIGXFSZ, SIG_DFL);
}

} // namespace tessarine::test
