#pragma once

#include "viewer/base/GData.h"

// Reading and writing whole elements of parameters and of the saved game. Going from element to element is far quicker
// than a dotted path for each value.

namespace tessarine::viewer::economy {

/// A name such as "loc12".
[[nodiscard]] inline std::string numbered(std::string_view stem, int number, std::string_view ending = {}) {
    return std::string(stem).append(std::to_string(number)).append(ending);
}

/// Also true of an empty text.
[[nodiscard]] inline bool isAllDigits(std::string_view text) {
    return text.find_first_not_of("0123456789") == std::string_view::npos;
}

[[nodiscard]] inline const GData& emptyElement() {
    static const GData empty;
    return empty;
}

/// A missing child reads as one without values.
[[nodiscard]] inline const GData& childOf(const GData& element, std::string_view tag) {
    const GData* child = element.findChild(tag);
    return child ? *child : emptyElement();
}

inline void put(GData& element, std::string_view name, std::int64_t value) {
    element.setAttr(name, std::to_string(value));
}

/// An empty text leaves no attribute.
inline void putOrRemove(GData& element, std::string_view name, std::string_view text) {
    if (text.empty())
        element.removeAttr(name);
    else
        element.setAttr(name, text);
}

/// One record for each child of a tag.
template <typename Read>
[[nodiscard]] auto readGroup(const GData& element, std::string_view tag, Read read) {
    std::vector<decltype(read(element))> records;
    const GDataGroup group = element.findGroup(tag);
    records.reserve(group.size());
    for (const GDataPtr& child : group)
        records.push_back(read(*child));
    return records;
}

} // namespace tessarine::viewer::economy
