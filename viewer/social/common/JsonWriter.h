#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace tessarine::viewer::social {

/// Writes one JSON object with its members in the order of the calls. Inside an array the names are left out.
class JsonWriter {
public:
    JsonWriter& object(std::string_view name = {}) { return open(name, '{', '}'); }
    JsonWriter& array(std::string_view name) { return open(name, '[', ']'); }
    /// Of the innermost object or array.
    JsonWriter& end();
    JsonWriter& text(std::string_view name, std::string_view value) { return literal(name, quoted(value)); }
    JsonWriter& item(std::string_view value) { return text({}, value); }
    JsonWriter& number(std::string_view name, std::int64_t value) { return literal(name, std::to_string(value)); }
    /// `json` is written as it stands, so it must be a constant of the program.
    JsonWriter& literal(std::string_view name, std::string_view json);

    /// With all that is still open closed.
    [[nodiscard]] std::string str() const { return m_text + std::string(m_closers.rbegin(), m_closers.rend()); }
    /// A JSON string. A byte that is not valid UTF-8 becomes U+FFFD.
    [[nodiscard]] static std::string quoted(std::string_view text);

private:
    JsonWriter& open(std::string_view name, char opener, char closer);

    std::string m_text = "{";
    std::string m_closers = "}";
};

} // namespace tessarine::viewer::social
