/*
 * Shows a message through SDL and waits for the player's answer, given as the index of a label.
 * The text goes to standard error before anything can fail, so it is kept even when no box
 * appears. While the box is open, SIGTERM and SIGINT have their default effect, and the former
 * handlers come back afterwards.
 */
#include "viewer/platform/window/MessageBoxes.h"

#include "viewer/platform/window/BoxProcess.h"

#include <csignal>
#include <cstdio>
#include <string_view>

#include <SDL.h>

namespace tessarine::viewer {
namespace {

// Breaks at the first space that is 70 or more characters into a line, so a line can be longer but
// no word is cut. With spaces at 69 and 74 the second becomes the newline, and the next line
// counts from 75. Newlines already in the text restart the count.
std::string wrapped(std::string text) {
    constexpr std::size_t kLineLength = 70;
    for (std::size_t i = 0, lineStart = 0; i < text.size(); ++i) {
        if (text[i] == ' ' && i - lineStart >= kLineLength)
            text[i] = '\n';
        if (text[i] == '\n')
            lineStart = i + 1;
    }
    return text;
}

/// SDL turns a request to end into an event, which nobody reads while a box waits. While this lives, it ends the
/// program.
class EndableBySignals {
public:
    EndableBySignals() { endBoxesWithProgram(true); }
    ~EndableBySignals() {
        endBoxesWithProgram(false);
        std::signal(SIGTERM, m_onTerminate);
        std::signal(SIGINT, m_onInterrupt);
    }
    EndableBySignals(const EndableBySignals&) = delete;
    EndableBySignals& operator=(const EndableBySignals&) = delete;

private:
    // std::signal() returns the former handler, which the destructor needs. Members are set before
    // the constructor's body, so the signals already work when endBoxesWithProgram() is called.
    void (*m_onTerminate)(int) = std::signal(SIGTERM, SIG_DFL);
    void (*m_onInterrupt)(int) = std::signal(SIGINT, SIG_DFL);
};

} // namespace

std::optional<int> showAlertBox(const std::string& caption, const std::string& text,
                                const std::vector<std::string>& labels) {
    std::fprintf(stderr, "%s\n", text.c_str());
    // There may be something to say before the game has a window.
    if (!SDL_WasInit(SDL_INIT_VIDEO))
        SDL_InitSubSystem(SDL_INIT_VIDEO);
    // There is no driver if SDL could not start its video, and "offscreen" has nobody to answer.
    if (const char* driver = SDL_GetCurrentVideoDriver(); !driver || std::string_view(driver) == "offscreen")
        return std::nullopt;

    // The buttons point into `labels`, which must stay unchanged until the box closes.
    std::vector<SDL_MessageBoxButtonData> buttons;
    for (const std::string& label : labels) {
        const Uint32 flags = buttons.empty() ? SDL_MESSAGEBOX_BUTTON_RETURNKEY_DEFAULT : 0;
        buttons.push_back({flags, static_cast<int>(buttons.size()), label.c_str()});
    }
    // Return chooses the first button and Escape the last. A single button gets both flags, hence
    // the "or". `labels` must not be empty, as back() needs an element.
    buttons.back().flags |= SDL_MESSAGEBOX_BUTTON_ESCAPEKEY_DEFAULT;
    const Uint32 icon = caption == "Error"     ? SDL_MESSAGEBOX_ERROR
                        : caption == "Warning" ? SDL_MESSAGEBOX_WARNING
                                               : SDL_MESSAGEBOX_INFORMATION;
    const std::string lines = kBoxesKeepLines ? wrapped(text) : text;
    // Without a parent the box can get behind the game's window, which waits for it.
    const SDL_MessageBoxData box{.flags = icon | SDL_MESSAGEBOX_BUTTONS_LEFT_TO_RIGHT,
                                 .window = SDL_GL_GetCurrentWindow(),
                                 .title = caption.c_str(),
                                 .message = lines.c_str(),
                                 .numbuttons = static_cast<int>(buttons.size()),
                                 .buttons = buttons.data()};
    // Has a name so that it lives until the function returns; a temporary would end before the box
    // opens.
    const EndableBySignals endable;
    int answer = -1;
    if (SDL_ShowMessageBox(&box, &answer) != 0)
        return std::nullopt;
    // SDL gives -1 for a box closed without a button. With three labels that becomes 2, the last
    // one.
    return answer < 0 ? buttons.back().buttonid : answer;
}

} // namespace tessarine::viewer
