#pragma once

#include "viewer/core/script/Process.h"

namespace tessarine::viewer {

/// What a command leaves behind: a process, or the state to go to now, or nothing.
struct CommandResult {
    std::unique_ptr<Process> process;
    std::string go;
};

/// Whether a command only asks, and leads on as the answer says.
[[nodiscard]] bool isQuestion(const GData& command);

/// Carries out one command of a machine's state. One that is not known is logged.
CommandResult runCommand(GMachine& machine, const GData& command);

} // namespace tessarine::viewer
