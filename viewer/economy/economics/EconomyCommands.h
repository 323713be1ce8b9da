#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer::economy {

class Economy;

/// The states of the economy's scene object. Each is a command that takes its arguments from the parameters.
[[nodiscard]] StateNames commandNames();
/// A code that names no command does nothing.
void runCommand(Economy& economy, int code);

} // namespace tessarine::viewer::economy
