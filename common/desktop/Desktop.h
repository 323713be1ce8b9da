#pragma once

// What programs without Qt ask of the user's desktop.

#include "common/files/Result.h"

namespace tessarine {

/// Starts the program that the user has for an address or a file, and does not wait for it.
Status openWithDesktop(const std::string& target);

/// The locale of the user's messages without its encoding, such as "de_DE" or "C"; empty when none is set.
[[nodiscard]] std::string userLocale();

} // namespace tessarine
