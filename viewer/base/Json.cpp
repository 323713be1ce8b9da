#include "viewer/base/Json.h"

#include "viewer/base/GDataFormats.h"
#include "viewer/base/Text.h"

#include <json/reader.h>

#include <algorithm>
#include <charconv>

namespace tessarine::viewer {
namespace {

constexpr std::size_t kEscapeLength = 6;

/// The number in the escape "\\u...." at a place, or 0.
std::uint32_t escapedAt(std::string_view text, std::size_t at) {
    const std::string_view escape = text.substr(std::min(at, text.size()), kEscapeLength);
    std::uint32_t code = 0;
    if (escape.size() == kEscapeLength && escape.starts_with("\\u"))
        std::from_chars(escape.data() + 2, escape.data() + kEscapeLength, code, 16);
    return code;
}

/// A server that cuts a long name may leave half a character, for which the library refuses the whole text.
std::string withWholeCharacters(std::string text) {
    const auto isHalf = [&](std::size_t at, std::uint32_t first) {
        return escapedAt(text, at) / 0x400 == first / 0x400;
    };
    for (std::size_t at = text.find('\\'); at != text.npos; at = text.find('\\', at + 2)) {
        if (isHalf(at, 0xD800) && isHalf(at + kEscapeLength, 0xDC00))
            at += kEscapeLength;
        else if (isHalf(at, 0xD800) || isHalf(at, 0xDC00))
            text.replace(at, kEscapeLength, "\\ufffd");
    }
    return text;
}

} // namespace

Result<Json::Value> parseJson(std::string_view original) {
    const std::string text = withWholeCharacters(std::string(original));
    Json::CharReaderBuilder builder;
    // An element of a mirror is an object inside an array.
    builder["stackLimit"] = 2 * kDeepestElement;
    const std::unique_ptr<Json::CharReader> reader(builder.newCharReader());
    Json::Value document;
    std::string problem;
    try {
        if (!reader->parse(text.data(), text.data() + text.size(), &document, &problem))
            return Failure{std::string(trimmed(strReplaceAll(problem, "\n", " ")))};
    } catch (const Json::Exception&) {
        return Failure{"elements are nested too deeply"};
    }
    return document;
}

} // namespace tessarine::viewer
