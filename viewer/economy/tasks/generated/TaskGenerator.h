#pragma once

#include "viewer/economy/tasks/Tasks.h"

namespace tessarine::viewer::economy {

/// Hands out what has become due. Nothing happens without an economy.
class TaskGenerator {
public:
    explicit TaskGenerator(Tasks& tasks) : m_tasks(tasks), m_book(tasks.book), m_object(tasks.object) {}

    /// Designed tasks, mini-games and location goals.
    void generate() const;
    /// One question of the two queues. When all have been asked, they are asked again.
    void generateQuestion() const;
    /// Until there are that many, or just one when the parameter "gen_face" asks for a pose.
    void generatePlotTasks(int wanted) const;

private:
    /// Tells whether any has arrived or begun to wait.
    bool handOutDesigned(Economy& economy) const;
    void reopen(int index, const Economy& economy) const;
    void handOut(int index, Economy& economy) const;
    /// Those that a task brings along stay where the player can go until he has overcome them.
    void placeAnomalies(const Task& task, Economy& economy) const;
    /// False when no item can be asked for.
    bool generatePlotTask(Economy& economy) const;
    [[nodiscard]] Reward drawPlotReward() const;

    Tasks& m_tasks;
    TaskBook& m_book;
    GObject& m_object;
};

} // namespace tessarine::viewer::economy
