#pragma once

// From which log level on LevelComposer and Export log what; see `writeLog`.

namespace tessarine {

inline constexpr int kFailureLogLevel = 1;
/// Each name that a script may use for an object.
inline constexpr int kNameLogLevel = 3;
/// What is added to the project tree and deleted from it.
inline constexpr int kItemLogLevel = 4;
/// Each step of opening, saving and locking.
inline constexpr int kStepLogLevel = 5;
/// Each file of a save, and each message of the editor link.
inline constexpr int kDetailLogLevel = 6;

} // namespace tessarine
