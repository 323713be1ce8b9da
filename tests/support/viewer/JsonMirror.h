#pragma once

#include <string>

namespace tessarine::test {

/// A layout as exported builds hold it.
[[nodiscard]] std::string jsonMirror(const std::string& xml);

} // namespace tessarine::test
