/*
 * Declares the link between the window and the game. The owner fills a `Setup`, constructs the
 * object and calls `run` once; the window then calls the private listener methods, most of which
 * go straight on to `m_viewer`. The members are declared in the order in which they need each
 * other.
 */
#pragma once

#include "viewer/app/GViewer.h"
#include "viewer/base/GameClock.h"
#include "viewer/media/fonts/GFontManager.h"
#include "viewer/media/images/IGResImg.h"
#include "viewer/media/render/StillFrames.h"
#include "viewer/media/resources/GRes.h"
#include "viewer/platform/DesktopHost.h"
#include "viewer/platform/network/CurlNetwork.h"
#include "viewer/platform/sound/SdlSoundDevice.h"
#include "viewer/platform/system/CommandLine.h"
#include "viewer/platform/system/SingleInstance.h"

namespace tessarine::viewer {

/// One game in the window: owns the player with its renderer, images, fonts and sound, and hands it the window's
/// events.
class Application final : private WindowListener {
public:
    // What the references point to must outlive the `Application`, which keeps them until it is
    // destroyed.
    struct Setup {
        const CommandLine& commandLine;
        const GameConfig& config;
        bool debugMode;
        const SingleInstance& instance;
        OWindow& window;
        RenderDevice& device;
        DataFolders dataFolders;
    };

    explicit Application(Setup setup);

    /// Plays until the window closes, and gives the exit code.
    int run();

private:
    void writeSystemReport();
    void showSplash();
    void startGame();
    void update(int dt);

    void tick(int dt) override;
    void mouseMove(GVec2f point) override;
    void lButtonDown(GVec2f point) override;
    void lButtonUp(GVec2f point) override;
    void mouseWheel(Wheel direction, GVec2f point) override { m_viewer->onWheel(direction, point); }
    void keyDown(Key key, bool isRepeat) override { m_viewer->onKeyDown(key, isRepeat); }
    void keyUp(Key key) override { m_viewer->onKeyUp(key); }
    void textInput(std::string_view text) override { m_viewer->onText(text); }
    void toggleFullscreen(bool on) override;
    void resize(WindowSize size) override;
    // Repaints through the kept frames alone, without an update or a call to the viewer.
    void expose() override { m_frames.redraw(); }
    [[nodiscard]] bool isResting() override;
    void deactivate() override { m_viewer->onPause(); }
    void activate(bool restored) override { m_viewer->onResume(restored); }

    // Has to stay the first member, as the constructor builds others from it.
    Setup m_setup;
    DesktopHost m_host;
    SystemGameClock m_clock;
    SdlSoundDevice m_soundDevice;
    GRes m_resources;
    StillFrames m_frames;
    IGRender m_render;
    IGResImg m_images;
    // Filled in `run`, once the splash is on screen.
    std::optional<GFontManager> m_fonts;
    CurlNetwork m_network;
    // Empty until `startGame`. The event methods use it unchecked, so events may arrive only after
    // that. Being declared after the things it is given, it is destroyed before them.
    std::optional<GViewer> m_viewer;
    GVec2f m_pointer;
    // False as soon as a drag has reached the margin, even if the button is still held down.
    bool m_pointerPressed = false;
};

} // namespace tessarine::viewer
