#pragma once

#include <csignal>
#include <sys/resource.h>

namespace tessarine::test {

/// While it lives, this process cannot write a file past `bytes`, as if the disk ran full there.
class FullDisk {
public:
    explicit FullDisk(rlim_t bytes = 0) : m_oldHandler(std::signal(SIGXFSZ, SIG_IGN)) {
        getrlimit(RLIMIT_FSIZE, &m_oldLimit);
        const rlimit limit{bytes, m_oldLimit.rlim_max};
        setrlimit(RLIMIT_FSIZE, &limit);
    }
    ~FullDisk() {
        setrlimit(RLIMIT_FSIZE, &m_oldLimit);
        std::signal(SIGXFSZ, m_oldHandler);
    }
    FullDisk(const FullDisk&) = delete;
    FullDisk& operator=(const FullDisk&) = delete;

private:
    void (*m_oldHandler)(int);
    rlimit m_oldLimit{};
};

} // namespace tessarine::test
