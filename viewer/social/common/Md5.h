#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace tessarine::viewer::social {

/// The digest as 32 small hexadecimal digits. It names things here and secures nothing.
[[nodiscard]] std::string md5Hex(std::string_view text);
/// The digest's first eight bytes, read as a little-endian number.
[[nodiscard]] std::int64_t md5Number(std::string_view text);

} // namespace tessarine::viewer::social
