#pragma once

#include "viewer/economy/tasks/Tasks.h"

namespace tessarine::viewer::economy {

/// What the row of a goal shows.
struct GoalLook {
    int icon = kNoId;
    int text = kNoId;
    Sense sense = Sense::Name;
    bool done = false;
    /// The parameters of the row that name the buttons to show.
    std::vector<std::string_view> buttons = {};
    /// So many of so many.
    std::optional<std::pair<int, int>> count = {};
};

/// The organizer must have an items window.
[[nodiscard]] GoalLook lookOfGoal(const Goal& goal, const Task& task, const Tasks& tasks);

} // namespace tessarine::viewer::economy
