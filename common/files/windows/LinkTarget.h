#pragma once

#include <filesystem>
#include <functional>
#include <vector>

namespace tessarine {

/// What the system keeps for a link in place of its content; empty for what is none.
[[nodiscard]] std::vector<char> linkData(const std::filesystem::path& link);

/// The path that such data names: a whole one, or one that starts in the link's folder. Empty when it names none.
[[nodiscard]] std::filesystem::path targetIn(const std::vector<char>& data);

/// Gives a link's target, and an empty path for anything else.
using TargetOfLink = std::function<std::filesystem::path(const std::filesystem::path& entry)>;

/// What `checkComputer` tells, with the links that `targetOf` finds.
[[nodiscard]] bool staysOnComputer(const std::filesystem::path& home, const std::filesystem::path& path,
                                   const TargetOfLink& targetOf);

} // namespace tessarine
