#pragma once

#include "viewer/economy/economics/Economy.h"
#include "viewer/economy/tasks/rules/TaskRows.h"
#include "viewer/economy/tasks/rules/TaskStorage.h"

#include <map>

namespace tessarine::viewer::economy {

/// What an organizer remembers of the current player's tasks while the game runs, beside its book. It outlasts a new
/// initialisation, and is not saved.
struct ShownTasks {
    TaskRows listed;
    /// The index of the task, or else of the generated goal, that was shown last.
    int current = -1;
    int currentGeneratedGoal = -1;
    /// Since the last tick.
    bool hasJustSelected = false;
    /// The index of the task in each window and each table of goals, by the object's id.
    std::map<int, int> shownIn;
    int currentRow = 0;
    /// The current row is to be shown with the next tick.
    bool showPending = false;
    /// The task that the next check completes without a test.
    int forced = -1;
    /// The book has rewards that another run of the game has left due. Their windows are not open.
    bool rewardsLeftBehind = false;
    /// The same for the ends that the player has yet to see.
    bool endsLeftBehind = false;
};

/// A task organizer in a running game: its book and its rows, tied to the saved game and the objects that it works
/// with. The flow and the windows of this folder are built on it.
class Tasks : public ShownTasks {
public:
    explicit Tasks(GObject& sceneObject);

    /// Reads the definitions and then loads. During an operation that waits for its end, and `load` does nothing.
    void define();
    void load();
    /// Loads when the player has changed since.
    void followPlayer();
    /// Tells once that this has happened.
    [[nodiscard]] bool takePlayerChange() { return m_values.takeChange(); }
    /// Once, when the outermost operation ends.
    void save();
    /// At once, so that no reward is in the saved game while it is still due there.
    void saveNow();
    /// The element of the player's values that is this organizer's.
    [[nodiscard]] GData& storedValues();

    /// Both are null when the organizer names none.
    [[nodiscard]] Economy* economy() const;
    [[nodiscard]] GEItems* items() const;
    /// 0 without an economy.
    [[nodiscard]] int level() const { return economy() ? economy()->level() : 0; }
    [[nodiscard]] bool anomaliesOverridden() const {
        return economy() && economy()->model.effects.getAnomalyOverride();
    }
    /// What the reputation adds to a reward.
    [[nodiscard]] int repShare(int amount) const {
        return economy() ? economy()->model.resources.getRepScaled(amount) : 0;
    }
    void earn(const Reward& reward) const;
    /// Opens a window at once, or when the player who is here now has come to its screen.
    void openWhenSeen(const Widget& window, std::function<void()> open);
    [[nodiscard]] int playerValue(std::string_view key) const {
        return engine.options() ? engine.options()->getPlayerInt(key) : 0;
    }
    [[nodiscard]] int iconOf(const Task& task) const;
    [[nodiscard]] TaskPtr currentTask() const { return book.at(current); }
    void select(int taskIndex);
    /// For what a button asks: one in a task's window is about that task, though another has been shown since. What a
    /// script has selected just before stays.
    void selectFor(const GObject* button);
    /// The index of the task whose window or table an object is or lies in; of the current one without any.
    [[nodiscard]] int taskAround(const GObject* object) const;
    /// Adds 1 to a parameter that the game's scripts read.
    void countInParam(std::string_view key) const;

    GObject& object;
    Engine& engine;
    const Widgets ui;
    TaskBook book;
    /// Hold a scope of this while anything of the book is referred to across a state change.
    Busy busy;

private:
    void finishOperation();
    [[nodiscard]] TaskStorage storage();

    PlayerValues m_values;
    bool m_defineWaiting = false;
    bool m_saveWaiting = false;
    bool m_savedSinceLoad = false;
};

} // namespace tessarine::viewer::economy
