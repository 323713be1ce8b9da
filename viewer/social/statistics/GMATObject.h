#pragma once

#include "viewer/core/scene/Keeper.h"

namespace tessarine::viewer::social {

/// Lets a script report the action "aid" to the platform's attribution tracker. On the desktop it only logs.
class GMATObject : public GObject, public Keeper {
public:
    static constexpr ClassInfo kClass{"GMATObject", "mobileapptracker", TypeCode{76}};
    enum class State { Idle, Update, TrackAction };

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void start() override;

protected:
    void enterState(int code) override;

private:
    void trackAction() const;
};

} // namespace tessarine::viewer::social
