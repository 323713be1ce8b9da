#include "common/files/Processes.h"

#include "common/files/Files.h"

#include <array>
#include <cerrno>
#include <charconv>
#include <csignal>
#include <unistd.h>

namespace tessarine {

std::string machineName() {
    std::array<char, 256> name{};
    gethostname(name.data(), name.size() - 1);
    return name.data();
}

std::string machineIdentity() {
    return machineName() + readFile("/etc/machine-id").valueOr({});
}

bool hasProcessEnded(std::int64_t process) {
    if (kill(static_cast<pid_t>(process), 0) != 0)
        return errno == ESRCH;
    const std::string status = readFile("/proc/" + std::to_string(process) + "/status").valueOr({});
    return status.find("\nState:\tZ") != std::string::npos;
}

std::string processIdentity() {
    return std::to_string(getpid());
}

bool isIdentityOfEndedProcess(std::string_view text) {
    int process = 0;
    std::from_chars(text.data(), text.data() + text.size(), process);
    return process > 0 && hasProcessEnded(process);
}

} // namespace tessarine
