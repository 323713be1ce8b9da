/*
 * Builds the task table from a TaskBook in one pass of the constructor: designed tasks first, then
 * plot tasks, mini-games and generated goals. Each row goes to the top or the bottom of a deque,
 * so the order of the calls decides the order of the table. What is fresh and added last stands
 * highest.
 */
#include "viewer/economy/tasks/rules/TaskRows.h"

#include <numeric>

namespace tessarine::viewer::economy {
namespace {

using Order = TaskRows::Order;
using Kind = TaskRow::Kind;

std::vector<int> walkOrder(const TaskBook& book, Order order) {
    // The other orders follow arrival, and so see no task that is missing from the active list.
    if (order != Order::NewFirst && order != Order::AsDesigned)
        return book.active;
    std::vector<int> all(book.designed().size());
    std::iota(all.begin(), all.end(), 0);
    return all;
}

} // namespace

TaskRows::TaskRows(const TaskBook& book, const Rules& rules) {
    addDesigned(book, rules);
    for (int plot = 0; plot < countOf(book.plots); ++plot)
        add({Kind::Task, countOf(book.designed()) + plot}, false);
    const MiniGames& games = book.games;
    for (const auto& [game, kind] : {std::pair{&games.guessWho, Kind::GuessWho},
                                     {&games.guessYear, Kind::GuessYear},
                                     {&games.roulette, Kind::Roulette},
                                     {&games.eraser, Kind::Eraser}}) {
        if (game->isSet())
            add({kind}, game->fresh);
    }
    for (int index = 0; const GeneratedGoal& goal : book.generatedGoals)
        add({Kind::GeneratedGoal, index++}, goal.fresh);
}

void TaskRows::addDesigned(const TaskBook& book, const Rules& rules) {
    const Order order = rules.order;
    const bool newFirst =
        order == Order::NewFirst || order == Order::NewFirstByArrival || order == Order::CompletedFirst;
    // These go on top one after the other, so the last ends up first.
    std::deque<int> unseen;
    for (const int index : walkOrder(book, order)) {
        Task& task = **elementAt(book.designed(), index);
        if (task.status == Task::Status::NotReceived || task.lowestLevel > rules.level ||
            task.kind == Task::Kind::LogEntry || (rules.anomaliesOverridden && task.hasGoal(Goal::Kind::Anomaly)))
            continue;
        if (task.hidden && task.isOpen()) {
            if (task.status == Task::Status::New)
                task.setStatus(Task::Status::Open, task.updated);
            hidden.push_back(index);
        } else if (rules.isHiddenInMarket && rules.isHiddenInMarket(task)) {
            continue;
        } else if (!task.isOpen() && !task.awaitsPayment()) {
            // Finished tasks get no row but still count. Those filtered out further up do not.
            completedCount += task.isCompleted() ? 1 : 0;
        } else if (newFirst && (task.status == Task::Status::New || task.updated)) {
            // With CompletedFirst, new A, completed B and new C in this order make the queue C, A,
            // B. Pushed to the top one by one, they read B, A, C.
            order == Order::CompletedFirst && !task.isCompleted() ? unseen.push_front(index) : unseen.push_back(index);
        } else {
            add({Kind::Task, index}, order == Order::LatestFirst);
        }
    }
    for (const int index : unseen)
        add({Kind::Task, index}, true);
    // Taken before the constructor adds the other kinds, so it counts the rows of designed tasks
    // alone.
    shownTasks = countOf(rows);
}

std::vector<int> TaskRows::taskIndices() const {
    std::vector<int> indices;
    // Includes plot tasks, whose row index already counts on from the designed ones.
    for (const TaskRow row : rows) {
        if (row.kind == Kind::Task)
            indices.push_back(row.index);
    }
    return indices;
}

} // namespace tessarine::viewer::economy
