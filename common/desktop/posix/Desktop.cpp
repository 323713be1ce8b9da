#include "common/desktop/Desktop.h"

#include <cstdlib>
#include <cstring>
#include <spawn.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace tessarine {

Status openWithDesktop(const std::string& target) {
    std::string program = "xdg-open";
    std::string argument = target.starts_with('-') ? "./" + target : target;
    char* arguments[]{program.data(), argument.data(), nullptr};
    pid_t child = 0;
    if (const int error = posix_spawnp(&child, program.c_str(), nullptr, nullptr, arguments, environ))
        return Failure{program + ": " + std::strerror(error)};
    std::thread([child] { waitpid(child, nullptr, 0); }).detach();
    return {};
}

std::string userLocale() {
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        if (const char* value = std::getenv(name); value && *value != '\0')
            return {value, std::strcspn(value, ".@")};
    }
    return {};
}

} // namespace tessarine
