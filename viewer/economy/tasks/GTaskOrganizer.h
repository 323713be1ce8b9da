#pragma once

#include "viewer/core/scene/Keeper.h"
#include "viewer/economy/tasks/flow/TaskGoals.h"

namespace tessarine::viewer {

/// Hands out tasks, lists them, checks and pays them. Its states are commands; see `TaskCommands.cpp`.
class GTaskOrganizer : public GObject, public Keeper, public economy::TaskGoals {
public:
    static constexpr ClassInfo kClass{"GTaskOrganizer", "taskorganizer", TypeCode{52}};

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void start() override;
    void timer(float dt) override;
    void getResources(ResourceLists& lists) override;
    void sayToAll(Broadcast message) override;
    economy::Tasks& core() override;

protected:
    void readParams() override { m_tasks.define(); }
    int enterNamedState(std::string_view name, GObject* sender) override;
    void enterState(int code) override;

private:
    /// What the buttons of the open windows would ask for.
    void payWhatIsDue();
    /// The same for those of another run of the game.
    void takeOverRewards();
    /// Reminds the player of a logbook entry that has not been looked at.
    void announceUnreadEntry();
    void validate();

    economy::Tasks m_tasks{*this};
    bool m_validated = false;
};

} // namespace tessarine::viewer
