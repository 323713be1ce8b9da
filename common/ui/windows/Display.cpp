#include "common/ui/Windows.h"

namespace tessarine {

/// Every session has a desktop.
void allowRunningWithoutDisplay() {}

} // namespace tessarine
