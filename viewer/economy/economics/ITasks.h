#pragma once

#include "viewer/core/ClassInfo.h"

#include <optional>

namespace tessarine::viewer::economy {

/// Where the goal that the player has selected can be reached. At most one thing is set; -1 is none.
struct SearchTarget {
    /// The task has sent the player on its own.
    bool handled = false;
    int item = kNoId;
    /// By its name.
    int collection = kNoId;
    /// -1 is any anomaly; `location` may say where.
    std::optional<int> anomaly = {};
    int monster = -1;
    int location = -1;
};

/// What the economy asks of the task organizer, and what it tells it.
class ITasks {
public:
    virtual ~ITasks() = default;

    [[nodiscard]] virtual SearchTarget searchTarget() = 0;
    /// The chance that the opened tasks give an item of being found; 0 when none wants it.
    [[nodiscard]] virtual float itemDropChance(int item) = 0;
    /// For a task that the player has not opened yet, while no open one depends on finding it.
    [[nodiscard]] virtual bool isItemWanted(int item) = 0;
    [[nodiscard]] virtual bool isUseWanted(int item) = 0;
    [[nodiscard]] virtual bool isLocationWanted(int location) = 0;
    [[nodiscard]] virtual bool isMonsterWanted(int monster) = 0;
    [[nodiscard]] virtual int getLastOpenedTaskId() = 0;

    virtual void onCollectionSold(int name) = 0;
    virtual void onItemUsed(int item) = 0;
    virtual void onAnomalyRemoved(int location, int anomaly, bool byItem) = 0;
    virtual void onMonsterDefeated(int monster) = 0;
    virtual void onLocationPlayed(int location, int mode, int anomaly) = 0;
    virtual void scheduleReminder(int delaySeconds) = 0;
};

} // namespace tessarine::viewer::economy
