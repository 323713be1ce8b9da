#include "common/desktop/Console.h"

namespace tessarine {

/// Every program has it.
void useStartersConsole() {}

void tellDebugger(const std::string&) {}

} // namespace tessarine
