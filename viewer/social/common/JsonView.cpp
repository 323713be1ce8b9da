/*
 * Reads JSON so that no missing member, wrong type or bad index can fail the caller. `parse` puts
 * the whole document behind a shared pointer, and each step inward returns a pointer to an inner
 * value that shares ownership of that document. A step that finds nothing yields a null pointer,
 * which the further calls test before they read.
 */
#include "viewer/social/common/JsonView.h"

#include "viewer/base/Json.h"

#include <algorithm>
#include <limits>

namespace tessarine::viewer::social {

JsonView JsonView::parse(std::string_view text) {
    Result<Json::Value> document = parseJson(text);
    return document ? JsonView(std::make_shared<const Json::Value>(std::move(*document))) : JsonView();
}

JsonView JsonView::operator[](std::string_view member) const {
    const bool isObject = m_value && m_value->isObject();
    return inner(isObject ? m_value->find(member.data(), member.data() + member.size()) : nullptr);
}

JsonView JsonView::at(std::size_t index) const {
    return inner(index < size() ? &(*m_value)[static_cast<Json::ArrayIndex>(index)] : nullptr);
}

std::size_t JsonView::size() const {
    return isArray() ? m_value->size() : 0;
}

std::vector<JsonView> JsonView::items() const {
    std::vector<JsonView> all;
    if (isArray()) {
        for (const Json::Value& item : *m_value)
            all.push_back(inner(&item));
    }
    return all;
}

bool JsonView::isNull() const {
    return !m_value || m_value->isNull();
}

bool JsonView::isEmpty() const {
    return !m_value || m_value->empty();
}

bool JsonView::isArray() const {
    return m_value && m_value->isArray();
}

bool JsonView::isString() const {
    return m_value && m_value->isString();
}

bool JsonView::isTrue() const {
    // The type is tested first because `asBool` of jsoncpp throws for a string.
    return m_value && (m_value->isBool() || m_value->isNumeric()) && m_value->asBool();
}

std::string JsonView::text() const {
    return m_value && !m_value->isArray() && !m_value->isObject() ? m_value->asString() : std::string();
}

int JsonView::toInt() const {
    using Limits = std::numeric_limits<int>;
    if (!m_value || !m_value->isNumeric())
        return 0;
    // Clamped while still a double, since casting one out of range is undefined: 3e9 gives
    // 2147483647, and -2.7 gives -2.
    return static_cast<int>(std::clamp<double>(m_value->asDouble(), Limits::min(), Limits::max()));
}

std::optional<int> JsonView::exactInt() const {
    // 5.5 and 3e9 both give nothing here, where `toInt` would bend them to fit.
    return m_value && m_value->isInt() ? std::optional(m_value->asInt()) : std::nullopt;
}

} // namespace tessarine::viewer::social
