/*
 * Reads numbers and fills text fields without ever failing: what does not fit is clamped or cut.
 */
#include "plugin/cabinet/Fields.h"

#include <algorithm>
#include <limits>

namespace tessarine::plugin {

int saturated(std::int64_t number) {
    using Limits = std::numeric_limits<std::int32_t>;
    return static_cast<int>(std::clamp<std::int64_t>(number, Limits::min(), Limits::max()));
}

int readNumber(std::string_view text) {
    text.remove_prefix(std::min(text.find_first_not_of(" \t\v\f"), text.size()));
    const int sign = text.starts_with('-') ? -1 : 1;
    if (text.starts_with('-') || text.starts_with('+'))
        text.remove_prefix(1);
    int number = 0;
    // Each digit carries the sign, so the lowest integer is reached without overflow: "-12" goes
    // from 0 to -1 to -12.
    for (const char digit : text.substr(0, text.find_first_not_of("0123456789")))
        number = saturated(std::int64_t{number} * 10 + sign * (digit - '0'));
    return number;
}

void copyText(char (&field)[RVP_TEXT_SIZE], std::string_view text) {
    // Clearing the whole field first also supplies the NUL, as at most 19 characters follow.
    std::ranges::fill(field, '\0');
    text.copy(field, RVP_TEXT_SIZE - 1);
}

} // namespace tessarine::plugin
