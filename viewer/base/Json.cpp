#include "viewer/base/Json.h"

#include "viewer/base/GDataFormats.h"
#include "viewer/base/Text.h"

#include <json/reader.h>

namespace tessarine::viewer {

Result<Json::Value> parseJson(std::string_view text) {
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
