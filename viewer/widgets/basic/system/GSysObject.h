#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer {

/// Lets scripts switch features of the system. Of these the desktop has only the routing of the mouse wheel.
class GSysObject : public GObject {
public:
    static constexpr ClassInfo kClass{"GSysObject", "sys", TypeCode{83}};
    enum class State { Idle, ShowStatusBar, HideStatusBar, ImmersiveOn, ImmersiveOff, WheelToPage, WheelToScene };

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

protected:
    int enterNamedState(std::string_view name, GObject* sender) override;
    void enterState(int code) override;
    /// For a platform that has the feature.
    virtual void switchFeature(State) {}
};

} // namespace tessarine::viewer
