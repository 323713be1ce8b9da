/*
 * Keeps the states a machine has come through as a list without rounds, and converts it to and
 * from text. `goOn` extends the list or cuts it back to a known state, and `undo` removes the last
 * step of the player with what followed. While the way is not followed, new states are ignored
 * until the machine comes back to a known one.
 */
#include "viewer/core/script/Way.h"

#include "viewer/base/Text.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

constexpr char kIsPlayers = '>';

} // namespace

// A way that is read from text is not followed yet; `begin`, or reaching one of its states, makes
// it so.
Way::Way(std::string_view text) {
    for (const std::string_view step : strTok(text, ",")) {
        const bool isPlayers = step.starts_with(kIsPlayers);
        m_steps.push_back({std::string(step.substr(isPlayers ? 1 : 0)), isPlayers});
    }
}

std::string Way::text() const {
    std::string text;
    for (const Step& step : m_steps)
        text += (text.empty() ? "" : ",") + (step.isPlayers ? kIsPlayers + step.state : step.state);
    return text;
}

void Way::begin(std::string_view state) {
    m_steps = {{std::string(state)}};
    m_isFollowed = true;
}

void Way::goOn(Step step) {
    // After "a,b,c", going on to "b" leaves "a,b", and "b" keeps the mark it had.
    if (returnTo(step.state))
        m_isFollowed = true;
    else if (m_isFollowed)
        m_steps.push_back(std::move(step));
}

bool Way::returnTo(std::string_view state) {
    const auto known = std::ranges::find(m_steps, state, &Step::state);
    if (known == m_steps.end())
        return false;
    m_steps.erase(known + 1, m_steps.end());
    return true;
}

bool Way::undo() {
    const auto last = std::find_if(m_steps.rbegin(), m_steps.rend(), [](const Step& step) { return step.isPlayers; });
    if (!m_isFollowed || last == m_steps.rend())
        return false;
    // `base()` of a reverse iterator points one behind its step, hence the 1: "a,>b,c" becomes
    // "a".
    m_steps.erase(last.base() - 1, m_steps.end());
    // The machine still stands in a state that was just removed, so a second undo fails until the
    // way is followed again.
    m_isFollowed = false;
    return true;
}

} // namespace tessarine::viewer
