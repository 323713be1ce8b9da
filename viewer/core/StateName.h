#pragma once

#include <string>
#include <string_view>

namespace tessarine::viewer {

/// The name of a state that was asked for, as log lines show it.
[[nodiscard]] inline std::string nameOrNull(std::string_view name) {
    return std::string(name.empty() ? "NULL" : name);
}

} // namespace tessarine::viewer
