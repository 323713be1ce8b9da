/*
 * Plays the script that fits each mode of a letter, and leaves the modes for selecting and
 * unselecting once their scripts no longer keep the game waiting.
 */
#include "viewer/games/words/LetterMachine.h"

namespace tessarine::viewer::words {

void LetterMachine::setMode(Mode mode) {
    static constexpr std::string_view kStates[] = {"init", "select", "unselect", "drag", "drag", "swap", "init"};
    if (std::exchange(m_mode, mode) == mode)
        return;
    // Set before the script starts, since the script may enter "end" at once and clear this again.
    m_awaited = mode == Mode::Selected || mode == Mode::Unselected || mode == Mode::Flying;
    isHint = isHint && mode != Mode::Unselected;
    // Without a script of its own, "init" would put the letter where the template lies.
    if (const std::string_view name = kStates[static_cast<std::size_t>(mode)]; findState(name))
        state(name);
}

void LetterMachine::fly(const std::string& key) {
    const GData* swap = findState("swap");
    // The key has to be in place before `setMode` enters "swap", whose spline it belongs to.
    if (GData* spline = swap ? swap->findChild("spline") : nullptr)
        spline->setAttr("key", key);
    setMode(Mode::Flying);
}

int LetterMachine::enterNamedState(std::string_view name, GObject* sender) {
    if (name == "end")
        m_awaited = false;
    return GMachine::enterNamedState(name, sender);
}

void LetterMachine::timer(float dt) {
    GMachine::timer(dt);
    if (m_mode == Mode::Selected && !isBusy())
        setMode(Mode::Held);
    else if (m_mode == Mode::Unselected && !isBusy())
        setMode(Mode::Idle);
}

} // namespace tessarine::viewer::words
