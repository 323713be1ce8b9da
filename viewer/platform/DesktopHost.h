#pragma once

#include "viewer/core/Host.h"
#include "viewer/platform/system/Desktop.h"
#include "viewer/platform/window/OWindow.h"

namespace tessarine::viewer {

/// Answers the engine from the desktop and the window.
class DesktopHost final : public Host {
public:
    /// `game` is the folder that the game lies in.
    DesktopHost(OWindow& window, const GameConfig& config, std::filesystem::path game)
        : m_window(window), m_config(config), m_game(std::move(game)) {}

    std::filesystem::path userFolder() override { return getUserDataFolder(m_config); }
    void openUrl(const std::string& url) override { viewer::openUrl(url, {m_game, userFolder()}); }
    void quit(int exitCode) override { m_window.quit(exitCode); }
    void setCursorVisible(bool visible) override { m_window.setCursorVisible(visible); }
    std::string deviceLanguage() override { return getDeviceLanguage(); }
    /// The name under which games and their servers know every desktop.
    std::string deviceOs() override { return "WindowsA"; }
    std::string deviceModel() override { return "PC"; }

private:
    OWindow& m_window;
    const GameConfig& m_config;
    std::filesystem::path m_game;
};

} // namespace tessarine::viewer
