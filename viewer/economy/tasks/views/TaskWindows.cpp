/*
 * Fills the windows of open and ended tasks through the parts that each task names. showTaskWindow
 * and showCompletionWindow share showCommonParts, which also records in shownIn which task an
 * object shows. An end goes through presentEnd, which notes it in the book's unseenEnds, and
 * openEnd, which waits for the screen and strikes the note out when the window opens. Notes that
 * remain are taken up by presentUnseenEnds.
 */
#include "viewer/economy/tasks/views/TaskWindows.h"

#include "viewer/economy/common/Elements.h"
#include "viewer/economy/tasks/flow/TaskTimers.h"
#include "viewer/widgets/basic/displays/CounterValue.h"
#include "viewer/widgets/table/GTable.h"

namespace tessarine::viewer::economy {
namespace {

using Window = Task::Window;

// A pose counts from 0 and its state from 1, so pose 0 enters "char_1". A negative pose leaves the
// given state.
std::string posed(const Task& task, std::string_view state) {
    return task.pose >= 0 ? numbered("char_", plus(task.pose, 1)) : std::string(state);
}

} // namespace

void TaskWindows::showCommonParts(const Task& task, Window window) const {
    const bool hasEnded = window == Window::Completion;
    // In a part of another window, or without one of its own, it is what the buttons around it are about.
    const GObject* own = part(task, window, "who").object();
    if (!own && !hasEnded)
        m_tasks.shownIn.clear();
    // Clears the entries of the window and of all that holds it, which would otherwise go on
    // naming the task shown there before.
    for (; own; own = own->parent())
        m_tasks.shownIn.erase(own->id());
    for (const std::string_view key : {"who", "table"}) {
        if (const Widget shown = part(task, window, key))
            m_tasks.shownIn[shown.object()->id()] = m_tasks.book.indexOf(task);
    }
    part(task, window, "idobj").showText(task.titleText);
    part(task, window, "dscobj").showText(task.id, hasEnded ? Sense::Closing : Sense::Description);
    part(task, window, "face").showPicture(task.id, hasEnded ? Picture::Closing : Picture::Large);
    const Reward& reward = task.reward;
    for (const auto& [key, amount] :
         {std::pair{"cntRes1", reward.price.res1}, {"cntRes2", reward.price.res2}, {"cntExp", reward.exp}})
        part(task, window, key).showValue(amount).setVisible(amount > 0);
    part(task, window, "cntRes1Rep").showValue(m_tasks.repShare(reward.price.res1));
    part(task, window, "cntExpRep").showValue(m_tasks.repShare(reward.exp));
    setTimeLeft(part(task, window, "tmTimer").object(), TaskTimers(m_tasks).secondsLeft(task) * kMillisecondsPerSecond);
    GTable* goals = part(task, window, "table").emptiedTable();
    // Adds one copy of the template per goal, and none when the table or "etaskitem" is missing.
    if (const Widget row = m_tasks.ui["etaskitem"]; goals && row)
        addTemplateCells(*goals, *row.object(), countOf(task.goals));
}

void TaskWindows::showTaskWindow(Task& task, std::string_view state) const {
    showCommonParts(task, Window::Task);
    showHints(task);
    const bool canSkip = task.skipPrice > 0;
    part(task, Window::Task, "skipbuy").setVisible(canSkip);
    part(task, Window::Task, "skipprice").showValue(task.skipPrice).set("vis", canSkip ? 1 : 0);
    if (task.kind == Task::Kind::Question)
        showAnswers(task);
    if (!state.empty())
        part(task, Window::Task, "who").enter(posed(task, state));
}

void TaskWindows::showHints(const Task& task) const {
    // hintsShown is the index of the last hint on view. Of three hints, index 1 leaves one to buy
    // and gives 1, while index 2 gives 0.
    m_tasks.object.setParamInt("haveHints", task.hintsShown < countOf(task.hints) - 1 ? 1 : 0);
    GTable* table = part(task, Window::Task, "tblHints").emptiedTable();
    for (int hint = 0; table && hint <= task.hintsShown && hint < countOf(task.hints); ++hint)
        table->addTextCell(m_tasks.engine.getText(elementAt(task.hints, hint)->text));
}

void TaskWindows::showAnswers(Task& task) const {
    // A negative slot means that none has been drawn. It is drawn once and saved, so that the
    // answers keep their places when the window is opened again.
    if (task.guessSlot < 0) {
        task.guessSlot = m_tasks.engine.random.below(Task::kAnswers);
        task.dirty = true;
        m_tasks.save();
    }
    m_tasks.object.setParamInt("cur_guess_answer", task.guessSlot);
    for (int answer = 0; answer < Task::kAnswers; ++answer) {
        // The answers keep their order but start at the drawn slot and wrap around: with slot 1,
        // "qans1" goes to "qbut2" and the last answer to "qbut1".
        part(task, Window::Task, numbered("qbut", (task.guessSlot + answer) % Task::kAnswers + 1))
            .showText(task.element->getInt(numbered("qans", answer + 1), kNoId));
    }
}

int TaskWindows::firstGoalImage(const Task& task) const {
    // A task without goals gives a default goal here, so the list may be empty.
    const Goal goal = valueAt(task.goals, 0, {});
    if (goal.kind != Goal::Kind::Location)
        return pictureOf(m_tasks.engine, goal.target);
    const Location* location = m_tasks.economy() ? m_tasks.economy()->model.locations.at(goal.target) : nullptr;
    return location ? location->preview : kNoId;
}

void TaskWindows::presentEnd(const Task& task, bool won) const {
    TaskTimers(m_tasks).ClearTimerForTask(task);
    // A completed plot task is not saved.
    if (!task.isPlot) {
        // The outcome is the index: 0 holds the lost ends and 1 the won ones. The note is saved
        // before the window opens, so an end survives if the game is closed first.
        m_tasks.book.unseenEnds[won].push_back(task.id);
        m_tasks.save();
    }
    openEnd(task, won);
}

void TaskWindows::presentUnseenEnds() const {
    // A copy, since openEnd strikes entries out of the book's lists, which would upset a loop over
    // them.
    const auto unseen = m_tasks.book.unseenEnds;
    for (const bool won : {false, true}) {
        for (const int id : unseen[won]) {
            if (const TaskPtr task = m_tasks.book.find(id))
                openEnd(*task, won);
        }
    }
}

void TaskWindows::openEnd(const Task& task, bool won) const {
    // The task is captured by value because the window may open later, when the book has already
    // dropped a completed plot.
    m_tasks.openWhenSeen(part(task, Window::Completion, "who"), [&tasks = m_tasks, ended = task, won] {
        if (!ended.isPlot) {
            std::vector<int>& unseen = tasks.book.unseenEnds[won];
            const auto found = std::ranges::find(unseen, ended.id);
            // When another has played in between, the end waits here twice.
            if (found == unseen.end())
                return;
            unseen.erase(found);
            tasks.save();
        }
        TaskWindows(tasks).showCompletionWindow(ended, won);
    });
}

void TaskWindows::showCompletionWindow(const Task& task, bool won) const {
    showCommonParts(task, Window::Completion);
    part(task, Window::Completion, "ico").showImage(m_tasks.iconOf(task));
    part(task, Window::Task, "ico_2_1").showImage(firstGoalImage(task));
    // The pose matters only for a win; a lost task enters "lose" whatever its pose.
    part(task, Window::Completion, "who").enter(won ? posed(task, "show") : "lose");
    if (!task.onCompletion.state.empty())
        m_tasks.ui[task.onCompletion.objectId].enter(task.onCompletion.state);
}

} // namespace tessarine::viewer::economy
