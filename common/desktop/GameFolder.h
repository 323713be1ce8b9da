#pragma once

#include <filesystem>
#include <string_view>

namespace tessarine {

/// Where the saved games of this publisher and title are kept: in a place that no other program uses, since a game
/// chooses both names. It exists when this returns, and holds what earlier versions kept in
/// "<data>/<publisher>/<title>"; "." for a user without a home. Links in it are confined.
[[nodiscard]] std::filesystem::path gameFolder(std::string_view publisher, std::string_view title);

} // namespace tessarine
