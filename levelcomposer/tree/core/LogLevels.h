#pragma once

namespace tessarine::level {

/// From which log level on the tree logs what it adds and deletes, and each step of its multi-user commands.
inline constexpr int kItemLogLevel = 4;
inline constexpr int kStepLogLevel = 5;

} // namespace tessarine::level
