/*
 * Starts the desktop's opener as a child process, and reads the user's data folder and locale from
 * the environment.
 */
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
    std::string argument = target;
    char* arguments[]{program.data(), argument.data(), nullptr};
    pid_t child = 0;
    if (const int error = posix_spawnp(&child, program.c_str(), nullptr, nullptr, arguments, environ))
        return Failure{program + ": " + std::strerror(error)};
    // Somebody has to collect the ended child, or it stays a zombie; a thread does, so that the
    // caller need not wait.
    std::thread([child] { waitpid(child, nullptr, 0); }).detach();
    return {};
}

std::filesystem::path applicationData() {
    const auto variable = [](const char* name) {
        const char* value = std::getenv(name);
        return std::filesystem::path(value ? value : "");
    };
    if (std::filesystem::path chosen = variable("XDG_DATA_HOME"); chosen.is_absolute())
        return chosen;
    const std::filesystem::path home = variable("HOME");
    // Without a home the path stays empty rather than relative.
    return home.empty() ? home : home / ".local/share";
}

std::string userLocale() {
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        // An empty variable counts as unset. "de_DE.UTF-8" gives "de_DE".
        if (const char* value = std::getenv(name); value && *value != '\0')
            return {value, std::strcspn(value, ".@")};
    }
    return {};
}

} // namespace tessarine
