/*
 * Works out how one goal of a task is shown: picture, text, count, whether it is done, and the
 * buttons on offer. Goals about items take their state from the player's inventory and
 * collections, the others from the goal itself. The economy, where there is one, then supplies the
 * names of places, monsters and anomalies.
 */
#include "viewer/economy/tasks/views/GoalLook.h"

#include "viewer/economy/items/GEItems.h"

namespace tessarine::viewer::economy {
namespace {

using Kind = Goal::Kind;

/// The goals whose target is a text row.
GoalLook lookOfThing(const Goal& goal, const Tasks& tasks) {
    GoalLook look{pictureOf(tasks.engine, goal.target), goal.target, Sense::Description, goal.done};
    const ItemInfoPtr item = tasks.items()->findItem(goal.target);
    const int owned = tasks.items()->getItemCount(goal.target);
    // Reads look.done at the moment of the call, so done has to be settled before the first offer.
    const auto offer = [&](std::string_view button) {
        if (!look.done)
            look.buttons.push_back(button);
    };
    if (goal.kind == Kind::Item) {
        const Economy* economy = tasks.economy();
        const int held = std::max(owned, economy ? economy->model.collections.getCollectedCount(goal.target) : 0);
        // Also done when neither an item nor an economy exists to fulfil the goal.
        look.done = held >= goal.remaining || (!item && !economy) || tasks.items()->isUsedUp(goal.target);
        // Holding 7 of 5 shows as 5 of 5, and a negative demand does not pull the count below 0.
        look.count = {std::min(held, std::max(goal.remaining, 0)), goal.remaining};
        offer("find");
        if (item && item->isForSale())
            offer("buy");
    } else if (goal.kind == Kind::Collection) {
        look.count = {goal.done ? 1 : 0, 1};
        offer("coll");
    } else if (item) {
        if (owned <= 0 || item->usable)
            offer(owned <= 0 ? "shop" : "inv");
        // Bypasses offer, so this button stays on a goal that is done.
        if (!item->usable)
            look.buttons.emplace_back("find");
    }
    return look;
}

void describeAnomaly(GoalLook& look, const Goal& goal, const Locations& locations) {
    const int own = valueAt(locations.anomalyKinds(), goal.target, {}).textId;
    // The first anomaly's text also has the words for any anomaly.
    look.text = own >= 0 ? own : valueAt(locations.anomalyKinds(), 0, {}).textId;
    look.sense = own >= 0 ? Sense::Description : Sense::Closing;
    // With no location to lead to, the find button goes.
    if (locations.findAnomalyLocation(goal.target) < 0)
        look.buttons.clear();
}

void describePlace(GoalLook& look, const Goal& goal, const EconomyModel& model) {
    if (goal.kind == Kind::Anomaly) {
        describeAnomaly(look, goal, model.locations);
    } else if (goal.kind == Kind::Monster) {
        // A monster goal must have at least one place.
        const Monster* monster = elementAt(model.monsters, goal.places.front());
        look.text = monster ? monster->name : kNoId;
    } else if (const Location* location = model.locations.at(goal.target)) {
        look.text = location->name;
    }
}

} // namespace

GoalLook lookOfGoal(const Goal& goal, const Task& task, const Tasks& tasks) {
    if (goal.kind == Kind::Item || goal.kind == Kind::Collection || goal.kind == Kind::UseItem)
        return lookOfThing(goal, tasks);
    GoalLook look{.icon = tasks.iconOf(task), .text = goal.optionText, .done = goal.done, .buttons = {"find"}};
    if (goal.kind == Kind::Option) {
        look.count = {tasks.playerValue(goal.optionKey), goal.total};
    } else if (goal.kind == Kind::Anomaly || goal.kind == Kind::Stars) {
        // With a total of 5 and 2 remaining, this shows 3 of 5.
        look.count = {minus(goal.total, goal.remaining), goal.total};
        look.done = goal.done || goal.remaining <= 0;
    }
    // Without an economy the goal keeps its option text.
    if (const Economy* economy = tasks.economy())
        describePlace(look, goal, economy->model);
    return look;
}

} // namespace tessarine::viewer::economy
