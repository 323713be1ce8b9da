#pragma once

#include "common/files/Result.h"
#include "viewer/core/Input.h"
#include "viewer/media/opengl/GRenderOGL.h"

#include <cstdint>
#include <filesystem>
#include <memory>
#include <optional>
#include <string>

struct SDL_KeyboardEvent;
struct SDL_Window;
struct SDL_WindowEvent;
union SDL_Event;

namespace tessarine::viewer {

struct WindowSize {
    int width = 0;
    int height = 0;

    friend bool operator==(WindowSize, WindowSize) = default;
};

/// The size that was asked for, or a smaller one of its shape when the screen is too small.
[[nodiscard]] WindowSize fitOnScreen(WindowSize wanted, WindowSize screen);
/// The engine's code for an SDL key code.
[[nodiscard]] Key translateKey(std::int32_t keycode);
[[nodiscard]] std::filesystem::path programFolder();

/// What happens to the window.
class WindowListener {
public:
    virtual ~WindowListener() = default;
    virtual void tick(int dt) = 0;
    virtual void mouseMove(GVec2f point) = 0;
    virtual void lButtonDown(GVec2f point) = 0;
    virtual void lButtonUp(GVec2f point) = 0;
    virtual void mouseWheel(Wheel direction, GVec2f point) = 0;
    /// `isRepeat` for a key that is still held.
    virtual void keyDown(Key key, bool isRepeat) = 0;
    virtual void keyUp(Key key) = 0;
    /// What the player types, as UTF-8, with "\b" for Backspace and "\r" for Enter.
    virtual void textInput(std::string_view text) = 0;
    virtual void toggleFullscreen(bool on) = 0;
    virtual void resize(WindowSize size) = 0;
    /// The window has lost its picture.
    virtual void expose() = 0;
    /// Whether a few ticks a second do while the window is inactive.
    [[nodiscard]] virtual bool isResting() = 0;
    /// Called in turns, `deactivate` first. `restored` tells that the window had been minimised.
    virtual void deactivate() = 0;
    virtual void activate(bool restored) = 0;
};

/// The one window, with its OpenGL context and its frame loop.
class OWindow {
public:
    /// Without a title of the game, the window has the program's name.
    static Result<std::unique_ptr<OWindow>> create(WindowSize wanted, const std::string& title = {});
    ~OWindow();
    OWindow(const OWindow&) = delete;
    OWindow& operator=(const OWindow&) = delete;

    /// It must go before the window does.
    Result<std::unique_ptr<GRenderOGL>> createRenderer(DataFolders folders);

    /// Hands out events, and ticks when none wait, until the window is closed or `quit` is called.
    int run(WindowListener& listener);
    /// For a game that is held inside a frame: passes that time and forgets what the player does meanwhile, but for
    /// letting go of what they held. False when the program is to end.
    [[nodiscard]] bool waitWithoutInput(int milliseconds);
    /// The first exit code stands.
    void quit(int exitCode) { m_exitCode = m_exitCode.value_or(exitCode); }

    [[nodiscard]] WindowSize size() const;
    [[nodiscard]] WindowSize screenSize() const { return m_screen; }
    [[nodiscard]] int screenBitsPerPixel() const { return m_screenBits; }
    [[nodiscard]] bool isFullscreen() const { return m_fullscreen; }
    /// The listener hears of the new size when the desktop has made the change.
    void setFullscreen(bool on);
    void setCursorVisible(bool visible);
    void raise();

private:
    OWindow() = default;
    Status open(WindowSize wanted, const std::string& title);
    void dispatch(const SDL_Event& event, WindowListener& listener);
    void dispatchKey(const SDL_KeyboardEvent& event, WindowListener& listener);
    void dispatchChange(const SDL_WindowEvent& event, WindowListener& listener);
    void setActive(bool active, WindowListener& listener);

    SDL_Window* m_window = nullptr;
    void* m_context = nullptr;
    WindowSize m_screen;
    int m_screenBits = 0;
    std::optional<int> m_exitCode;
    bool m_fullscreen = false;
    bool m_active = true;
    bool m_minimised = false;
    bool m_exposed = false;
    bool m_altAlone = false;
    std::optional<std::uint32_t> m_altReleasedAt;
    GVec2f m_pointer;
    /// The listener has heard of a press and not yet of its release.
    bool m_pressed = false;
    bool m_releasedWhileWaiting = false;
};

} // namespace tessarine::viewer
