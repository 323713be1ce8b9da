#pragma once

#include "viewer/core/GObject.h"
#include "viewer/core/options/KnownPlayer.h"
#include "viewer/core/services/ServiceInterfaces.h"

#include <deque>

namespace tessarine::viewer {

/// A queue of states for other objects, so that windows open one after another.
class GStatesManager : public GObject {
public:
    static constexpr ClassInfo kClass{"GStatesManager", "statesmanager", TypeCode::StatesManager};
    enum class State { Idle, AddStateLast, Next };

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    /// As "add_state_last" does with the object's own parameters, for another that shares it.
    void add(StateTarget target);

protected:
    void enterState(int code) override;

private:
    void runNext();

    std::deque<StateTarget> m_queue;
    /// What waits for one player is not set while another plays.
    OwnValues<std::deque<StateTarget>> m_queues;
    bool m_running = false;
    int m_nextsWaiting = 0;
};

} // namespace tessarine::viewer
