#include "common/desktop/Memory.h"

namespace tessarine {

/// The heap of Windows decides that by itself.
void keepFreedMemory(int) {}

} // namespace tessarine
