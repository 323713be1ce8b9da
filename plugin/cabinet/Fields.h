#pragma once

#include "plugin/RVPPlugin.h"

#include <string_view>

namespace tessarine::plugin {

/// The nearest number that fits 32 bits.
[[nodiscard]] int saturated(std::int64_t number);
/// The number that a text begins with, after blanks and a sign; 0 when there is none.
[[nodiscard]] int readNumber(std::string_view text);
/// Keeps as much of the text as leaves room for its NUL.
void copyText(char (&field)[RVP_TEXT_SIZE], std::string_view text);

} // namespace tessarine::plugin
