#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer {

/// Stands for a phone's photo chooser. The desktop has none, so it only holds its parameters and children.
class GImagePicker : public GObject {
public:
    static constexpr ClassInfo kClass{"GImagePicker", "imagepicker", TypeCode{43}};

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
};

} // namespace tessarine::viewer
