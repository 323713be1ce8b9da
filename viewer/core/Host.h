#pragma once

#include <filesystem>
#include <string>

namespace tessarine::viewer {

/// What the engine asks of the program and the computer it runs on.
class Host {
public:
    virtual ~Host() = default;
    /// Where the player's files live. It exists when this returns.
    [[nodiscard]] virtual std::filesystem::path userFolder() = 0;
    virtual void openUrl(const std::string& url) = 0;
    /// Ends the program after the current frame, as the window's close button does.
    virtual void quit(int exitCode) = 0;
    /// The system's pointer, which is hidden while the game draws its own.
    virtual void setCursorVisible(bool visible) = 0;
    /// Two letters, as the texts name their languages.
    [[nodiscard]] virtual std::string deviceLanguage() = 0;
    [[nodiscard]] virtual std::string deviceOs() = 0;
    [[nodiscard]] virtual std::string deviceModel() = 0;
    /// Whether the network can be reached. A desktop finds out by trying.
    [[nodiscard]] virtual bool isOnline() { return true; }
    /// How often the game was started, on a platform that counts it.
    [[nodiscard]] virtual int launchCount() { return 0; }
};

} // namespace tessarine::viewer
