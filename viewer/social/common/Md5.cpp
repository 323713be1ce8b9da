/*
 * Wraps the C functions for MD5 and gives the digest of a text as hexadecimal digits or as a
 * number.
 */
#include "viewer/social/common/Md5.h"

#include <array>
#include <md5.h>

namespace tessarine::viewer::social {
namespace {

std::array<std::uint8_t, MD5_DIGEST_LENGTH> digestOf(std::string_view text) {
    std::array<std::uint8_t, MD5_DIGEST_LENGTH> digest{};
    MD5_CTX context;
    MD5Init(&context);
    // An empty view may hold a null pointer, so it is not passed on, and the digest is that of no
    // bytes.
    if (!text.empty())
        MD5Update(&context, reinterpret_cast<const std::uint8_t*>(text.data()), text.size());
    MD5Final(digest.data(), &context);
    return digest;
}

} // namespace

std::string md5Hex(std::string_view text) {
    constexpr std::string_view kDigits = "0123456789abcdef";
    std::string hex;
    // High half first: the byte 0xa7 becomes "a7".
    for (const std::uint8_t byte : digestOf(text))
        hex.append({kDigits[byte / kDigits.size()], kDigits[byte % kDigits.size()]});
    return hex;
}

std::int64_t md5Number(std::string_view text) {
    const auto digest = digestOf(text);
    std::uint64_t number = 0;
    // Byte i lands at bit 8 * i, so a digest that starts with 01 02 has 0x0201 in its lowest 16
    // bits.
    for (std::size_t i = 0; i < sizeof number; ++i)
        number |= std::uint64_t{digest[i]} << (8 * i);
    // A number from 2^63 up comes out negative.
    return static_cast<std::int64_t>(number);
}

} // namespace tessarine::viewer::social
