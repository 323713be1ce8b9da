#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer {

/// Holds the designer's economy: locations, monsters, collections and items.
class GEconomics : public GObject {
public:
    static constexpr ClassInfo kClass{"GEconomics", "economics", TypeCode{50}};

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
};

} // namespace tessarine::viewer
