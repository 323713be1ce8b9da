#pragma once

// What the states of an object, if it is a machine, would do. Nothing of it is done.

#include "viewer/core/GObject.h"

namespace tessarine::viewer {

/// Whether a command takes its state by an answer.
[[nodiscard]] bool isQuestion(const GData& command);
/// Whether a command waits for the player.
[[nodiscard]] bool isPlayers(const GData& command);
/// Whether a state goes by an answer, which may be another by now.
[[nodiscard]] bool asks(const GObject& object, std::string_view state);
/// Whether a state only saves something in the options, for the first state to go by, and rests.
[[nodiscard]] bool onlySaves(const GObject& object, std::string_view state);
/// The states to which a command may lead.
[[nodiscard]] std::vector<std::string> goalsOf(const GData& command);

using CommandTest = std::function<bool(const GObject& machine, const GData& command)>;
/// Whether a state, or what it leads to, holds such a command. It leads on without a further click, or by what passes
/// the second test.
[[nodiscard]] bool leadsTo(const GObject& object, std::string_view state, const CommandTest& isSuch,
                           const CommandTest& isFollowed = {});
/// Whether it leads to another screen.
[[nodiscard]] bool leadsAway(const GObject& object, std::string_view state);

/// That in which a machine begins.
[[nodiscard]] std::string firstStateOf(const GObject& machine);
/// Whether a machine comes to a state by itself as it begins.
[[nodiscard]] bool comesTo(const GObject& machine, std::string_view state);
/// Whether a machine asks in a state, or after that, for a value that it notes itself where that is kept. Then it knows
/// how far it is, also when time has passed.
[[nodiscard]] bool remembers(const GObject& object, std::string_view state);

/// Whether it has come to its present state only by what it has noted so, such as that a prize was taken.
[[nodiscard]] bool isByNote(const GObject& machine);

} // namespace tessarine::viewer
