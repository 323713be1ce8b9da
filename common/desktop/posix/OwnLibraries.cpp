#include "common/desktop/OwnLibraries.h"

namespace tessarine {

/// No library is looked for there.
void useOwnLibrariesOnly() {}

} // namespace tessarine
