#pragma once

#include "viewer/economy/tasks/Tasks.h"

namespace tessarine::viewer::economy {

/// The tasks' side of the economy: what their goals want, and how they count what the player does.
class TaskGoals : public ITasks {
public:
    SearchTarget searchTarget() override;
    float itemDropChance(int item) override;
    bool isItemWanted(int item) override;
    bool isUseWanted(int item) override;
    bool isLocationWanted(int location) override;
    bool isMonsterWanted(int monster) override;
    int getLastOpenedTaskId() override;

    void onCollectionSold(int name) override;
    void onItemUsed(int item) override;
    void onAnomalyRemoved(int location, int anomaly, bool byItem) override;
    void onMonsterDefeated(int monster) override;
    void onLocationPlayed(int location, int mode, int anomaly) override;
    void scheduleReminder(int delaySeconds) override;

    /// Initialised.
    [[nodiscard]] virtual Tasks& core() = 0;

private:
    /// Counts down each goal of a kind that passes, in every open ordinary task.
    void count(Goal::Kind kind, int amount, const std::function<bool(const Goal&)>& passes);
    /// Whether a goal that is not done passes, in an ordinary task that the player has opened.
    [[nodiscard]] bool anyUnreached(const std::function<bool(const Goal&)>& passes);
};

} // namespace tessarine::viewer::economy
