/*
 * Tests whether tasks may arrive or be completed. `canActivate` builds on `canUnlock`, so a rule
 * added to the latter binds both. `canComplete` first tests everything around the task and then
 * goes through its goals with `reach`, which writes to the task it is given. Many limits are
 * optional: a negative screen id or an empty state name restricts nothing.
 */
#include "viewer/economy/tasks/flow/TaskConditions.h"

#include "viewer/economy/items/GEItems.h"

namespace tessarine::viewer::economy {
namespace {

std::string valueOf(GObject& object, const std::string& parameter) {
    if (parameter.empty())
        return {};
    auto* options = object.as<GOptions>();
    if (!options)
        return object.getParam(parameter);
    options->ensureInit();
    // The options' own data goes before the player's value of the same name.
    return options->getData().hasPath(parameter) ? options->getStr(parameter) : options->getPlayerStr(parameter);
}

} // namespace

bool conditionsHold(const GObject& organizer, const std::vector<Condition>& conditions) {
    return std::ranges::all_of(conditions, [&](const Condition& condition) {
        GObject* object = organizer.getObject(condition.objectId);
        // Comes before the negation, so a missing object satisfies a negated condition too.
        if (!object)
            return true;
        // An empty state fits any, and an object without parameters passes the comparison of
        // values. The negation applies to both tests together: with a state and a value given, a
        // negated condition holds as soon as one of them differs.
        const bool matches =
            (condition.state.empty() || object->getStateName() == condition.state) &&
            (!object->hasParams() || compareValues(valueOf(*object, condition.parameter), condition.value) == 0);
        return matches != condition.negated;
    });
}

bool TaskConditions::isInState(const StateTarget& wanted) const {
    const GObject* object = wanted.state.empty() ? nullptr : m_tasks.object.getObject(wanted.objectId);
    return !object || object->isState(wanted.state);
}

bool TaskConditions::isOnScreen(const Gate& gate) const {
    // With `screen` 12 only screen 12 passes, and with `notScreen` 12 every screen but that one.
    return (gate.screen < 0 || gate.screen == m_screenId) && (gate.notScreen < 0 || gate.notScreen != m_screenId);
}

bool TaskConditions::canUnlock(const Task& task) const {
    const Locations& locations = m_economy.model.locations;
    const TaskBook& book = m_tasks.book;
    return task.lowestLevel <= m_economy.level() &&
           book.allOf(task.arrival.completedTasks, std::mem_fn(&Task::isCompleted)) &&
           book.allOf(task.arrival.receivedTasks,
                      [](const Task& each) { return each.status != Task::Status::NotReceived; }) &&
           book.allOf(task.uncompletedTasks, std::not_fn(&Task::isCompleted)) &&
           (task.anomalyOnMap == kNoAnomaly || locations.findAnomalyLocation(task.anomalyOnMap) >= 0) &&
           (task.location == -1 || locations.getLocationSkillLevel(task.location, m_economy.level()) >= task.skill) &&
           isInState(task.arrival.objectInState);
}

bool TaskConditions::canActivate(const Task& task) const {
    // Log entries never pass here. For them there is `canUnlock` alone.
    return task.suitsLevel(m_economy.level()) && task.reuse != Task::Reuse::OnlyAsNext &&
           task.kind != Task::Kind::LogEntry && canUnlock(task) &&
           (task.mostEnergy == -1 || m_economy.model.resources.energy <= task.mostEnergy) && isOnScreen(task.arrival) &&
           holdsItems(task) && !(m_economy.model.effects.getAnomalyOverride() && task.hasGoal(Goal::Kind::Anomaly)) &&
           !waitsForCollection(task) && conditionsHold(m_tasks.object, task.arrival.conditions);
}

bool TaskConditions::holdsItems(const Task& task) const {
    return std::ranges::all_of(task.collectedItems,
                               [this](int id) { return m_economy.model.collections.hasCollectedItem(id); }) &&
           std::ranges::all_of(task.ownedItems, [items = m_economy.items()](int id) {
               // An item that has been used up still counts as owned, and without an items object
               // this test is passed.
               return !items || items->hasItem(id) || items->isUsedUp(id);
           });
}

// Only a goal with something left to collect makes the task wait. On the listed side any
// collection goal blocks it, however much of it remains.
bool TaskConditions::waitsForCollection(const Task& task) const {
    const auto wantsToBeAlone = [](const Goal& goal) {
        return goal.kind == Goal::Kind::Collection && goal.remaining > 0;
    };
    return std::ranges::any_of(task.goals, wantsToBeAlone) &&
           std::ranges::any_of(m_tasks.listed.taskIndices(), [this](int index) {
               const TaskPtr listed = m_tasks.book.at(index);
               return listed && listed->hasGoal(Goal::Kind::Collection);
           });
}

int TaskConditions::heldFor(const Goal& goal) const {
    const int owned = m_items ? m_items->getItemCount(goal.target) : 0;
    // The two counts are never added. For 3 remaining, 2 in the items window and 5 in the
    // collections give 5, while 2 and 2 give 2, which is not enough.
    return owned >= goal.remaining ? owned : m_economy.model.collections.getCollectedCount(goal.target);
}

void TaskConditions::raiseMetGoals(Task& task) const {
    for (Goal& goal : task.goals) {
        const ItemInfoPtr item = m_items ? m_items->findItem(goal.target) : nullptr;
        // A goal is raised only if more of the item can be had; otherwise the player could never
        // reach it. For an item that is not known here, the findable items decide.
        const bool isToBeHad = item ? item->uniqueness == ItemInfo::Uniqueness::Ordinary
                                    : m_economy.model.findableItems().contains(goal.target);
        // With 2 remaining and 4 held, the goal becomes 5.
        if (goal.kind == Goal::Kind::Item && isToBeHad && heldFor(goal) >= goal.remaining)
            goal.remaining = plus(heldFor(goal), 1);
    }
}

bool TaskConditions::reach(Task& task, Goal& goal) const {
    bool reached = goal.done;
    // Tested before the count, since a used-up item may no longer be held in the number that the
    // goal asks for.
    if (goal.isAboutItem() && m_items && m_items->isUsedUp(goal.target)) {
        reached = true;
    } else if (goal.kind == Goal::Kind::Item) {
        // Replaces the earlier result, so an item goal that was once done must still be covered by
        // what is held now. Options and stars, in contrast, stay reached.
        reached = heldFor(goal) >= goal.remaining;
        task.updated = task.updated || reached;
    } else if (goal.kind == Goal::Kind::Option) {
        reached = reached || m_tasks.playerValue(goal.optionKey) >= goal.total;
    } else if (goal.kind == Goal::Kind::Stars) {
        reached = reached || goal.remaining <= 0;
    }
    // Marks the task as changed only the first time that the goal is found reached.
    if (reached && !std::exchange(goal.done, true))
        task.dirty = true;
    return reached;
}

bool TaskConditions::canComplete(Task& task) const {
    const TaskBook& book = m_tasks.book;
    // Any of these ends the test before the goals are looked at, so no goal is marked done while,
    // for example, the player is on the wrong screen.
    if (!task.isOpen() || task.kind == Task::Kind::Question || (!task.checksNew && task.status == Task::Status::New) ||
        (task.anomalyPlayed >= 0 && task.anomalyPlayed != m_economy.session.lastPlayAnomaly) ||
        !isOnScreen(task.completion) || !isInState(task.completion.objectInState) ||
        !book.allOf(task.completion.completedTasks, std::mem_fn(&Task::isCompleted)) ||
        !book.allOf(task.completion.receivedTasks, std::mem_fn(&Task::isOpen)) ||
        !conditionsHold(m_tasks.object, task.completion.conditions))
        return false;
    bool allReached = true;
    // `reach` stands on the left of the `&&` so that it runs for each goal. The other way round,
    // the goals after the first unreached one would not be marked. A task without goals counts as
    // reached.
    for (Goal& goal : task.goals)
        allReached = reach(task, goal) && allReached;
    return allReached;
}

} // namespace tessarine::viewer::economy
