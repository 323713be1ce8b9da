#pragma once

#include "viewer/economy/economics/rules/Location.h"
#include "viewer/economy/tasks/rules/Goal.h"

namespace tessarine::viewer::economy {

/// A test of another object's state and parameter; as an action, what is to be set on it.
struct Condition {
    int objectId = kNoId;
    std::string state;
    std::string parameter;
    std::string value;
    bool negated = false;
};

/// A text to show, and what is done to an object with it.
struct Hint {
    int text = kNoId;
    int textObjectId = kNoId;
    Condition action = {};
};

/// What both the arrival and the completion of a task can depend on. The lists hold task ids.
struct Gate {
    std::vector<int> completedTasks;
    std::vector<int> receivedTasks;
    StateTarget objectInState;
    int screen = kNoId;
    int notScreen = kNoId;
    std::vector<Condition> conditions;
};

/// How far the player has come with a task. Its goals keep their own.
struct TaskProgress {
    enum class Status { NotReceived, New, Open, Completed, Waiting };

    Status status = Status::NotReceived;
    /// Something has happened that the player has not seen. A completed task has not been paid then.
    bool updated = false;
    /// The last hint that was given. Of a logbook entry: its number in the order of unlocking.
    int hintsShown = -1;
    /// The button with a question's right answer.
    int guessSlot = -1;
    bool timedOut = false;
    /// Seconds by which the next task's delay is shortened.
    int overtime = 0;
    /// The goal to point at next.
    int goalCursor = 0;
    /// Changed since the last save.
    bool dirty = false;
};

/// A "task" element, or a plot task that was made at run time.
struct Task : TaskProgress {
    enum class Kind { Ordinary = 0, LogEntry = 1, Question = 2 };
    enum class Reuse { Once = 0, Again = 1, OnlyAsNext = 2 };
    enum class Window { Task, Completion };
    static constexpr int kAnswers = 4;
    static constexpr int kPoses = 5;

    Task(GDataPtr element, bool checksNewByDefault);
    /// An open task to hold this many of an item, whose windows are named by the organizer's parameters.
    [[nodiscard]] static Task plot(GDataPtr organizerParams, int itemId, int count);

    /// The id of an object of one of its windows, by the name that it has in the task window.
    [[nodiscard]] int windowPart(Window window, std::string_view key) const;
    [[nodiscard]] bool isOpen() const { return status == Status::New || status == Status::Open; }
    [[nodiscard]] bool isCompleted() const { return status == Status::Completed; }
    [[nodiscard]] bool awaitsPayment() const { return isCompleted() && updated; }
    [[nodiscard]] bool hasGoal(Goal::Kind wanted) const { return positionOf(goals, wanted, &Goal::kind) >= 0; }
    [[nodiscard]] bool suitsLevel(int level) const {
        return level >= lowestLevel && (highestLevel == -1 || level <= highestLevel);
    }
    void setStatus(Status newStatus, bool unseen = false);
    /// For another round of a task that was completed.
    void resetGoals();
    /// The next goal that is not done, in turn; null without one.
    [[nodiscard]] const Goal* nextGoal();

    /// Holds the ids of its windows' objects.
    GDataPtr element;
    bool isPlot = false;
    /// A text row.
    int id;
    int titleText;
    int pose = -1;
    Kind kind;
    Reuse reuse;
    bool hidden;
    std::vector<int> hiddenInMarkets;
    int category;
    float dropChance;
    std::vector<Goal> goals;
    std::vector<Hint> hints;

    int lowestLevel;
    int highestLevel;
    Gate arrival;
    std::vector<int> uncompletedTasks;
    int anomalyOnMap;
    int location;
    int skill;
    std::vector<int> collectedItems;
    std::vector<int> ownedItems;
    int mostEnergy;
    int delaySeconds;
    std::vector<Condition> arrivalActions;

    Gate completion;
    int anomalyPlayed;
    /// Whether it is checked, and its time runs, before the player has opened it.
    bool checksNew;
    int timeLimitSeconds;
    bool carriesOvertime;
    int skipPrice;
    Reward reward;
    StateTarget onCompletion;
    std::vector<int> next;
};

/// Shared, since scripts may remove a plot task while it is being worked on.
using TaskPtr = std::shared_ptr<Task>;

} // namespace tessarine::viewer::economy
