#pragma once

#include <filesystem>

namespace tessarine::viewer {

struct Player;

/// Writes the current screen's objects and scripts as a web page and shows it. A page that cannot be written is
/// skipped.
void showViewerInfo(const Player& player, const std::filesystem::path& folder);

} // namespace tessarine::viewer
