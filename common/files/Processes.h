#pragma once

#include <cstdint>
#include <string>

namespace tessarine {

/// As the machine is known in its network.
[[nodiscard]] std::string machineName();
/// Differs between two machines that have the same name.
[[nodiscard]] std::string machineIdentity();

/// Also true of a process that nobody has collected yet, as happens in containers.
[[nodiscard]] bool hasProcessEnded(std::int64_t process);

[[nodiscard]] std::int64_t ownProcess();

/// Tells a process from others that have its number before or after it; 0 where that cannot be known.
[[nodiscard]] std::uint64_t startOfProcess(std::int64_t process);

} // namespace tessarine
