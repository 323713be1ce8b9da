#include "plugin/Unloading.h"

namespace tessarine::plugin {

/// The threads end with the library.
void prepareForUnloading() {}

} // namespace tessarine::plugin
