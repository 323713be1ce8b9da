#pragma once

#include "viewer/economy/tasks/Tasks.h"

namespace tessarine::viewer::economy {

/// Makes, shows and pays the goals that send the player to a location when there is little else to do.
class GeneratedGoals {
public:
    explicit GeneratedGoals(Tasks& tasks)
        : m_tasks(tasks), m_goals(tasks.book.generatedGoals), m_object(tasks.object) {}

    void generate(bool taskHasArrived) const;
    void show(int index) const;
    /// Tells whether one was reached.
    bool completeFirst() const;

private:
    [[nodiscard]] int countOpenRows() const;
    [[nodiscard]] Reward reward() const;
    void fillWindow(int location) const;

    Tasks& m_tasks;
    std::vector<GeneratedGoal>& m_goals;
    GObject& m_object;
};

} // namespace tessarine::viewer::economy
