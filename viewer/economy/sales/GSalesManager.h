#pragma once

#include "viewer/core/GObject.h"
#include "viewer/economy/sales/SalesEvent.h"

namespace tessarine::viewer {

/// Fires the sales events that fit the player's history, whenever it enters "check".
class GSalesManager : public GObject {
public:
    static constexpr ClassInfo kClass{"GSalesManager", "salesmanager", TypeCode{90}};
    enum class State { Idle, Check };

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

protected:
    void readParams() override;
    void enterState(int code) override;

private:
    /// The object that an event switches may initialise the manager again, so a check works on a copy of the groups.
    class Check;

    std::vector<economy::UsersGroup> m_groups;
};

} // namespace tessarine::viewer
