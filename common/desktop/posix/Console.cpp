#include "common/desktop/Console.h"

namespace tessarine {

/// Every program has it.
void useStartersConsole() {}

/// A shell can start programs that outlive it.
void leaveStartersConsole() {}

void tellDebugger(const std::string&) {}

} // namespace tessarine
