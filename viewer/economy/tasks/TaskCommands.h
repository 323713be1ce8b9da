#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer::economy {

class Tasks;

/// The states of the task organizer. Each is a command that takes its arguments from the parameters.
[[nodiscard]] StateNames taskCommandNames();
/// A code that names no command does nothing.
void runTaskCommand(Tasks& tasks, int code);

} // namespace tessarine::viewer::economy
