#pragma once

#include <filesystem>
#include <system_error>

namespace tessarine {

/// Renames a file to a name that must be free: fails with `std::errc::file_exists` when anything has it. Of several
/// programs only one succeeds.
std::error_code takeName(const std::filesystem::path& source, const std::filesystem::path& target);

} // namespace tessarine
