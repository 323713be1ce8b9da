/*
 * Unlocks logbook entries and lists them in a table. logCheck walks the designed tasks, completes
 * the entries whose conditions hold and numbers them in the order of their unlocking. What it
 * leaves in the book and in the "filter" parameter steers logShow, which lists one category and
 * scrolls to the entry that was unlocked last. Both do nothing without an economy.
 */
#include "viewer/economy/tasks/views/Logbook.h"

#include "viewer/economy/tasks/flow/TaskConditions.h"
#include "viewer/widgets/table/GTable.h"

namespace tessarine::viewer::economy {
namespace {

enum class Pictures { None, Before, After };

std::vector<TaskPtr> unlockedEntries(const Tasks& tasks) {
    const int category = tasks.object.getParamInt("filter", -1);
    std::vector<TaskPtr> entries;
    std::ranges::copy_if(tasks.book.designed(), std::back_inserter(entries),
                         [&, level = tasks.level()](const TaskPtr& task) {
                             return task->kind == Task::Kind::LogEntry && task->isCompleted() &&
                                    task->lowestLevel <= level && (category == -1 || task->category == category);
                         });
    // For a logbook entry hintsShown holds the number that logCheck gave it, so this sorts by the
    // order of unlocking.
    std::ranges::stable_sort(entries, {}, [](const TaskPtr& entry) { return entry->hintsShown; });
    return entries;
}

/// Gives the row of its text, or -1 when the table is full.
int addEntry(GTable& table, const Task& entry, Pictures pictures) {
    const int picture = pictureOf(table.engine(), entry.id, Picture::Large);
    if (pictures == Pictures::Before)
        table.addImageCell(picture);
    const TableCell* text = table.addTextCell(table.engine().getText(entry.id, static_cast<int>(Sense::Description)));
    const int row = text ? text->row : -1;
    if (pictures == Pictures::After)
        table.addImageCell(picture);
    return row;
}

} // namespace

void logCheck(Tasks& tasks) {
    if (!tasks.economy())
        return;
    const TaskConditions conditions(tasks, *tasks.economy());
    TaskBook& book = tasks.book;
    for (int index = 0; const TaskPtr& entry : book.designed()) {
        if (entry->kind == Task::Kind::LogEntry && entry->status == Task::Status::NotReceived &&
            conditions.canUnlock(*entry)) {
            entry->setStatus(Task::Status::Completed);
            // The raised count is also the entry's number: with logCount at 4, both become 5.
            entry->hintsShown = book.logCount = plus(book.logCount, 1);
            book.lastLogCategory = entry->category;
            book.lastLogIndex = index;
            // When one pass unlocks several entries, the last of them decides the category that is
            // listed.
            tasks.object.setParamInt("filter", entry->category);
            tasks.ui["newlog"].enter("show");
        }
        // Counts the skipped tasks too, since lastLogIndex must be a position in the whole
        // designed list for logShow to find the entry again.
        ++index;
    }
    tasks.save();
}

void logShow(Tasks& tasks) {
    GTable* table = tasks.economy() ? tasks.ui["logbook"].emptiedTable() : nullptr;
    if (!table)
        return;
    tasks.book.lastLogCategory = -1;
    tasks.save();
    std::optional<int> newestRow;
    for (const TaskPtr& entry : unlockedEntries(tasks)) {
        const int row = addEntry(*table, *entry, static_cast<Pictures>(tasks.object.getParamInt("imglog")));
        if (entry == tasks.book.at(tasks.book.lastLogIndex))
            newestRow = row;
    }
    if (!newestRow) {
        table->state(GTable::State::Last);
        table->state(GTable::State::Refresh);
    } else if (const int page = table->layout().rows.visible; *newestRow >= page) {
        // Puts the newest entry on the last visible line: row 7 with 5 visible rows scrolls to row
        // 3, so rows 3 to 7 show.
        scrollTo(*table, 0, *newestRow - page + 1);
    }
}

} // namespace tessarine::viewer::economy
