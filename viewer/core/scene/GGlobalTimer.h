#pragma once

#include "viewer/core/GObject.h"
#include "viewer/core/scene/Keeper.h"

namespace tessarine::viewer {

/// Sets states of other objects at a time of day: on any screen, and also when the game was closed meanwhile. The
/// deadlines are kept with the current player's options.
class GGlobalTimer : public GObject, public Keeper {
public:
    static constexpr ClassInfo kClass{"GGlobalTimer", "globaltimer", TypeCode::GlobalTimer};
    enum class State { Idle, Add, Clear };

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;
    void onLoaded() override;

    /// What the states of these names do with the object's own parameters, for another that shares it.
    void add(const GData& wanted);
    void clear(const GData& unwanted);
    /// The timer that puts that object into a state for one of its tasks; null without one.
    [[nodiscard]] GDataPtr timerOf(int objectId, std::string_view state, std::string_view taskId);
    /// Seconds until the time-out of a task of that object; 0 without one.
    [[nodiscard]] std::int64_t timeLeft(int objectId, std::string_view taskId);
    /// Those whose time is up and whose object is loaded.
    [[nodiscard]] GDataGroup dueTimers();
    void fire(const GDataPtr& timer);

protected:
    void enterState(int code) override;

private:
    [[nodiscard]] GData& timers();
    /// Takes the deadlines along when the clock has been set back.
    void followClock();

    /// Stands in for the options in a layout that has none.
    GData m_unsavedTimers;
};

} // namespace tessarine::viewer
