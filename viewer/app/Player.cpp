/*
 * Keeps the placement in step with the window: applyDeviceProfile picks a profile, computes the
 * placement, and passes it to the fonts, the options and the screen that is loading or shown.
 * alignScreen pins a screen's objects while it is unscaled, and placeScreen then moves it to its
 * place in the window. The rest writes errors and status to the log.
 */
#include "viewer/app/Player.h"

#include "viewer/base/Log.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/media/fonts/IGFontManager.h"
#include "viewer/media/images/IGResImg.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

void logPlacement(const Placement& placed, const GData& profile) {
    for (const auto& [name, value] : {std::pair{"_deviceW", placed.device.x},
                                      {"_deviceH", placed.device.y},
                                      {"_originX", placed.origin.x},
                                      {"_originY", placed.origin.y},
                                      {"_scaleX", placed.scale.x},
                                      {"_scaleY", placed.scale.y}})
        logMessage("\n %s = %.0f", name, value);
    logMessage("\n auto_val = %d", profile.getInt("auto"));
    for (const char* key : {"autoScX", "autoScY", "autoPosX", "autoPosY"})
        logMessage("\n %s = %d", key, profile.getInt(key));
    logMessage("\n");
    flushLog();
}

/// What the fonts are rasterised for.
float textScale(const Placement& placed, const GData& profile) {
    // Only the two axis flags count, the horizontal one first: a window 1600 wide and a layout of
    // 800 give 2. With neither flag the factor is 1, whatever scale the placement has.
    if (profile.getBool("autoScX"))
        return placed.window.x / placed.layout.x;
    return profile.getBool("autoScY") ? placed.window.y / placed.layout.y : 1;
}

} // namespace

void Player::setLayoutSize(GVec2f size) {
    // A size such as (800, 0) is refused as a whole. An accepted one moves nothing until
    // applyDeviceProfile runs.
    if (size.x > 0 && size.y > 0)
        layoutSize = size;
}

void Player::applyDeviceProfile() {
    const GDataGroup& profiles = settings.devices;
    // A device selected in the debug tools goes before the one that suits the window.
    deviceIndex = debug->selectedDevice().value_or(chooseDeviceProfile(profiles, engine.windowSize, settings.deviceId));
    logMessage("\n current dev = %d", deviceIndex);
    const GData blank;
    const bool listed = deviceIndex >= 0 && deviceIndex < std::ssize(profiles);
    const GData& profile = listed ? *profiles[static_cast<std::size_t>(deviceIndex)] : blank;
    // An empty list leaves the layout unscaled at the origin. An index outside a filled list uses
    // the blank profile instead.
    placement = placeLayout(profiles.empty() ? nullptr : &profile, engine.windowSize, layoutSize);
    engine.layoutScale = placement.scale;
    logPlacement(placement, profile);
    // Set only before the first screen is there, so later changes of the window leave the fonts'
    // factor as it is.
    if (!currentScreen)
        engine.fonts.setSizeFactor(textScale(placement, profile));

    if (GOptions* options = engine.singletons.options)
        options->setPosition(engine.windowSize * 0.5F);
    if (loadingScreen) {
        alignScreen(*loadingScreen);
    } else if (currentScreen) {
        alignScreen(*currentScreen);
        // Has to come after alignScreen, which resets the position and scale that this sets.
        placeScreen(*currentScreen);
    }
}

void Player::alignScreen(GScreen& screen) {
    // The objects' places are measured through the screen, so a position or scale of its own would
    // enter into the pin offsets.
    screen.setPosition({});
    screen.setScale(1, 1);
    alignScreenObjects(screen, placement, settings.pinsToLayout);
    if (!settings.cut)
        return;
    // Nothing is drawn beside the layout.
    const GRectf seen = screen.visibleArea;
    // Cuts the visible area to the layout: with x from -133 to 933 and a layout 800 wide, 0 to 800
    // remains.
    const GVec2f from{std::max(seen.x, 0.0F), std::max(seen.y, 0.0F)};
    const GVec2f size =
        GVec2f{std::min(seen.right(), placement.layout.x), std::min(seen.bottom(), placement.layout.y)} - from;
    screen.visibleArea = {from.x, from.y, size.x, size.y};
}

void Player::placeScreen(GScreen& screen) const {
    screen.setPosition(placement.origin);
    screen.setScale(placement.scale.x, placement.scale.y);
}

void Player::logErrors() {
    // The text goes through "%s", so a percent sign in an error is not read as a format.
    for (const std::string& line : std::exchange(errors, {}))
        logError("%s", line.c_str());
}

void Player::reportStatus(const char* text) const {
    logMessage("\n %s", text);
    // The desktop keeps no account of its memory.
    logMessage("\n Memory %.3f; Video %.3f; OS free %.3f ", 0.0, 0.0, 0.0);
    logMessage("bg loading == %d; step == %d; is current scr loaded = %d\n", engine.images.hasPendingLoads(),
               screenLoader.stepCount(), screenLoader.isLoaded());
    flushLog();
}

} // namespace tessarine::viewer
