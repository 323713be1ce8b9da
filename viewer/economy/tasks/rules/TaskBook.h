#pragma once

#include "viewer/economy/tasks/rules/MiniGames.h"
#include "viewer/economy/tasks/rules/Task.h"

#include <array>
#include <tuple>
#include <unordered_map>

namespace tessarine::viewer::economy {

/// A location to win, made at run time.
struct GeneratedGoal {
    static constexpr int kWhateverAnomaly = -2;

    int location = -1;
    /// The search mode that counts; any when below 1.
    int mode = 0;
    int anomaly = kWhateverAnomaly;
    int remaining = 1;
    bool fresh = true;
};

/// Everything that an organizer hands out, and one player's progress with it. It knows nothing of the scene.
/// A task's index is its position among the designed tasks; the plot tasks count on from there.
class TaskBook {
public:
    /// Tasks that are still there keep their progress.
    void define(const GData& params);

    [[nodiscard]] const std::vector<TaskPtr>& designed() const { return m_designed; }
    /// Null for an index that names none.
    [[nodiscard]] TaskPtr at(int index) const;
    /// Of the first designed task with that id; -1 without one.
    [[nodiscard]] int indexOf(int id) const;
    /// -1 for a plot task that is gone.
    [[nodiscard]] int indexOf(const Task& task) const;
    [[nodiscard]] TaskPtr find(int id) const { return at(indexOf(id)); }
    /// Ids that name no task are passed over.
    template <typename Test>
    [[nodiscard]] bool allOf(const std::vector<int>& ids, Test test) const {
        return std::ranges::all_of(ids, [&](int id) { return indexOf(id) < 0 || test(*find(id)); });
    }
    /// Makes a task the one that arrived last.
    void noteArrival(int index);
    /// Drops all progress, since not all of it is in the saved game.
    void forgetPlayer();
    /// As if it had never been received.
    void takeBack(int index);

    /// The indices of the received tasks, in the order of their arrival.
    std::vector<int> active;
    std::vector<TaskPtr> plots;
    std::vector<GeneratedGoal> generatedGoals;
    MiniGames games;
    /// Of the tasks whose completion window has been shown, until its button asks for it.
    int dueExp = 0;
    /// The ids of the tasks whose end the player has yet to see: the lost ones, and the won ones.
    std::array<std::vector<int>, 2> unseenEnds;

    /// What the buttons of open windows will ask for: the experience, and the rewards of the two guessing games.
    using Due = std::tuple<int, bool, bool>;
    [[nodiscard]] Due due() const { return {dueExp, games.guessWho.rewardPending, games.guessYear.rewardPending}; }

    /// How many logbook entries are unlocked, and the last of them. Its category is -1 once the player has looked.
    int logCount = 0;
    int lastLogIndex = -1;
    int lastLogCategory = -1;

private:
    std::vector<TaskPtr> m_designed;
    std::unordered_map<int, int> m_indices;
};

} // namespace tessarine::viewer::economy
