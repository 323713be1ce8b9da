#pragma once

#include "viewer/app/DebugHooks.h"
#include "viewer/app/DeviceSettings.h"
#include "viewer/app/Placement.h"
#include "viewer/app/loading/LoadSteps.h"
#include "viewer/app/loading/ProjectFile.h"
#include "viewer/core/Engine.h"
#include "viewer/core/scene/GScreenLoader.h"

namespace tessarine::viewer {

/// What the parts of the player share.
struct Player {
    explicit Player(Engine& engine)
        : engine(engine), steps(engine.clock), screenLoader(engine.services.registerService<GScreenLoader>(engine)) {}

    /// Takes another layout size; one that is not above 0 changes nothing.
    void setLayoutSize(GVec2f size);
    /// Places the layout in the window anew and pins the objects of the screen that is shown or loading.
    void applyDeviceProfile();
    /// Pins the objects of a screen, which then stands unscaled at the origin.
    void alignScreen(GScreen& screen);
    void placeScreen(GScreen& screen) const;
    /// Writes the lines of `errors` to the log and empties the list.
    void logErrors();
    void reportStatus(const char* text) const;

    Engine& engine;
    DeviceSettings settings;
    ProjectFile project;
    LoadSteps steps;
    GScreenLoader& screenLoader;
    Placement placement;
    std::unique_ptr<DebugHooks> debug = std::make_unique<DebugHooks>();
    /// While there are any the game stands still, and debug mode shows them.
    std::vector<std::string> errors;

    Handle<GScreen> currentScreen;
    /// Becomes the current one when its resources are there.
    Handle<GScreen> loadingScreen;
    /// The design size that the next placement is made for.
    GVec2f layoutSize;
    IGColor clearColor;
    /// Positions in the lists of layouts, profiles and screens.
    int layoutIndex = 0;
    int deviceIndex = 0;
    int startScreenIndex = 0;
    /// Milliseconds of the game until it pauses by itself; -1 for never.
    int pauseCountdown = -1;
    bool paused = false;
    bool firstLoad = false;
    bool reloadRequested = false;
    /// Nothing is drawn until the project file is read.
    bool drawSuspended = true;
    /// The window has come back and shows another screen than the one it left.
    bool resumeScreenPending = false;
};

} // namespace tessarine::viewer
