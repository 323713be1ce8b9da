#include "common/link/Foreground.h"

namespace tessarine {

/// The desktop decides that.
void letOthersComeToFront() {}

} // namespace tessarine
