#pragma once

#include "viewer/media/GameConfig.h"

#include <filesystem>
#include <string>

// What the Viewer asks of the operating system.

namespace tessarine::viewer {

/// "<application data>/<Publisher>/<AppTitle>", made when it is missing; "." for a user without a home.
[[nodiscard]] std::filesystem::path getUserDataFolder(const GameConfig& config);
/// A folder of this user for locks and sockets.
[[nodiscard]] std::filesystem::path runtimeFolder();
/// The user's language as the texts name it; "en" for those that games are not translated into.
[[nodiscard]] std::string getDeviceLanguage();
/// Whether the desktop would only show `url`. Of this machine's files that goes for web pages: another could be a
/// program that came with the game.
[[nodiscard]] bool isPage(const std::string& url);
/// Hands a web address or a page to the desktop.
void openUrl(const std::string& url);

} // namespace tessarine::viewer
