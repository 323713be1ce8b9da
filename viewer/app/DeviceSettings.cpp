/*
 * Fills DeviceSettings from an XML device file and gives the game configuration the last word.
 * loadIni writes the configuration's values over the attributes of the "banners" and "default"
 * elements before those are used, while the "Game" values come straight from the configuration.
 * When it returns false no field has been touched, so the caller can go on to another file.
 */
#include "viewer/app/DeviceSettings.h"

#include "viewer/base/FileExists.h"
#include "viewer/base/Log.h"
#include "viewer/media/GameConfig.h"

#include "common/files/Paths.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

// An empty value counts as not set and leaves the file's attribute alone, so the configuration can
// replace an attribute but not blank it.
void applyOverrides(GData& element, const GameConfig& config, std::string_view section,
                    std::initializer_list<std::string_view> keys) {
    for (const std::string_view key : keys) {
        if (const std::string value = config.getIcfValue(section, key); !value.empty())
            element.setAttr(key, value);
    }
}

} // namespace

// Orientation does not matter: 768x1024 and 1024x768 both give "viewer_1024_768.xml". A larger
// side that equals either side of a listed pair selects that pair, so 640x480 gives
// "viewer_960_640.xml".
std::string DeviceSettings::fileNameFor(int width, int height) {
    const int larger = std::max(width, height);
    for (const auto& [longSide, shortSide] : {std::pair{480, 320}, {960, 640}}) {
        if (larger == longSide || larger == shortSide)
            return formatText("viewer_%d_%d.xml", longSide, shortSide);
    }
    return formatText("viewer_%d_%d.xml", larger, std::min(width, height));
}

bool DeviceSettings::loadIni(const std::filesystem::path& file, const GameConfig& config,
                             std::vector<std::string>& errors) {
    const std::string name = pathToUtf8(file);
    logMessage("\n loadIni: fname = %s \n", name.c_str());
    GData root;
    // A missing file is an ordinary case, as GViewer tries a name made for the window size first.
    // Only a file that exists and still cannot be read is logged as an error.
    if (const LoadResult loaded = root.load(file); !loaded) {
        if (fileExists(file))
            logError("loadIni> cannot read file %s: %s", name.c_str(), loaded.error.c_str());
        return false;
    }
    // Unlike an unreadable file, a wrong root tag goes into the caller's errors, which GViewer
    // shows and which hold up its update.
    if (root.tag() != "viewer") {
        errors.push_back("loadIni> no tag <viewer> in file " + name + " name=" + root.tag());
        return false;
    }
    devices = root.findGroup("dev");
    if (devices.empty())
        logMessage("GViewer::loadIni ERROR: devices not found in file %s!\n", name.c_str());
    if (const GData* element = root.findChild("banners")) {
        // The settings outlive root, which is local to this call, so they keep a copy, and the
        // overrides go into that copy.
        banners = element->copy();
        applyOverrides(*banners, config, "Banners",
                       {"url", "image_url", "file", "def_file", "instal_dir", "game_id", "platform_id", "locale"});
    }
    // Without a "default" element the "Game" values are not read either, and the fields keep what
    // they had.
    if (GData* defaults = root.findChild("default")) {
        applyOverrides(*defaults, config, "Default",
                       {"prj", "video_memory", "color_aabbggrr", "scr", "lay", "dev", "save", "cut"});
        readGameValues(config);
        readDefaults(*defaults);
    }
    flushLog();
    return true;
}

void DeviceSettings::readGameValues(const GameConfig& config) {
    const auto value = [&](std::string_view key, int fallback) {
        return config.getIcfInt("Game", key).value_or(fallback);
    };
    pinsToLayout = value("alignType", 1) == 1;
    mouseOver = value("mouseOver", 0) == 1;
    // Without the key this becomes false, although the field starts out true.
    showNextScreenProgress = value("shNextScrProgress", 0) == 1;
    doubleTouchTime = value("DoubleTouchTime", doubleTouchTime);
    doubleTouchDistance = value("DoubleTouchDistance", doubleTouchDistance);
    touchMoveDistance = value("TouchMoveDistance", touchMoveDistance);
    // Falls back to the double touch time read above, so it has to come after it: with
    // DoubleTouchTime at 300 and no FingerTapDelay, both are 300.
    fingerTapDelay = value("FingerTapDelay", doubleTouchTime);
}

void DeviceSettings::readDefaults(const GData& defaults) {
    // Kept as text because it is logged below as it was written. If it cannot be read as hex, the
    // clear colour stays as it is.
    const std::string color = defaults.getStr("color_aabbggrr", "0xff000000");
    projectFile = withForwardSlashes(defaults.getStr("prj"));
    defaultScreen = defaults.getInt("scr", 1);
    defaultLayout = defaults.getInt("lay");
    deviceId = defaults.getInt("dev", -1);
    videoMemory = defaults.getInt("video_memory");
    cut = defaults.getBool("cut", true);
    restoreScreen = defaults.getBool("save", true);
    // This attribute is not among the overrides in loadIni, so it comes from the device file
    // alone.
    progressBar = defaults.getInt("progressbar", 1) != 0;
    // In spite of its name the value has always been shown as 0xRRGGBB, and projects rely on that.
    clearColor = IGColor::fromArgb(parseHex(color).value_or(clearColor.argb()));
    logMessage("\n  prj = %s", projectFile.c_str());
    logMessage("\n\tcut = %d", cut);
    logMessage("\n\tsave = %d", restoreScreen);
    logMessage("\n\tvideo_memory = %d", videoMemory);
    logMessage("\n\tcolor_aabbggrr = %s", color.c_str());
    logMessage("\n\tscr = %d", defaultScreen);
    logMessage("\n\tlay = %d", defaultLayout);
    logMessage("\n\tdev = %d", deviceId);
}

} // namespace tessarine::viewer
