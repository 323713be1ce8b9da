/*
 * Answers the economy's questions about what the open tasks want and counts the player's actions
 * against their goals. The questions about use, location and monster go through anyUnreached, and
 * the event handlers through count, both of which take a predicate over goals and walk the
 * designed tasks; plots are consulted just for drop chances. Counting marks tasks and saves them
 * but ends none, since completion belongs to the check in TaskFlow. Generated goals are counted
 * separately, when a location is played.
 */
#include "viewer/economy/tasks/flow/TaskGoals.h"

#include "viewer/core/services/OnlineInterfaces.h"
#include "viewer/economy/items/GEItems.h"

namespace tessarine::viewer::economy {
namespace {

using Kind = Goal::Kind;

// Looser than it may seem: count is content with isOpen, while anyUnreached also demands
// Status::Open, so a task can gain progress before it makes anything wanted.
bool isRunning(const Task& task, int level) {
    return task.isOpen() && task.kind == Task::Kind::Ordinary && task.lowestLevel <= level;
}

/// What one goal makes of an item's chance; nothing when it does not care.
std::optional<float> chanceFor(const Goal& goal, int item, float taskChance, const Tasks& tasks) {
    // An empty result lets the caller go on to the next goal, whereas a value ends its search, so
    // the two must not be mixed up.
    if (goal.kind == Kind::Item && goal.target == item)
        return taskChance;
    if (goal.kind == Kind::Item && contains(goal.extraItems, item)) {
        const bool held = tasks.economy()->model.collections.getCollectedCount(item) > 0 ||
                          (tasks.items() && tasks.items()->hasItem(item));
        // The first copy of an extra item is certain, later ones follow the task. With a task
        // chance of 0.3, the result is 1 while the player has none and 0.3 once one is collected
        // or held.
        return held ? taskChance : 1;
    }
    const Collection* collection =
        goal.kind == Kind::Collection ? tasks.economy()->model.collections.findByName(goal.target) : nullptr;
    return collection && collection->countOfItem(item) == 0 ? std::optional(taskChance) : std::nullopt;
}

SearchTarget targetOf(const Goal& goal, const Tasks& tasks) {
    switch (goal.kind) {
    case Kind::Item:
        return {.item = goal.target};
    case Kind::Collection:
        return {.collection = goal.target};
    case Kind::UseItem: {
        const ItemInfoPtr item = tasks.items() ? tasks.items()->findItem(goal.target) : nullptr;
        // Leads to the item's monster just while the item is known and not yet usable; otherwise
        // the monster is -1.
        return {.monster = item && !item->usable ? item->monster : -1};
    }
    case Kind::Anomaly:
        return {.anomaly = goal.target, .location = valueAt(goal.places, 0, -1)};
    case Kind::Monster:
        return {.monster = valueAt(goal.places, 0, -1)};
    case Kind::Location:
        return {.location = goal.target};
    case Kind::Option:
        // There is no place to send the player to, so the goal's own state is entered here and
        // handled tells the caller that the search is done.
        tasks.ui[goal.onSearch.objectId].enter(goal.onSearch.state);
        return {.handled = true};
    case Kind::Stars:
        break;
    }
    return {};
}

} // namespace

SearchTarget TaskGoals::searchTarget() {
    Tasks& tasks = core();
    const Busy::Scope scope(tasks.busy);
    if (tasks.economy())
        tasks.selectFor(tasks.economy()->object.sender());
    // A selected generated goal goes before the current task.
    if (const GeneratedGoal* generated = elementAt(tasks.book.generatedGoals, tasks.currentGeneratedGoal))
        return {.location = generated->location};
    const TaskPtr task = tasks.currentTask();
    if (!task)
        return {};
    const int touched = tasks.ui[task->windowPart(Task::Window::Task, "table")].touchedCell();
    // A touched cell is an index into the goals: cell 2 asks for the third one. A negative cell
    // means no touch and falls back to nextGoal, while a cell beyond the goals gives an empty
    // target.
    const Goal* goal = touched >= 0 ? elementAt(task->goals, touched) : task->nextGoal();
    return goal ? targetOf(*goal, tasks) : SearchTarget();
}

float TaskGoals::itemDropChance(int item) {
    const Tasks& tasks = core();
    if (!tasks.economy())
        return 0;
    const int level = tasks.level();
    const float withoutText = tasks.object.getParamFloat("notif_p");
    // The first goal that cares about the item decides, with designed tasks before plots; chances
    // are never added up or compared.
    for (const std::vector<TaskPtr>* list : {&tasks.book.designed(), &tasks.book.plots}) {
        for (const TaskPtr& task : *list) {
            if (task->status != Task::Status::Open || task->dropChance <= 0 || task->lowestLevel > level ||
                task->kind == Task::Kind::LogEntry)
                continue;
            // A task without an id takes notif_p when that is positive: with notif_p 0.5 and a
            // dropChance of 0.2, the chance used is 0.5.
            const float own = task->id == kNoId && withoutText > 0 ? withoutText : task->dropChance;
            for (const Goal& goal : task->goals) {
                if (const std::optional<float> chance = chanceFor(goal, item, own, tasks))
                    return *chance;
            }
        }
    }
    return 0;
}

bool TaskGoals::isItemWanted(int item) {
    const Tasks& tasks = core();
    const auto asksLater = [item](const TaskPtr& task) {
        return task->kind != Task::Kind::LogEntry && task->status != Task::Status::Open && !task->isCompleted() &&
               std::ranges::any_of(task->goals,
                                   [item](const Goal& goal) { return goal.kind == Kind::Item && goal.target == item; });
    };
    // Without a drop chance a task can only be done with what is found anyway.
    const auto dependsOnIt = [&](const TaskPtr& task) {
        // The chance of 1 is a dummy, as just the presence of a result matters here.
        return task->status == Task::Status::Open && task->dropChance <= 0 &&
               std::ranges::any_of(task->goals,
                                   [&](const Goal& goal) { return chanceFor(goal, item, 1, tasks).has_value(); });
    };
    const std::vector<TaskPtr>& all = tasks.book.designed();
    // Wanted means that some task not yet opened or completed asks for the item, and that no
    // opened one without a drop chance relies on it. The economy is tested first because chanceFor
    // uses it without a check.
    return tasks.economy() && std::ranges::any_of(all, asksLater) && std::ranges::none_of(all, dependsOnIt);
}

bool TaskGoals::anyUnreached(const std::function<bool(const Goal&)>& passes) {
    // This test comes first so that predicates may use the economy freely, as the one in
    // isLocationWanted does.
    return core().economy() &&
           std::ranges::any_of(core().book.designed(), [&, level = core().level()](const TaskPtr& task) {
               return isRunning(*task, level) && task->status == Task::Status::Open &&
                      std::ranges::any_of(task->goals, [&](const Goal& goal) { return !goal.done && passes(goal); });
           });
}

bool TaskGoals::isUseWanted(int item) {
    return anyUnreached([item](const Goal& goal) { return goal.kind == Kind::UseItem && goal.target == item; });
}

bool TaskGoals::isLocationWanted(int location) {
    return anyUnreached([&](const Goal& goal) {
        // An item goal names no location, so it stands for the one where the item is found at the
        // player's level.
        if (goal.kind == Kind::Item)
            return core().economy()->model.locations.findLocationForItem(goal.target, core().level()) == location;
        return goal.kind == Kind::Location && goal.target == location;
    });
}

bool TaskGoals::isMonsterWanted(int monster) {
    return anyUnreached(
        [monster](const Goal& goal) { return goal.kind == Kind::Monster && goal.places.front() == monster; });
}

int TaskGoals::getLastOpenedTaskId() {
    const TaskBook& book = core().book;
    // The newest task is at the back of active, which is also why TaskHints::forLatest walks it in
    // reverse.
    return book.active.empty() ? kNoId : book.at(book.active.back())->id;
}

void TaskGoals::count(Kind kind, int amount, const std::function<bool(const Goal&)>& passes) {
    Tasks& tasks = core();
    if (!tasks.economy())
        return;
    const int level = tasks.level();
    for (const TaskPtr& task : tasks.book.designed()) {
        if (!isRunning(*task, level))
            continue;
        for (Goal& goal : task->goals) {
            if (goal.kind == kind && passes(goal)) {
                goal.countDown(amount);
                // Set for a matching goal even if it was already done, because done is not looked
                // at here.
                task->updated = task->dirty = true;
            }
        }
    }
    tasks.save();
}

void TaskGoals::onCollectionSold(int name) {
    // The largest int instead of 1, so that a single sale covers whatever count is left;
    // onItemUsed does the same.
    count(Kind::Collection, kMostInt, [name](const Goal& goal) { return goal.target == name; });
}

void TaskGoals::onItemUsed(int item) {
    count(Kind::UseItem, kMostInt, [item](const Goal& goal) { return goal.target == item; });
}

void TaskGoals::onAnomalyRemoved(int location, int anomaly, bool byItem) {
    if (core().anomaliesOverridden())
        return;
    count(Kind::Anomaly, 1, [&](const Goal& goal) {
        // A goal with kNoAnomaly as its target accepts any anomaly, but the location must still
        // count. Removal by an item counts just for goals with banishingCounts.
        return (goal.target == kNoAnomaly || goal.target == anomaly) && goal.countsAt(location) &&
               (!byItem || goal.banishingCounts);
    });
}

void TaskGoals::onMonsterDefeated(int monster) {
    count(Kind::Monster, 1, [monster](const Goal& goal) { return contains(goal.places, monster); });
}

void TaskGoals::onLocationPlayed(int location, int mode, int anomaly) {
    Tasks& tasks = core();
    const Busy::Scope scope(tasks.busy);
    for (GeneratedGoal& goal : tasks.book.generatedGoals) {
        // A mode below 1 accepts any: a goal with mode 0 counts a game in mode 3, one with mode 2
        // does not.
        if (goal.location == location && (goal.mode < 1 || goal.mode == mode) &&
            (goal.anomaly == GeneratedGoal::kWhateverAnomaly || goal.anomaly == anomaly))
            goal.remaining = minus(goal.remaining, 1);
    }
    int stars = 0;
    for (const char* key : {"last_game.last_star_time0", "last_game.last_star_combo0", "last_game.last_star_accuracy0"})
        stars = plus(stars, tasks.playerValue(key));
    count(Kind::Location, 1, [location](const Goal& goal) { return goal.target == location; });
    // The three values of the last game are summed, so 1, 0 and 1 take 2 off a star goal, wherever
    // the game was played.
    count(Kind::Stars, stars, [](const Goal&) { return true; });
    // Needed besides the saves in count, which returns early without an economy and would leave
    // the generated goals above unsaved.
    tasks.save();
}

void TaskGoals::scheduleReminder(int delaySeconds) {
    constexpr int kReminderPart = static_cast<int>(Sense::Reminder);
    Tasks& tasks = core();
    INotification* notifications = tasks.engine.singletons.notification;
    if (!notifications || tasks.object.getParamInt("usenotif", 1) == 0)
        return;
    const int title = tasks.object.getParamInt("notif", kNoId);
    // The earlier reminder is found by its text, kept in lastnotif. It is erased before the
    // search, so it goes even when no task has a new one to offer.
    notifications->EraseNotification(tasks.storedValues().getStr("lastnotif"), tasks.engine.getText(title));
    const int level = tasks.level();
    const std::vector<TaskPtr>& all = tasks.book.designed();
    const auto found = std::ranges::find_if(all, [&](const TaskPtr& task) {
        return isRunning(*task, level) && !tasks.engine.getText(task->id, kReminderPart).empty();
    });
    if (found == all.end())
        return;
    const int id = (*found)->id;
    // Must be the same text that the plan below refers to by row and part, or the next call could
    // not find that reminder to erase it.
    tasks.storedValues().setAttr("lastnotif", tasks.engine.getText(id, kReminderPart));
    notifications->plan({.delaySeconds = delaySeconds,
                         .titleRow = title,
                         .messageRow = id,
                         .messagePart = kReminderPart,
                         .eventData = id});
}

} // namespace tessarine::viewer::economy
