#include "common/desktop/Console.h"

namespace tessarine {

/// Every program has it.
void useStartersConsole() {}

} // namespace tessarine
