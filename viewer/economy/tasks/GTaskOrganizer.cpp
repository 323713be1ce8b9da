/*
 * Connects the task system to the scene. Start, ticks, resource gathering and state changes arrive
 * here and are handed to one shared `Tasks` object, with each state code run as a command. Most
 * callbacks go through `core()`, which initialises the object and follows a change of player
 * before anything is read. Start and tick also pick up the rewards and ends that a load has found
 * left over.
 */
#include "viewer/economy/tasks/GTaskOrganizer.h"

#include "viewer/base/Log.h"
#include "viewer/economy/economics/EconomyAssets.h"
#include "viewer/economy/tasks/TaskCommands.h"
#include "viewer/economy/tasks/flow/TaskFlow.h"
#include "viewer/economy/tasks/generated/GuessGames.h"
#include "viewer/economy/tasks/views/TaskTable.h"
#include "viewer/economy/tasks/views/TaskWindows.h"

namespace tessarine::viewer {

using namespace economy;

StateNames GTaskOrganizer::stateNames() const {
    return taskCommandNames();
}

Tasks& GTaskOrganizer::core() {
    ensureInit();
    m_tasks.followPlayer();
    return m_tasks;
}

void GTaskOrganizer::start() {
    GObject::start();
    core().load();
    // This reads a flag that the load sets, so it has to come after it.
    takeOverRewards();
    announceUnreadEntry();
    if (!std::exchange(m_validated, true))
        validate();
}

void GTaskOrganizer::announceUnreadEntry() {
    const int category = m_tasks.book.lastLogCategory;
    if (category < 0 || m_tasks.busy || !m_tasks.ui["newlog"])
        return;
    // While the scope is open, a save or a new definition asked for by the window is held back
    // until it has entered its state.
    const Busy::Scope scope(m_tasks.busy);
    setParamInt("filter", category);
    m_tasks.ui["newlog"].enterOnce("show");
}

void GTaskOrganizer::validate() {
    const Economy* economy = m_tasks.economy();
    const std::unordered_set<int> findable =
        economy ? economy->model.locations.findableItems() : std::unordered_set<int>();
    for (int index = 0; const TaskPtr& task : m_tasks.book.designed()) {
        for (const Goal& goal : task->goals) {
            if (economy && goal.kind == Goal::Kind::Item && !findable.contains(goal.target))
                warnDesigner(formatText("no location for item %d", goal.target));
        }
        // An id that leads to another position than the task's own is shared with another task.
        // The index goes up inside the comparison, so it counts each task whichever way the loop
        // goes on.
        if (m_tasks.book.indexOf(task->id) == index++)
            continue;
        if (task->id != kNoId)
            warnDesigner(formatText("duplicate task id %d", task->id));
        else
            logMessage("\n\n !!!!WARNING - duplicate task id %d \n\n", task->id);
    }
}

void GTaskOrganizer::timer(float dt) {
    GObject::timer(dt);
    if (core().takePlayerChange()) {
        takeOverRewards();
        state("refresh");
    }
    // Not before their windows have started.
    if (std::exchange(m_tasks.endsLeftBehind, false))
        TaskWindows(m_tasks).presentUnseenEnds();
    // The flag is cleared before the call, so a request made while the row is being shown waits
    // for the next tick instead of being lost.
    if (std::exchange(m_tasks.showPending, false)) {
        const Busy::Scope scope(m_tasks.busy);
        TaskTable(m_tasks).Show(m_tasks.currentRow, true);
    }
    // From here on a button may again change the selection through `selectFor`.
    m_tasks.hasJustSelected = false;
}

void GTaskOrganizer::getResources(ResourceLists& lists) {
    GObject::getResources(lists);
    addImageParams(lists, {"newtaskico", "readtaskico", "comptaskico", "tblico", "tblico2", "tblico3", "tblicoRoul",
                           "tblicoErase"});
    for (const TaskPtr& task : core().book.designed()) {
        for (const Picture kind : {Picture::Icon, Picture::Large, Picture::Closing})
            preload(lists, pictureOf(engine(), task->id, kind));
        for (const Goal& goal : task->goals) {
            if (goal.kind == Goal::Kind::Item || goal.kind == Goal::Kind::Collection ||
                goal.kind == Goal::Kind::UseItem)
                preload(lists, pictureOf(engine(), goal.target));
        }
    }
    for (const std::string_view key : {"aphorisms", "bonusesErase", "bonusErase"}) {
        for (const int row : params().getIntArray(key))
            preload(lists, pictureOf(engine(), row));
    }
    // Only an economy under another root has its images added here.
    if (const Economy* economy = m_tasks.economy(); economy && &economy->object.getRoot() != &getRoot())
        addEconomyImages(*economy, lists);
}

void GTaskOrganizer::sayToAll(Broadcast message) {
    if (message == Broadcast::Close)
        payWhatIsDue();
    GObject::sayToAll(message);
}

void GTaskOrganizer::takeOverRewards() {
    if (std::exchange(m_tasks.rewardsLeftBehind, false))
        payWhatIsDue();
}

void GTaskOrganizer::payWhatIsDue() {
    TaskFlow(core()).payDueExp();
    GuessGames(core()).payGuessWho();
    GuessGames(core()).payGuessYear();
}

int GTaskOrganizer::enterNamedState(std::string_view name, GObject* sender) {
    logStateRequest(*this, name, sender);
    return GObject::enterNamedState(name, sender);
}

void GTaskOrganizer::enterState(int code) {
    ensureInit();
    // Recorded before the command runs, since a command can ask for a further state, which then
    // has to be recorded after this one.
    recordState(code);
    runTaskCommand(core(), code);
}

} // namespace tessarine::viewer
