#pragma once

// How a machine has gone on since it was told to enter a state: an element of what `OnceTold` notes. Its "st" is that
// state, and its "go" has the steps since then, each with a comma behind it.

#include "viewer/core/script/GMachine.h"

namespace tessarine::viewer {

/// On a way that has given somebody what he keeps.
inline constexpr const char* kGiven = "given";
/// How long its text was by then.
inline constexpr const char* kGivenAt = "at";
/// On one of these that has done so itself.
inline constexpr const char* kGives = "gives";
/// On a way that notes also the answers to its questions. An older game has not.
inline constexpr const char* kAnswered = "asked";
/// Before a step of a way that the player has set off, or an answer.
inline constexpr const char* kByClick = ">";
inline constexpr const char* kByAnswer = "?";

/// The state of a step.
[[nodiscard]] std::string_view stateOf(std::string_view step);
/// The step that begins at a position.
[[nodiscard]] std::string stepAt(const std::string& steps, std::size_t position);
/// The steps of a way as far as a state; nothing if it has not come through that.
[[nodiscard]] std::optional<std::string> stepsTo(const GData& way, std::string_view state);
/// A round leads nowhere, and is left out. False when the way has not come through a state.
bool returnTo(GData& way, std::string_view state);
/// Gives the states of a way the names that they have since an update of the game.
void usePresentNames(GData& way, const GMachine& machine);

} // namespace tessarine::viewer
