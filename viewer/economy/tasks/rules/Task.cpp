/*
 * Builds tasks from data elements and answers questions about their windows and goals. The read
 * functions turn groups of attributes into gates, goals and hints, which the constructor gathers
 * into one task. A plot task takes the same constructor with an empty element and is then filled
 * in by hand. Status and goal resets mark the task dirty so that the change is known to need
 * saving.
 */
#include "viewer/economy/tasks/rules/Task.h"

#include "viewer/economy/common/Elements.h"

namespace tessarine::viewer::economy {
namespace {

constexpr int kGoalGroups = 8;

Condition readCondition(const GData& element) {
    return {element.getInt("objEx", kNoId), element.getStr("stEx"), element.getStr("parEx"), element.getStr("valEx"),
            element.getBool("notEx")};
}

Hint readHint(const GData& element) {
    return {element.getInt("txt", kNoId),
            element.getInt("tobj", kNoId),
            {element.getInt("obj", kNoId), element.getStr("st"), element.getStr("par"), element.getStr("val")}};
}

Gate readArrival(const GData& task) {
    // Filled by position, so the order must follow the fields of Gate. Swapping the two id lists
    // or the two screens would still compile but reverse their meaning.
    return {task.getIntArray("before"),
            task.getIntArray("got"),
            {task.getInt("objBefore", kNoId), task.getStr("stBefore")},
            task.getInt("scr_before", kNoId),
            task.getInt("not_scr_before", kNoId),
            readGroup(task, "beforeex", readCondition)};
}

Gate readCompletion(const GData& task) {
    return {task.getIntArray("completed"),
            task.getIntArray("got_after"),
            {task.getInt("objAfter", kNoId), task.getStr("stAfter")},
            task.getInt("scr_after", kNoId),
            task.getInt("not_scr_after", kNoId),
            readGroup(task, "afterex", readCondition)};
}

std::vector<Goal> readGoals(const GData& task) {
    std::vector<Goal> goals;
    for (int group = 1; group <= kGoalGroups; ++group) {
        for (const GDataPtr& element : task.findGroup(numbered("subt", group))) {
            // Elements that ask for nothing are dropped, so a goal's position counts only the
            // goals that were kept, in group order.
            if (std::optional<Goal> goal = Goal::read(*element))
                goals.push_back(std::move(*goal));
        }
    }
    return goals;
}

std::vector<Hint> readHints(const GData& task) {
    std::vector<Hint> hints;
    // Plain texts come first and hints with actions after them, whatever their order in the data.
    for (const int text : task.getIntArray("hints"))
        hints.push_back({text});
    std::ranges::copy(readGroup(task, "hint", readHint), std::back_inserter(hints));
    return hints;
}

} // namespace

// The source is moved away at once, so the other members read from `element`. That works because
// members are initialised in the order of their declaration, which puts `element` first and `id`
// before `titleText`.
Task::Task(GDataPtr source, bool checksNewByDefault)
    : element(std::move(source)), id(element->getInt("id", kNoId)), titleText(id),
      kind(static_cast<Kind>(element->getInt("log"))), reuse(static_cast<Reuse>(element->getInt("reusable"))),
      hidden(element->getBool("hidden")), hiddenInMarkets(element->getIntArray("hidemarkets")),
      category(element->getInt("category", -1)), dropChance(element->getFloat("p")), goals(readGoals(*element)),
      hints(readHints(*element)), lowestLevel(element->getInt("lvl")), highestLevel(element->getInt("lvl_up", -1)),
      arrival(readArrival(*element)), uncompletedTasks(element->getIntArray("not")),
      anomalyOnMap(element->getInt("anomaly", kNoAnomaly)), location(element->getInt("location", -1)),
      skill(element->getInt("skill", -1)), collectedItems(element->getIntArray("col_before")),
      ownedItems(element->getIntArray("inv_before")), mostEnergy(element->getInt("en_max", -1)),
      delaySeconds(element->getInt("tmGen")), arrivalActions(readGroup(*element, "beforeact", readCondition)),
      completion(readCompletion(*element)), anomalyPlayed(element->getInt("anomaly_c", kNoAnomaly)),
      checksNew(element->getInt("checknew", checksNewByDefault ? 1 : 0) != 0), timeLimitSeconds(element->getInt("tm")),
      carriesOvertime(element->getBool("tmUseBG")),
      skipPrice(element->getInt("skipres2")), reward{{element->getInt("tres1"), element->getInt("tres2")},
                                                     element->getInt("texp"),
                                                     element->getFloat("trep")},
      onCompletion{element->getInt("obj", kNoId), element->getStr("st")}, next(element->getIntArray("next")) {}

Task Task::plot(GDataPtr organizerParams, int itemId, int count) {
    // The empty element leaves the gates, limits and goals at their defaults. The organizer's
    // parameters replace it only afterwards, so they name the windows without being read as task
    // attributes.
    Task task(std::make_shared<GData>(), true);
    task.element = std::move(organizerParams);
    task.isPlot = true;
    task.titleText = itemId;
    // The total stays 1, so a larger count makes keepsCount true and belongs in the saved game. A
    // reset would bring the goal back to 1.
    task.goals = {{.target = itemId, .remaining = count}};
    task.skipPrice = task.element->getInt("skipres2_2_g");
    task.status = Status::Open;
    return task;
}

int Task::windowPart(Window window, std::string_view key) const {
    // Plot tasks name their skip button as if it stood in the second window.
    const bool isSecond = window == Window::Completion || (isPlot && key.starts_with("skip"));
    // The key "skip" gives "skip" for a designed task's first window, "skip_2" for its second, and
    // "skip_2_g" for a plot task in either window.
    return element->getInt(std::string(key) + (isSecond ? "_2" : "") + (isPlot ? "_g" : ""), kNoId);
}

void Task::setStatus(Status newStatus, bool unseen) {
    status = newStatus;
    // Without `unseen` the mark is cleared, so a task set to completed that way does not await
    // payment.
    updated = unseen;
    dirty = true;
}

void Task::resetGoals() {
    for (Goal& goal : goals)
        goal.reset();
    dirty = true;
}

const Goal* Task::nextGoal() {
    for (std::size_t step = 0; step < goals.size(); ++step) {
        // The cursor may stand one past the end, and the remainder wraps it. With 3 goals, the
        // middle one done and the cursor at 1, goal 1 is skipped, goal 2 returned, and the next
        // call starts at goal 0. An empty list never enters the loop, so there is no division by
        // zero.
        const int position = goalCursor % countOf(goals);
        goalCursor = position + 1;
        if (!elementAt(goals, position)->done)
            return elementAt(goals, position);
    }
    // Reached after one full round without an open goal, in which case the first goal is given
    // although it is done.
    return elementAt(goals, 0);
}

} // namespace tessarine::viewer::economy
