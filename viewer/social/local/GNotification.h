#pragma once

#include "viewer/core/scene/Keeper.h"
#include "viewer/core/services/OnlineInterfaces.h"

namespace tessarine::viewer::social {

/// A platform's own notifications, among the engine's services. The desktop has none.
class ILocalNotifications {
public:
    struct Notification {
        std::uint16_t number = 0;
        std::string title;
        std::string message;
        /// Seconds since 1970.
        std::int64_t dueTime = 0;
        std::string eventData;
    };

    virtual ~ILocalNotifications() = default;
    virtual void schedule(const Notification& notification) = 0;
    virtual void erase(const std::string& message, const std::string& title) = 0;
    virtual void clearAll() = 0;
};

/// Plans reminders, after a delay or at a date and never at night, with the platform and as pushes of the cloud.
class GNotification : public INotification, public Keeper {
public:
    static constexpr ClassInfo kClass{"GNotification", "notification", TypeCode{46}};
    enum class State { Idle, Set, Clear, Erase };

    using INotification::INotification;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void onLoaded() override;
    void onOptionsCreate() override;
    void plan(const Reminder& reminder) override;
    void EraseNotification(const std::string& message, const std::string& title) override;

protected:
    void enterState(int code) override;

private:
    void ClearAllNotifications() const;
    void set();
    /// These two use up "name_add" and "notifnum".
    [[nodiscard]] std::string takeTitle();
    [[nodiscard]] std::uint16_t takeNumber();
    [[nodiscard]] std::string message() const;
    [[nodiscard]] std::int64_t dueTime() const;
    void scheduleLocally(const ILocalNotifications::Notification& notification) const;
    void schedulePush(const ILocalNotifications::Notification& notification);
};

} // namespace tessarine::viewer::social
