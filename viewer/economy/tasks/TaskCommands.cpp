/*
 * Turns the organizer's state codes into actions through one table. A run looks up the row, opens
 * a busy scope, calls the row's function and then asks for the following state if the row names
 * one. Commands take their arguments from the organizer's parameters and from the selection kept
 * in `Tasks`, and leave most of the work to the flow, hint, game, generator and table classes. A
 * touched or random row is only marked, and the organizer's next tick shows it.
 */
#include "viewer/economy/tasks/TaskCommands.h"

#include "viewer/economy/tasks/flow/TaskFlow.h"
#include "viewer/economy/tasks/flow/TaskHints.h"
#include "viewer/economy/tasks/generated/GuessGames.h"
#include "viewer/economy/tasks/generated/TaskGenerator.h"
#include "viewer/economy/tasks/views/Logbook.h"
#include "viewer/economy/tasks/views/TaskTable.h"

namespace tessarine::viewer::economy {
namespace {

/// The states that commands go on to.
enum class Then { Stay = -1, Idle = 0, Refresh = 1, Check = 4 };

// A parameter that is not set reads as -1.
int param(const Tasks& tasks, std::string_view key = "param") {
    return tasks.object.getParamInt(key, -1);
}

/// The click that asks for this is still inside the table, which showing a new task refills.
void showLater(Tasks& tasks, int row) {
    tasks.currentRow = row;
    tasks.showPending = true;
}

void showTouched(Tasks& tasks) {
    if (tasks.ui["table"].table())
        showLater(tasks, TaskTable(tasks).touchedRow());
}

void showRandom(Tasks& tasks) {
    if (!tasks.listed.rows.empty())
        showLater(tasks, tasks.engine.random.below(countOf(tasks.listed.rows)));
}

// Wraps around at both ends. With 5 rows `last` is 4: a step of 1 from row 4 gives 5, which
// becomes 0, and a step of -1 from row 0 gives -1, which becomes 4.
void showNeighbour(Tasks& tasks, int step) {
    const int last = countOf(tasks.listed.rows) - 1;
    const int row = plus(tasks.currentRow, step);
    tasks.currentRow = row < 0 ? last : (row > last ? 0 : row);
    TaskTable(tasks).Show(tasks.currentRow, false);
}

// A row is a place in the current list and an index a place in the book, so the two must not be
// mixed. The result is negative when the task is not listed.
int rowOfTask(const Tasks& tasks, int index) {
    return positionOf(tasks.listed.rows, TaskRow{TaskRow::Kind::Task, index});
}

void showById(Tasks& tasks) {
    if (const int row = rowOfTask(tasks, tasks.book.indexOf(param(tasks))); row >= 0)
        TaskTable(tasks).Show(row, true);
}

void showLastPlot(Tasks& tasks) {
    // The book numbers the story's tasks after the designed ones. With 40 designed tasks and 3 of
    // the story, the latest has index 42. `showTask` takes that index, not a row.
    if (!tasks.book.plots.empty())
        TaskTable(tasks).showTask(countOf(tasks.book.designed()) + countOf(tasks.book.plots) - 1, true);
}

void addHint(Tasks& tasks) {
    // Comes first, so that the hint is for the task whose window holds the pressed button, even if
    // another was shown since.
    tasks.selectFor(tasks.object.sender());
    TaskHints(tasks).forCurrent();
    // The current row may still be that of another task. If the selected task is not listed, the
    // row stays as it was and is shown again.
    if (const int row = rowOfTask(tasks, tasks.current); row >= 0)
        tasks.currentRow = row;
    TaskTable(tasks).Show(tasks.currentRow, false);
}

// The refresh depends on the result of the check, which is why the table gives the two check
// commands no following state.
void check(Tasks& tasks, bool multiple) {
    if (TaskFlow(tasks).checkTasks(multiple))
        tasks.object.state(Then::Refresh);
}

void answer(Tasks& tasks) {
    tasks.selectFor(tasks.object.sender());
    TaskFlow(tasks).answer(param(tasks));
}

void skip(Tasks& tasks) {
    tasks.selectFor(tasks.object.sender());
    // Goes on to the check only when the skip succeeds, so this too cannot be a fixed following
    // state in the table.
    if (TaskFlow(tasks).skip())
        tasks.object.state(Then::Check);
}

void forceCurrent(Tasks& tasks) {
    tasks.selectFor(tasks.object.sender());
    // An index outside the designed tasks, such as -1 or that of a story task, leaves `forced`
    // unchanged.
    if (elementAt(tasks.book.designed(), tasks.current))
        tasks.forced = tasks.current;
}

struct Command {
    std::string_view name;
    /// For the designer.
    std::string_view use;
    // A plain function pointer, so the lambdas in the table cannot capture anything and must get
    // all they need from `Tasks`.
    void (*run)(Tasks&);
    Then then = Then::Stay;
};

/// A command's position is its code.
constexpr Command kCommands[] = {
    {"idle", "", [](Tasks&) {}},
    {"refresh", "Lists the tasks anew", [](Tasks& t) { TaskTable(t).refresh(); }, Then::Idle},
    {"generate", "Hands out the tasks that are due", [](Tasks& t) { TaskGenerator(t).generate(); }, Then::Refresh},
    {"show", "Shows the touched task", showTouched, Then::Idle},
    {"check", "Checks which task is done", [](Tasks& t) { check(t, false); }},
    {"log_check", "Adds the entries that are due to the logbook", logCheck},
    {"log_show", "Lists the logbook", logShow},
    {"task_next", "Shows the next task", [](Tasks& t) { showNeighbour(t, 1); }, Then::Idle},
    {"task_prev", "Shows the task before", [](Tasks& t) { showNeighbour(t, -1); }, Then::Idle},
    {"add_hint", "Gives a hint for the touched task", addHint, Then::Idle},
    {"task_reward", "Pays for the task done last", [](Tasks& t) { TaskFlow(t).payDueExp(); }},
    {"show_id", "Shows the task that \"param\" names", showById, Then::Idle},
    {"guess", "Answers \"param\" to the question who it is", [](Tasks& t) { GuessGames(t).answerGuessWho(param(t)); }},
    {"add_hint_last", "Gives a hint for the latest task", [](Tasks& t) { TaskHints(t).forLatest(); }, Then::Idle},
    {"add_hint_top", "Gives a hint for the first task", [](Tasks& t) { TaskHints(t).forTopRow(); }, Then::Idle},
    {"guess_who_reward", "Pays for the right answer", [](Tasks& t) { GuessGames(t).payGuessWho(); }},
    {"roulette_complete", "Ends the roulette", [](Tasks& t) { GuessGames(t).completeRoulette(); }},
    {"cheat_complete", "Counts the shown task as done, to try things out", forceCurrent},
    {"generate_plot", "Invents \"param\" tasks of the story",
     [](Tasks& t) { TaskGenerator(t).generatePlotTasks(param(t)); }},
    {"eraser_start", "Starts the scratch game", [](Tasks& t) { GuessGames(t).startEraser(); }, Then::Refresh},
    {"eraser_complete", "Ends the scratch game", [](Tasks& t) { GuessGames(t).completeEraser(); }},
    {"cancel", "Gives up the task that \"param\" names", [](Tasks& t) { TaskFlow(t).cancel(param(t)); }, Then::Refresh},
    {"guess_year", "Answers \"param\" to the question for the year",
     [](Tasks& t) { GuessGames(t).AnswerGuessYear(param(t)); }},
    {"guess_year_reward", "Pays for the right year", [](Tasks& t) { GuessGames(t).payGuessYear(); }},
    {"show_last_plot", "Shows the latest task of the story", showLastPlot},
    {"skip", "Skips the shown task for its price", skip},
    {"add_hint_id", "Gives a hint for the task that \"param\" names", [](Tasks& t) { TaskHints(t).forId(param(t)); }},
    {"add_hint_hidden", "Gives a hint for a task that is not listed", [](Tasks& t) { TaskHints(t).forHidden(); }},
    {"time_to_activate", "", [](Tasks& t) { TaskFlow(t).onDelayOver(param(t, "taskID")); }},
    {"time_to_timeout", "",
     [](Tasks& t) { TaskFlow(t).onTimeOver(param(t, "taskID"), t.object.getParamInt("last_overtime")); }},
    {"check_multiple", "Checks all tasks and pays for each that is done", [](Tasks& t) { check(t, true); }},
    {"answer", "Answers \"param\" to the shown question", answer, Then::Refresh},
    {"generate_guess", "Invents a question", [](Tasks& t) { TaskGenerator(t).generateQuestion(); }},
    {"show_random", "Shows a task at random", showRandom, Then::Idle},
    {"show_eraser", "Shows the scratch game", [](Tasks& t) { GuessGames(t).showEraser(); }, Then::Idle},
};
// `Then` repeats positions of the table as numbers. A row inserted above "check" would move it
// from 4 to 5, and this stops the build until the enum is adapted. `Idle` is not compared here and
// relies on its row staying first.
static_assert(kCommands[static_cast<int>(Then::Refresh)].name == "refresh" &&
              kCommands[static_cast<int>(Then::Check)].name == "check");

} // namespace

StateNames taskCommandNames() {
    static constexpr auto kStates = statesOf(kCommands);
    return kStates;
}

void runTaskCommand(Tasks& tasks, int code) {
    const Command* command = elementAt(kCommands, code);
    if (!command)
        return;
    // Stays open while the following state is asked for. A command entered from within that call
    // nests in this scope, and the saves that both want are written once, when the outermost scope
    // ends.
    const Busy::Scope scope(tasks.busy);
    command->run(tasks);
    if (command->then != Then::Stay)
        tasks.object.state(command->then);
}

} // namespace tessarine::viewer::economy
