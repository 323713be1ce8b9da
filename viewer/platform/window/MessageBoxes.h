#pragma once

#include <optional>
#include <string>
#include <vector>

namespace tessarine::viewer {

/// Waits for the index of the button that the player chooses; closing the box chooses the last, such as "Cancel". The
/// caption "Error" or "Warning" picks the icon. The text also goes to standard error, and without a screen only there,
/// with no answer.
std::optional<int> showAlertBox(const std::string& caption, const std::string& text,
                                const std::vector<std::string>& labels = {"Ok"});

} // namespace tessarine::viewer
