#pragma once

#include "viewer/media/DataFolders.h"
#include "viewer/media/GameConfig.h"

#include <filesystem>
#include <string>

// What the Viewer asks of the operating system.

namespace tessarine::viewer {

/// The place of the game's saves, by the names in its configuration.
[[nodiscard]] std::filesystem::path getUserDataFolder(const GameConfig& config);
/// A folder of this user for locks and sockets.
[[nodiscard]] std::filesystem::path runtimeFolder();
/// The user's language as the texts name it; "en" for those that games are not translated into.
[[nodiscard]] std::string getDeviceLanguage();
/// Hands a web address, a mail or a page in one of these folders to the desktop.
void openUrl(const std::string& url, const DataFolders& pageFolders);

} // namespace tessarine::viewer
