#pragma once

#include "viewer/core/GObject.h"

#include <map>

namespace tessarine::viewer {

/// Makes scene objects by the "type" that scene files give them.
class GFactory {
public:
    /// False, and logged, when the tag is taken, or another class has the same `TypeCode`.
    template <typename T>
    bool Register(std::string_view tag = T::kClass.tag);
    /// The engine owns the new object. Null, and logged, for a tag that is not registered.
    GObject* Create(std::string_view tag, Engine& engine, GDataPtr params) const;
    [[nodiscard]] std::vector<std::string> tags() const;

private:
    using Creator = GObject& (*)(Engine&, GDataPtr);
    bool add(std::string_view tag, const ClassInfo& info, Creator creator);

    std::map<std::string, Creator, std::less<>> m_creators;
    std::map<TypeCode, std::string_view> m_classes;
};

} // namespace tessarine::viewer
