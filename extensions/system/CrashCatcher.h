#pragma once

#include "extensions/system/Stack.h"

namespace tessarine::extensions {

using CrashReporter = void (*)(const std::string& signal, const Stack& stack);

/// When the calling thread crashes from now on, `reporter` runs on a thread that is still sound and the process ends
/// with status 1. A crash on another thread goes to the handler that was there before. False when it cannot be set up.
[[nodiscard]] bool catchCrashesOfThisThread(CrashReporter reporter);

} // namespace tessarine::extensions
