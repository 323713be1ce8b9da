/*
 * Opens the one SDL window with its OpenGL context and turns SDL's events into calls on a
 * WindowListener. `create` goes through `open`; `run` then loops, waiting for an event or for the
 * next frame, and hands events to `dispatch`, which passes keys and window changes on to its two
 * helpers. Callbacks run inside that loop, so `quit` just notes a code, which the loop sees once
 * the callback has returned. The loop, `dispatch` and `waitWithoutInput` share the pointer and the
 * state of the left button, so that the listener hears of no release without a press.
 */
#include "viewer/platform/window/OWindow.h"

#include "common/files/Paths.h"
#include "viewer/platform/window/FramePacer.h"
#include "viewer/platform/window/LateWakeUps.h"
#include "viewer/platform/window/Waiting.h"
#include "viewer/platform/window/WindowRoom.h"
#include "viewer/platform/window/WindowScale.h"

#include <algorithm>
#include <clocale>
#include <utility>

#include <SDL.h>

namespace tessarine::viewer {
namespace {

constexpr const char* kTitle = "Tessarine Game Viewer";
constexpr int kRestingPeriodMs = 100;
/// SDL reports a loss of focus a fifth of a second late.
constexpr Uint32 kAltTabMs = 500;

// Under the sanitizer the graphics driver stays loaded, or all that its globals hold would count as leaked.
#ifdef __SANITIZE_ADDRESS__
constexpr bool kChecksLeaks = true;
#else
constexpr bool kChecksLeaks = false;
#endif

GVec2f pointAt(int x, int y) {
    return {static_cast<float>(x), static_cast<float>(y)};
}

int refreshRate(SDL_Window* window) {
    constexpr int kUsualRate = 60;
    // The mode starts as zeroes, so a display that can't be asked, or reports no rate, counts as
    // 60 Hz. So does a slower one: 30 gives 60, while 144 stays.
    SDL_DisplayMode mode{};
    SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(window), &mode);
    return std::max(mode.refresh_rate, kUsualRate);
}

/// Four tiles of a mosaic.
void setIcon(SDL_Window* window) {
    constexpr int kSide = 64;
    constexpr int kTile = 28;
    constexpr int kGap = 2;
    constexpr Uint32 kColors[]{0xFF2F7FD1, 0xFFF0A030, 0xFF3FA66B, 0xFFD9534F};
    SDL_Surface* icon = SDL_CreateRGBSurfaceWithFormat(0, kSide, kSide, 0, SDL_PIXELFORMAT_ARGB8888);
    for (int i = 0; icon && i < std::ssize(kColors); ++i) {
        // The remainder picks the column and the quotient the row of a 32-pixel cell: tile 1
        // starts at 34, 2 and tile 2 at 2, 34.
        const SDL_Rect tile{kGap + i % 2 * kSide / 2, kGap + i / 2 * kSide / 2, kTile, kTile};
        SDL_FillRect(icon, &tile, kColors[i]);
    }
    SDL_SetWindowIcon(window, icon);
    // SDL keeps a copy of its own for the window, so the surface can go at once.
    SDL_FreeSurface(icon);
}

} // namespace

// When either side is too long, both shrink by the same factor and then to 80 per cent: 1600 x
// 1200 on a screen of 1280 x 1024 has the factor 0.8 and becomes 1024 x 768. A size that just fits
// is kept whole.
WindowSize fitOnScreen(WindowSize wanted, WindowSize screen) {
    const double scale =
        std::min(static_cast<double>(screen.width) / wanted.width, static_cast<double>(screen.height) / wanted.height);
    if (scale >= 1)
        return wanted;
    constexpr double kShareOfScreen = 0.8;
    constexpr double kRoundingSlack = 1e-6;
    const auto shrunk = [&](int side) {
        // The cast cuts off the fraction, so without the slack a product a hair below a whole
        // number would lose a pixel. No side gets down to 0.
        return std::max(static_cast<int>(side * scale * kShareOfScreen + kRoundingSlack), 1);
    };
    return {shrunk(wanted.width), shrunk(wanted.height)};
}

Key translateKey(std::int32_t keycode) {
    struct Run {
        SDL_Keycode first;
        SDL_Keycode last;
        Key key;
    };
    // Within a run the codes must be consecutive on both sides, for the offset is simply added:
    // SDLK_c gives Key::A + 2. SDL puts the keypad's 0 after its 9, so that key needs a run of its
    // own.
    constexpr Run kRuns[]{{SDLK_ESCAPE, SDLK_ESCAPE, Key::Escape},
                          {SDLK_TAB, SDLK_TAB, Key::Tab},
                          {SDLK_SPACE, SDLK_SPACE, Key::Space},
                          {SDLK_LEFT, SDLK_LEFT, Key::Left},
                          {SDLK_UP, SDLK_UP, Key::Up},
                          {SDLK_RIGHT, SDLK_RIGHT, Key::Right},
                          {SDLK_DOWN, SDLK_DOWN, Key::Down},
                          {SDLK_0, SDLK_9, Key::Digit0},
                          {SDLK_a, SDLK_z, Key::A},
                          {SDLK_F1, SDLK_F10, Key::F1},
                          {SDLK_F11, SDLK_F11, Key::F11},
                          {SDLK_KP_0, SDLK_KP_0, Key::Pad0},
                          {SDLK_KP_1, SDLK_KP_9, Key::Pad0 + 1}};
    for (const auto& [first, last, key] : kRuns) {
        if (keycode >= first && keycode <= last)
            return key + (keycode - first);
    }
    return Key::None;
}

std::filesystem::path programFolder() {
    // The string is the caller's to free. It is null when SDL can't tell the folder, and then the
    // current one serves.
    const std::unique_ptr<char, decltype(&SDL_free)> path(SDL_GetBasePath(), SDL_free);
    return pathFromUtf8(path ? path.get() : ".");
}

Result<std::unique_ptr<OWindow>> OWindow::create(WindowSize wanted, const std::string& title) {
    // The constructor is private, out of reach of make_unique. When `open` fails halfway, the
    // destructor clears up what there is by then.
    std::unique_ptr<OWindow> window(new OWindow);
    if (const Status opened = window->open(wanted, title); !opened)
        return opened.failure();
    return window;
}

Status OWindow::open(WindowSize wanted, const std::string& title) {
    const auto failure = [](const std::string& what) { return Failure{what + ": " + SDL_GetError()}; };
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
    // SDL otherwise turns the screen saver off when video starts; here `setFullscreen` decides on
    // it.
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
    // A game draws neither what is still being composed, as Chinese is, nor the characters to choose from.
    SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
    SDL_SetHint(SDL_HINT_IME_INTERNAL_EDITING, "1");
    forgiveLateWakeUps();
    SDL_DisplayMode desktop{};
    if (SDL_Init(SDL_INIT_VIDEO) != 0 || SDL_GetDesktopDisplayMode(0, &desktop) != 0)
        return failure("Can't create window");
    // Left to itself SDL falls back on a window that nobody can see or close.
    if (std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen" && !SDL_GetHint(SDL_HINT_VIDEODRIVER))
        return Failure{"Can't create window: there is no display"};
    // Taken once, from the first display: `screenSize` goes on giving this size even if the
    // desktop changes later.
    m_screen = {desktop.w, desktop.h};
    m_screenBits = SDL_BITSPERPIXEL(desktop.format);

    // These have to be set before the window is created, since its pixel format is chosen with
    // them.
    for (const SDL_GLattr channel : {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE})
        SDL_GL_SetAttribute(channel, 8);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    // The enlarged size is what has to fit: 800 x 600 at scale 2 is 1600 x 1200, and on a screen
    // of 1920 x 1080 that shrinks to 1152 x 864.
    const int scale = windowScale();
    const auto [width, height] = fitOnScreen({wanted.width * scale, wanted.height * scale}, m_screen);
    // Without a locale of its own, X11 takes such a title for Latin-1. With one, older tools can't read plain ones.
    if (std::ranges::any_of(title, [](unsigned char letter) { return letter >= 0x80; }))
        std::setlocale(LC_CTYPE, "C.UTF-8");
    m_window = SDL_CreateWindow(title.empty() ? kTitle : title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                width, height, SDL_WINDOW_OPENGL);
    if (!m_window)
        return failure("Can't create window");
    setIcon(m_window);
    m_context = SDL_GL_CreateContext(m_window);
    if (!m_context)
        return failure("Error Init3D");
    SDL_GL_SetSwapInterval(1);
    return {};
}

OWindow::~OWindow() {
    // SDL counts the users of the driver. One more keeps it loaded when the window gives up its
    // own share.
    if (kChecksLeaks && m_context)
        SDL_GL_LoadLibrary(nullptr);
    // The context goes before the window that it was made for, and SDL itself last. Either may be
    // null after a failed `open`.
    if (m_context)
        SDL_GL_DeleteContext(m_context);
    if (m_window)
        SDL_DestroyWindow(m_window);
    if (!kChecksLeaks)
        SDL_Quit();
}

Result<std::unique_ptr<GRenderOGL>> OWindow::createRenderer(DataFolders folders) {
    // The renderer keeps a callback that reaches m_window through `this`, hence the order in which
    // the two must go.
    return GRenderOGL::create(
        SDL_GL_GetProcAddress, [this] { SDL_GL_SwapWindow(m_window); }, std::move(folders));
}

WindowSize OWindow::size() const {
    WindowSize size;
    SDL_GetWindowSize(m_window, &size.width, &size.height);
    return size;
}

void OWindow::setFullscreen(bool on) {
    // Set before the desktop has answered; Alt+Enter and the minimising on Alt+Tab go by this flag
    // and not by SDL's.
    m_fullscreen = on;
    on ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
    // This kind of full screen covers the desktop at its present resolution, without a change of
    // mode.
    SDL_SetWindowFullscreen(m_window, on ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
}

void OWindow::setCursorVisible(bool visible) {
    SDL_ShowCursor(visible ? SDL_ENABLE : SDL_DISABLE);
}

void OWindow::raise() {
    // Raising alone doesn't bring back a minimised window.
    SDL_RestoreWindow(m_window);
    SDL_RaiseWindow(m_window);
}

int OWindow::run(WindowListener& listener) {
    // Only now: a game may have a device file for just the size that it has asked for.
    fitIntoRoom(m_window);
    // Read once, after the window may have been moved: a later move to another display leaves the
    // pace as it is.
    FramePacer pacer(refreshRate(m_window));
    std::int64_t lastTick = millisecondsAwake();
    // Each round does one thing: it hands out a release held back, or else an event, or else a
    // tick that is due. Events go first, and since nothing but a tick moves `lastTick`, the next
    // tick is told of all the time that they took.
    while (!m_exitCode) {
        const std::int64_t now = millisecondsAwake();
        const int elapsed = static_cast<int>(now - lastTick);
        // At rest a tick comes every 100 ms: 30 ms after the last one, 70 are left to wait. A lost
        // picture ends the rest until the next tick, which then comes at the usual pace.
        const bool isResting = !m_active && !m_exposed && listener.isResting();
        const int wait = isResting ? kRestingPeriodMs - elapsed : pacer.millisecondsLeft();
        SDL_Event event;
        if (std::exchange(m_releasedWhileWaiting, false)) {
            listener.lButtonUp(m_pointer);
        } else if (awaitEvent(event, std::max(wait, 0))) {
            dispatch(event, listener);
        } else if (wait <= 0) {
            // Reached only when the frame was due as the round began. After a wait without an
            // event the loop goes round once more, so that `elapsed` takes in the wait as well.
            lastTick = now;
            m_exposed = false;
            pacer.begin();
            listener.tick(elapsed);
        }
    }
    return *m_exitCode;
}

bool OWindow::waitWithoutInput(int milliseconds) {
    // The time must not be negative: as a Uint32, -1 would be a wait of 49 days.
    SDL_Delay(static_cast<Uint32>(milliseconds));
    // SDL_PeepEvents looks only at what is queued already, so the system's events have to be
    // fetched first.
    SDL_PumpEvents();
    // Releases are taken out of the queue here, and `run` reports the one that matters after the
    // frame. A click made wholly within the wait leaves no trace, as m_pressed is false when its
    // release turns up.
    for (SDL_Event event; SDL_PeepEvents(&event, 1, SDL_GETEVENT, SDL_MOUSEBUTTONUP, SDL_MOUSEBUTTONUP) > 0;) {
        if (event.button.button == SDL_BUTTON_LEFT && std::exchange(m_pressed, false))
            m_releasedWhileWaiting = true;
    }
    // SDL_KEYUP is left out on purpose: it stays queued for `dispatch`, or a key let go during the
    // wait would seem held for good.
    for (const Uint32 type : {SDL_KEYDOWN, SDL_TEXTINPUT, SDL_MOUSEMOTION, SDL_MOUSEBUTTONDOWN, SDL_MOUSEWHEEL})
        SDL_FlushEvent(type);
    // The quit event is only looked at. It stays in the queue, where `run` finds it and sets the
    // exit code.
    return !m_exitCode && !SDL_HasEvent(SDL_QUIT);
}

void OWindow::dispatch(const SDL_Event& event, WindowListener& listener) {
    switch (event.type) {
    case SDL_QUIT:
        quit(0);
        break;
    case SDL_WINDOWEVENT:
        dispatchChange(event.window, listener);
        break;
    case SDL_KEYDOWN:
    case SDL_KEYUP:
        dispatchKey(event.key, listener);
        break;
    case SDL_TEXTINPUT:
        listener.textInput(event.text.text);
        break;
    case SDL_MOUSEMOTION:
        // Kept because wheel events, and a release held back by `waitWithoutInput`, are reported
        // at this point.
        listener.mouseMove(m_pointer = pointAt(event.motion.x, event.motion.y));
        break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        m_pointer = pointAt(event.button.x, event.button.y);
        if (event.button.button != SDL_BUTTON_LEFT)
            break;
        // A release counts only if the listener has heard of the press, which may have been
        // dropped during a wait.
        if (const bool wasPressed = std::exchange(m_pressed, event.type == SDL_MOUSEBUTTONDOWN); m_pressed)
            listener.lButtonDown(m_pointer);
        else if (wasPressed)
            listener.lButtonUp(m_pointer);
        break;
    case SDL_MOUSEWHEEL:
        // Zero is a sideways turn. A quick turn of several notches in one event still makes one
        // call.
        if (event.wheel.y != 0)
            listener.mouseWheel(event.wheel.y > 0 ? Wheel::AwayFromUser : Wheel::TowardUser, m_pointer);
        break;
    default:
        break;
    }
}

void OWindow::dispatchKey(const SDL_KeyboardEvent& event, WindowListener& listener) {
    const SDL_Keysym& symbol = event.keysym;
    const bool pressed = event.state == SDL_PRESSED;
    // Any other fresh key press clears the flag, so Alt counts only when pressed and let go by
    // itself. Let go at 1200 ms, with the focus lost at 1400, it is within kAltTabMs and a
    // full-screen window is minimised.
    if (pressed && !event.repeat)
        m_altAlone = symbol.sym == SDLK_LALT && !(symbol.mod & KMOD_CTRL);
    else if (!pressed && symbol.sym == SDLK_LALT && m_altAlone)
        m_altReleasedAt = event.timestamp;
    // The game must hear that a key is let go, whatever is held with it by then.
    if (pressed && (symbol.mod & KMOD_ALT)) {
        // Without the check for repeats, holding Alt+Enter would switch back and forth.
        if (!event.repeat && symbol.sym == SDLK_RETURN)
            listener.toggleFullscreen(!m_fullscreen);
        // The listener may therefore get a `keyUp` for a key whose `keyDown` it never heard.
        return;
    }
    // SDL's text events leave out these two keys. Backspace repeats while held, Enter does not;
    // both go on to `keyDown` as well.
    if (pressed && symbol.sym == SDLK_BACKSPACE)
        listener.textInput("\b");
    else if (pressed && !event.repeat && (symbol.sym == SDLK_RETURN || symbol.sym == SDLK_KP_ENTER))
        listener.textInput("\r");
    // On a Cyrillic or Greek layout a letter key counts as the Latin letter in its place.
    const bool foreignLetter =
        symbol.sym > 0xFF && symbol.scancode >= SDL_SCANCODE_A && symbol.scancode <= SDL_SCANCODE_Z;
    // The key in the place of Q on a Russian layout has the code 0x439 and a scancode 16 past that
    // of A, so it becomes Key::A + 16, which is Q. Keys without a code of the engine are still
    // reported, as Key::None.
    const Key key = foreignLetter ? Key::A + (symbol.scancode - SDL_SCANCODE_A) : translateKey(symbol.sym);
    pressed ? listener.keyDown(key, event.repeat != 0) : listener.keyUp(key);
}

void OWindow::dispatchChange(const SDL_WindowEvent& event, WindowListener& listener) {
    switch (event.event) {
    case SDL_WINDOWEVENT_SIZE_CHANGED:
        listener.resize(size());
        break;
    case SDL_WINDOWEVENT_EXPOSED:
        m_exposed = true;
        listener.expose();
        break;
    case SDL_WINDOWEVENT_FOCUS_LOST:
        setActive(false, listener);
        // The desktop keeps the Tab of Alt+Tab to itself; the window sees Alt alone, let go just before the focus
        // leaves.
        if (m_fullscreen && m_altReleasedAt && event.timestamp - *m_altReleasedAt <= kAltTabMs)
            SDL_MinimizeWindow(m_window);
        break;
    case SDL_WINDOWEVENT_MINIMIZED:
        // Remembered apart from m_active, because the loss of focus may come first and `setActive`
        // then does nothing here.
        m_minimised = true;
        setActive(false, listener);
        break;
    case SDL_WINDOWEVENT_RESTORED:
    case SDL_WINDOWEVENT_FOCUS_GAINED:
        // One return to the window can bring both events; `setActive` lets only the first through.
        setActive(true, listener);
        break;
    default:
        break;
    }
}

void OWindow::setActive(bool active, WindowListener& listener) {
    // Telling the listener only of changes is what keeps the two calls in turns, as m_active
    // starts out true.
    if (std::exchange(m_active, active) != active)
        active ? listener.activate(std::exchange(m_minimised, false)) : listener.deactivate();
}

} // namespace tessarine::viewer
