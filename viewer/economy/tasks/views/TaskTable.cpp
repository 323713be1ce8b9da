/*
 * Builds the table of tasks, mini-games and generated goals and opens what a row stands for.
 * refresh drops ended plots, rebuilds the shared list m_tasks.listed, fills the cells from it and
 * scrolls back to where the player was. Show looks a row up in that same list, so the rows on
 * screen and the list must change together. Opening a new task through showTask refreshes the
 * table once more.
 */
#include "viewer/economy/tasks/views/TaskTable.h"

#include "viewer/base/Log.h"
#include "viewer/economy/tasks/flow/TaskFlow.h"
#include "viewer/economy/tasks/flow/TaskTimers.h"
#include "viewer/economy/tasks/generated/GeneratedGoals.h"
#include "viewer/economy/tasks/generated/GuessGames.h"
#include "viewer/economy/tasks/views/TaskWindows.h"
#include "viewer/media/GameConfig.h"
#include "viewer/widgets/table/GTable.h"

namespace tessarine::viewer::economy {
namespace {

using Kind = TaskRow::Kind;
using Order = TaskRows::Order;

constexpr int kDefaultGoalIcon = 2;

/// Doubles the longer side until that many cells fit. A table of two columns keeps them.
void makeRoom(GTable& table, int cells, bool keepColumns) {
    int columns = std::max(table.grid().columns(), 1);
    int rows = std::max(table.grid().rows(), 1);
    // The target is at most half of kMostCells, so the last doubling stays below the limit. Ten
    // cells in a grid of two kept columns and one row double the rows to 2, 4 and 8, which gives
    // 16 cells.
    while (columns * rows < std::min(cells, TableGrid::kMostCells / 2))
        (columns > rows && !keepColumns ? columns : rows) *= 2;
    table.resize(columns, rows);
}

} // namespace

// Without a table, or with any "cols" other than 2, a row is one cell.
int TaskTable::cellsPerRow() const {
    const GTable* table = m_tasks.ui["table"].table();
    return table && table->getParamInt("cols") == 2 ? 2 : 1;
}

// With two cells in a row, cells 6 and 7 both give row 3, so a touch on the time left opens the
// same task as one on the image.
int TaskTable::touchedRow() const {
    const int cell = m_tasks.ui["table"].touchedCell();
    return cell >= 0 ? cell / cellsPerRow() : -1;
}

void TaskTable::refresh() const {
    const Widget widget = m_tasks.ui["table"];
    if (!m_tasks.economy() || !widget.table())
        return;
    std::deque<TaskRow> former = m_tasks.listed.rows;
    // Keeps the former rows from the top of the view downwards, for keepInView to find the first
    // that is still listed. The clamp covers a scroll position beyond the end of the list.
    former.erase(former.begin(), former.begin() + std::clamp(widget.table()->layout().rows.first, 0, countOf(former)));
    // Must come before the new rows are built, since they hold indexes that shift when a plot is
    // removed.
    dropWhatHasEnded();
    m_tasks.listed = TaskRows(m_book, rules());
    // A mini-game without an image has no row, except guess-who.
    std::erase_if(m_tasks.listed.rows, [this](TaskRow row) {
        return (row.kind == Kind::GuessYear || row.kind == Kind::Roulette || row.kind == Kind::Eraser) &&
               lookOf(row).image < 0;
    });
    m_object.setParamInt("tasks_in_table", countOf(m_tasks.listed.rows));
    // The total includes the hidden rows, but not the mini-games that were just removed for want
    // of an image.
    m_object.setParamInt("tasks_total", countOf(m_tasks.listed.rows) + countOf(m_tasks.listed.hidden));
    if (!m_tasks.listed.hidden.empty())
        m_tasks.save();

    if (cellsPerRow() > 1)
        numberByRows(*widget.table());
    // The former cells go before the new ones are added, and keepInView comes last because it
    // needs the new rows in place.
    fill(*widget.emptiedTable());
    keepInView(*widget.table(), former);
}

void TaskTable::dropWhatHasEnded() const {
    const std::vector<TaskPtr> former = m_book.plots;
    std::erase_if(m_book.plots, [](const TaskPtr& plot) { return plot->isCompleted(); });
    // Plots are counted after the designed tasks. With 10 designed tasks and plots A, B and C,
    // index 12 means C; once A has gone, it becomes 11. An index below 10 finds no former plot and
    // stays as it is.
    const auto follow = [&](int& index) {
        if (const TaskPtr plot = valueAt(former, index - countOf(m_book.designed()), nullptr))
            index = m_book.indexOf(*plot);
    };
    follow(m_tasks.current);
    follow(m_tasks.forced);
    for (auto& [object, index] : m_tasks.shownIn)
        follow(index);
    if (MiniGame& year = m_book.games.guessYear; !year.fresh)
        year.subject = kNoId;
}

TaskRows::Rules TaskTable::rules() const {
    TaskRows::Rules rules{static_cast<Order>(m_object.getParamInt("chrono")), m_tasks.level(),
                          m_tasks.anomaliesOverridden()};
    if (const std::string market = m_tasks.engine.config.getIcfValue("GAME", "Market"); !market.empty()) {
        // The market is captured by value because the local string is gone by the time the rule is
        // called. Without a market in the configuration the rule stays unset.
        rules.isHiddenInMarket = [market, &engine = m_tasks.engine](const Task& task) {
            // The task lists text rows, not names, so each is compared by the text that it yields.
            return std::ranges::any_of(task.hiddenInMarkets, [&](int row) { return engine.getText(row) == market; });
        };
    }
    return rules;
}

TaskTable::Look TaskTable::lookOfTask(const Task& task) const {
    // The image stays at kNoId here, and by that fill knows to write the title instead.
    if (m_object.getParamInt("addico", 1) == 0 || m_tasks.iconOf(task) < 0)
        return {.textRow = task.titleText};
    const bool unseen = task.status == Task::Status::New || task.updated;
    // Completion goes before the other marks, so a completed task with an update still shows
    // "comptaskico".
    const char* markKey = task.isCompleted() ? "comptaskico" : (unseen ? "newtaskico" : "readtaskico");
    return {m_tasks.iconOf(task), m_object.getParamInt(markKey, kNoId)};
}

TaskTable::Look TaskTable::lookOf(TaskRow row) const {
    const auto image = [this](std::string_view key) { return m_object.getParamInt(key, kNoId); };
    const auto newMark = [&](bool fresh) { return fresh ? image("newtaskico") : kNoId; };
    const MiniGames& games = m_book.games;
    switch (row.kind) {
    case Kind::Task:
        return m_book.at(row.index) ? lookOfTask(*m_book.at(row.index)) : Look();
    case Kind::GuessWho:
        return {image("tblico"), newMark(games.guessWho.fresh)};
    case Kind::Roulette:
        return {image("tblicoRoul"), newMark(games.roulette.fresh)};
    case Kind::Eraser:
        return {image("tblicoErase"), newMark(games.eraser.fresh)};
    case Kind::GuessYear:
        // This game has a mark in either case, unlike the other mini-games, which lose theirs when
        // they are no longer fresh.
        return {image("tblico3"), image(games.yearSeen ? "readtaskico" : "newtaskico")};
    case Kind::GeneratedGoal:
        break;
    }
    // An index outside the list gives a default goal rather than a failure. The icon of its
    // location, if there is one, goes before "tblico2", which itself falls back to
    // kDefaultGoalIcon.
    const GeneratedGoal goal = valueAt(m_book.generatedGoals, row.index, {});
    const Location* location = m_tasks.economy() ? m_tasks.economy()->model.locations.at(goal.location) : nullptr;
    return {location && location->taskIcon >= 0 ? location->taskIcon
                                                : m_object.getParamInt("tblico2", kDefaultGoalIcon),
            newMark(goal.fresh)};
}

std::string TaskTable::timeLeftText(TaskRow row) const {
    const TaskPtr task = row.kind == Kind::Task ? m_book.at(row.index) : nullptr;
    if (!task || task->timeLimitSeconds <= 0)
        return {};
    const int seconds = saturated(TaskTimers(m_tasks).secondsLeft(*task));
    // 3725 seconds give "1:02:05": one hour, 125 seconds left over with two full minutes in them,
    // and five seconds.
    return formatText("%d:%02d:%02d", seconds / kSecondsPerHour, seconds % kSecondsPerHour / kSecondsPerMinute,
                      seconds % kSecondsPerMinute);
}

void TaskTable::fill(GTable& table) const {
    const bool withTimes = cellsPerRow() > 1;
    // A copy, since a cell's template runs scripts.
    const std::deque<TaskRow> rows = m_tasks.listed.rows;
    makeRoom(table, countOf(rows) * cellsPerRow(), withTimes);
    for (const TaskRow row : rows) {
        if (const Look look = lookOf(row); row.kind == Kind::Task && look.image < 0)
            table.addTextCell(m_tasks.engine.getText(look.textRow));
        else
            table.addImageCell(look.image, look.mark);
        // The cell is added even when its text is empty, since otherwise the image of the next row
        // would move into the time column.
        if (withTimes)
            table.addTextCell(timeLeftText(row));
    }
}

void TaskTable::keepInView(GTable& table, const std::deque<TaskRow>& former) const {
    const auto order = static_cast<Order>(m_object.getParamInt("chrono"));
    if (order != Order::NewFirst && order != Order::LatestFirst)
        return;
    const std::deque<TaskRow>& rows = m_tasks.listed.rows;
    // Takes the topmost row of the former view that is still listed. If none is left, the position
    // is 0 and the table is not scrolled back.
    const auto kept = std::ranges::find_first_of(former, rows);
    const int position = kept != former.end() ? positionOf(rows, *kept) : 0;
    if (const int page = table.layout().rows.visible; position >= page && position < table.grid().rows())
        scrollTo(table, 0, order == Order::LatestFirst ? position : position - page);
}

void TaskTable::Show(int row, bool firstShow) const {
    if (!elementAt(m_tasks.listed.rows, row))
        return logMessage("\n\n\nGTaskOrganizer::Show(%d) itemIndex < 0 || itemIndex >= _table_indexes.size()\n\n\n",
                          row);
    // A copy, since showTask may refresh the table and replace the list while this row is still in
    // use.
    const TaskRow shown = *elementAt(m_tasks.listed.rows, row);
    logMessage("\n\n\nGTaskOrganizer::Show(%d) _table_indexes[itemIndex]=%d, _tasks.size()=%d, "
               "_generatedPlotTasks.size()=%d\n\n\n",
               row, shown.code(), countOf(m_book.designed()), countOf(m_book.plots));
    const GuessGames games(m_tasks);
    switch (shown.kind) {
    case Kind::Task:
        return showTask(shown.index, firstShow);
    case Kind::GuessWho:
        return games.showGuessWho();
    case Kind::Roulette:
        return games.showRoulette();
    case Kind::Eraser:
        return games.showEraser();
    case Kind::GuessYear:
        return games.showGuessYear();
    case Kind::GeneratedGoal:
        return GeneratedGoals(m_tasks).show(shown.index);
    }
}

void TaskTable::showTask(int index, bool firstShow) const {
    const TaskPtr task = m_book.at(index);
    // A task that has ended keeps its row until the next refresh.
    if (!task || (!task->isOpen() && !task->awaitsPayment()))
        return;
    // Selected before either branch, so that the payment and the window both find this task as the
    // current one.
    m_tasks.select(index);
    if (task->awaitsPayment())
        return TaskFlow(m_tasks).completeTask(*task, {.showWindow = firstShow});
    // Opened before the window hears of it, whose scripts may check the task at once.
    const bool isNew = task->status == Task::Status::New;
    // isNew is read before this line because the status no longer tells afterwards.
    task->setStatus(Task::Status::Open);
    // Only the first opening sets the timer, so looking at the task again does not start its time
    // anew.
    if (isNew && !task->checksNew)
        TaskTimers(m_tasks).SetTimerForTimeout(*task);
    TaskWindows(m_tasks).showTaskWindow(*task, firstShow ? (isNew ? "show" : "show_old") : "");
    if (isNew) {
        // The row was drawn with the mark of a new task, and its status has changed since.
        refresh();
        m_tasks.save();
    }
}

} // namespace tessarine::viewer::economy
