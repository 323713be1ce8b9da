/*
 * Builds JSON text by appending, with a stack of closing brackets beside it whose last character
 * tells whether the innermost level is an object or an array. Members, items and openers all go
 * through `literal`, which places commas and names.
 */
#include "viewer/social/common/JsonWriter.h"

#include "viewer/base/Text.h"

namespace tessarine::viewer::social {

JsonWriter& JsonWriter::literal(std::string_view name, std::string_view json) {
    // Only the first entry after an opener goes without a comma.
    if (!m_text.ends_with('{') && !m_text.ends_with('['))
        m_text += ',';
    if (m_closers.ends_with('}'))
        m_text += quoted(name) + ':';
    m_text += json;
    return *this;
}

JsonWriter& JsonWriter::open(std::string_view name, char opener, char closer) {
    literal(name, {&opener, 1});
    m_closers += closer;
    return *this;
}

JsonWriter& JsonWriter::end() {
    // Something must still be open, the outermost object included.
    m_text += m_closers.back();
    m_closers.pop_back();
    return *this;
}

std::string JsonWriter::quoted(std::string_view text) {
    if (!isValidUtf8(text))
        return quoted(encodeUtf8(decodeUtf8(text)));
    std::string json = "\"";
    for (const char c : text) {
        if (c == '"' || c == '\\')
            json.append({'\\', c});
        else if (static_cast<unsigned char>(c) < ' ')
            json += formatText("\\u%04x", c);
        else
            json += c;
    }
    return json += '"';
}

} // namespace tessarine::viewer::social
