#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Json {
class Value;
}

namespace tessarine::viewer::social {

/// A place in a served JSON document, which it keeps alive. Whatever is missing or of another type reads as null, so no
/// shape of an answer can fail the reader.
class JsonView {
public:
    JsonView() = default;
    /// Null for a text that is no JSON.
    [[nodiscard]] static JsonView parse(std::string_view text);

    [[nodiscard]] JsonView operator[](std::string_view member) const;
    /// Null beyond the end.
    [[nodiscard]] JsonView at(std::size_t index) const;
    /// Both are empty unless this is an array.
    [[nodiscard]] std::size_t size() const;
    [[nodiscard]] std::vector<JsonView> items() const;

    [[nodiscard]] bool isNull() const;
    /// Null, or an array or object with nothing in it.
    [[nodiscard]] bool isEmpty() const;
    [[nodiscard]] bool isArray() const;
    [[nodiscard]] bool isString() const;
    /// True, or a number other than 0.
    [[nodiscard]] bool isTrue() const;

    /// A string, or a number or truth value written out.
    [[nodiscard]] std::string text() const;
    /// A number without its fraction, and the nearest `int` to one that is too large.
    [[nodiscard]] int toInt() const;
    /// Nothing unless this is a whole number that an `int` holds.
    [[nodiscard]] std::optional<int> exactInt() const;

private:
    explicit JsonView(std::shared_ptr<const Json::Value> value) : m_value(std::move(value)) {}
    [[nodiscard]] JsonView inner(const Json::Value* value) const { return JsonView({m_value, value}); }

    std::shared_ptr<const Json::Value> m_value;
};

} // namespace tessarine::viewer::social
