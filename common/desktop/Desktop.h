#pragma once

// What programs without Qt ask of the user's desktop.

#include "common/files/Result.h"

#include <filesystem>

namespace tessarine {

/// Starts the program that the user has for an address or for the file of an absolute path, and does not wait for it.
/// What comes from a project goes through Opening.h.
Status openWithDesktop(const std::string& target);

/// Where programs keep what is the user's; empty for a user without a home.
[[nodiscard]] std::filesystem::path applicationData();

/// The locale of the user's messages without its encoding, such as "de_DE" or "C"; empty when none is set.
[[nodiscard]] std::string userLocale();

} // namespace tessarine
