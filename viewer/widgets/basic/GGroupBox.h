#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer {

/// Makes radio buttons of the check boxes that are its children.
class GGroupBox : public GObject {
public:
    static constexpr ClassInfo kClass{"GGroupBox", "groupbox", TypeCode::GroupBox};

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }

    void draw(IGRender& render) override;
    int say(GObject* from, Message message, int value) override;
};

} // namespace tessarine::viewer
