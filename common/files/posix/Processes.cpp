/*
 * Identifies this machine and its processes, by system calls and by the text files under /proc. A
 * process number can be used again, so the start time helps to tell two holders of one number
 * apart.
 */
#include "common/files/Processes.h"

#include "common/files/Files.h"

#include <array>
#include <cerrno>
#include <charconv>
#include <csignal>
#include <unistd.h>

namespace tessarine {

std::string machineName() {
    // The last byte stays zero, so even a name that is cut off ends.
    std::array<char, 256> name{};
    gethostname(name.data(), name.size() - 1);
    return name.data();
}

std::string machineIdentity() {
    return machineName() + readFile("/etc/machine-id").valueOr({});
}

bool hasProcessEnded(std::int64_t process) {
    // Signal 0 only asks. An error such as `EPERM` still means that the process exists.
    if (kill(static_cast<pid_t>(process), 0) != 0)
        return errno == ESRCH;
    const std::string status = readFile("/proc/" + std::to_string(process) + "/status").valueOr({});
    // A zombie still has its number but runs no more, so it counts as ended.
    return status.find("\nState:\tZ") != std::string::npos;
}

std::int64_t ownProcess() {
    return getpid();
}

std::uint64_t startOfProcess(std::int64_t process) {
    const std::string status = readFile("/proc/" + std::to_string(process) + "/stat").valueOr({});
    // The second field is the program's name, which may hold anything.
    constexpr int kStartAfterName = 20;
    // From the last bracket, the first space leads to field 3 and the twentieth to field 22, the
    // start time. Unreadable text gives 0.
    std::size_t place = status.rfind(')');
    for (int field = 0; field < kStartAfterName && place != std::string::npos; ++field)
        place = status.find(' ', place + 1);
    std::uint64_t start = 0;
    if (place != std::string::npos)
        std::from_chars(status.data() + place + 1, status.data() + status.size(), start);
    return start;
}

} // namespace tessarine
