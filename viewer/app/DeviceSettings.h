#pragma once

#include "viewer/base/GData.h"
#include "viewer/base/IGColor.h"

namespace tessarine::viewer {

class GameConfig;

/// The device file ("viewer.xml") with the game configuration's overrides: what to play and how.
struct DeviceSettings {
    /// False when the file cannot be read or is no device file.
    bool loadIni(const std::filesystem::path& file, const GameConfig& config, std::vector<std::string>& errors);
    /// The name of the device file that is made for a window size.
    [[nodiscard]] static std::string fileNameFor(int width, int height);

    GDataGroup devices;
    /// The settings of the more-games list; null without any.
    GDataPtr banners;
    std::string projectFile = "project.ridova";
    /// Positions in the lists of screens, layouts and profiles.
    int defaultScreen = 1;
    int defaultLayout = 0;
    /// The game was started for its default screen, so it does not begin where the player left off.
    bool startsOnDefaultScreen = false;
    int deviceId = -1;
    /// Only logged: the desktop keeps no account of video memory.
    int videoMemory = 0;
    /// Pinned objects keep to the layout's edges where it is smaller than the window.
    bool pinsToLayout = true;
    IGColor clearColor = IGColor::fromRgb(0x0000FF);
    bool cut = true;
    bool restoreScreen = true;
    bool progressBar = true;
    bool showNextScreenProgress = true;
    bool mouseOver = false;
    /// Milliseconds and squared pixels.
    int doubleTouchTime = 200;
    int fingerTapDelay = 200;
    int doubleTouchDistance = 400;
    int touchMoveDistance = 400;

private:
    void readGameValues(const GameConfig& config);
    void readDefaults(const GData& defaults);
};

} // namespace tessarine::viewer
