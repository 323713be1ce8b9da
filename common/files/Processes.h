#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace tessarine {

/// As the machine is known in its network.
[[nodiscard]] std::string machineName();
/// Differs between two machines that have the same name.
[[nodiscard]] std::string machineIdentity();

/// Also true of a process that nobody has collected yet, as happens in containers.
[[nodiscard]] bool hasProcessEnded(std::int64_t process);

/// Names this process among those of the machine, in digits and "-", with its number at the end.
[[nodiscard]] std::string processIdentity();

/// Whether `text` starts with the identity of a process that has ended.
[[nodiscard]] bool isIdentityOfEndedProcess(std::string_view text);

} // namespace tessarine
