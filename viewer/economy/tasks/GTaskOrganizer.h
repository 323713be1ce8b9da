#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer {

/// Holds the designer's tasks.
class GTaskOrganizer : public GObject {
public:
    static constexpr ClassInfo kClass{"GTaskOrganizer", "taskorganizer", TypeCode{52}};

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
};

} // namespace tessarine::viewer
