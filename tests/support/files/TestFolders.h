#pragma once

#include <filesystem>

namespace tessarine::test {

/// The root of the repository.
[[nodiscard]] std::filesystem::path sourceFolder();
/// The built portable folder, with the programs and system/. Tests only read it.
[[nodiscard]] std::filesystem::path binFolder();

/// Cuts this process off from the user's display, sound card, settings and data for the rest of its life.
void isolateProcess();

} // namespace tessarine::test
