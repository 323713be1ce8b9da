/*
 * Keeps a TaskBook's progress in one child element per organizer below the player's element.
 * Designed tasks are stored under their id, generated goals and plot tasks as numbered lists with
 * a separate count. Each goal is stored with a name that says what it asks for, and loading
 * matches goals by these names, so that progress follows a goal to another place. When rows of the
 * economy move, move rewrites the stored values, and it has to run before load for the book to see
 * the result.
 */
#include "viewer/economy/tasks/rules/TaskStorage.h"

#include "viewer/base/Text.h"
#include "viewer/economy/common/Elements.h"

namespace tessarine::viewer::economy {
namespace {

using Status = Task::Status;

/// The stored status of a task that is completed and not paid.
constexpr int kUnpaid = 5;
// The stored forms of yearSeen. A missing value reads as kYearNew, and every other number counts
// as seen.
constexpr int kYearNew = 1;
constexpr int kYearSeen = 2;
constexpr int kMaskBits = 32;
/// What the goal of a task at this place asks for, since an update of the game may move it.
constexpr std::string_view kGoalName = "g";

struct GameKeys {
    MiniGame MiniGames::*game;
    std::string_view subject;
    std::string_view fresh;
    std::string_view turn;
    /// Only for the games that pay when their window is closed.
    std::string_view due = {};
};
// These keys are the saved format: with another key, the values already stored would no longer be
// found.
constexpr GameKeys kGameKeys[] = {{&MiniGames::guessWho, "guess", "gupd", "gutg", "gdue"},
                                  {&MiniGames::guessYear, "guessyear", "gyupd", "gyutg", "gydue"},
                                  {&MiniGames::roulette, "roulette", "rupd", "rte"},
                                  {&MiniGames::eraser, "eraser", "eupd", "ete"}};

// One bit per goal: goals 0 and 2 done give 1 + 4 = 5. From position 32 on there is no bit, since
// a shift that wide is undefined, so such a goal is not remembered as done.
std::uint32_t bitOf(int goal) {
    return goal < kMaskBits ? 1U << goal : 0;
}

/// What a goal asks for, with rows of the economy by name. How many, and where, stands behind the colon.
std::string nameOf(Goal::Kind kind, const std::string& wanted, const std::vector<int>& details) {
    return numbered("", static_cast<int>(kind), " ") + wanted + ':' + joinInts(details);
}

std::string nameOf(const Goal& goal, const EconomyModel* economy) {
    const auto rowName = [economy](int place, bool isMonster) {
        // Without an economy, or for a place that names no row, the number itself stays in the
        // name.
        const Monster* monster = economy && isMonster ? elementAt(economy->monsters, place) : nullptr;
        const Location* location = economy && !isMonster ? economy->locations.at(place) : nullptr;
        return monster ? monster->rowName() : (location ? location->rowName() : place);
    };
    int target = goal.target;
    // Locations and anomalies are named by something steadier than their position, which an update
    // may change. A goal for stars gets the same target whatever it holds, and the remaining kinds
    // keep theirs as it is.
    if (goal.kind == Goal::Kind::Location)
        target = rowName(target, false);
    else if (goal.kind == Goal::Kind::Stars)
        target = kNoId;
    else if (const AnomalyKind* anomaly = economy ? economy->locations.anomalyKind(target) : nullptr;
             anomaly && goal.kind == Goal::Kind::Anomaly)
        target = anomaly->textId;
    // The total comes first, so in the parsed name it is number 2, after the kind and the target,
    // and the places start at number 3. Both renamed and readTask count on this.
    std::vector<int> details{goal.total};
    for (const int place : goal.places)
        details.push_back(rowName(place, goal.kind == Goal::Kind::Monster));
    const std::string wanted = goal.kind == Goal::Kind::Option ? goal.optionKey : std::to_string(target);
    return nameOf(goal.kind, wanted, details);
}

/// The name of a goal after an update that has given rows of the economy other names.
std::string renamed(const std::string& goal, const MovedPlaces& moved) {
    // The kind, the target, how many, and where.
    std::vector<int> numbers = parseIntList(goal);
    const auto kind = static_cast<Goal::Kind>(valueAt(numbers, 0, -1));
    // The target of an option goal is a text key, which the parsed numbers could not give back. A
    // name with fewer than three numbers is incomplete and stays as it is too.
    if (kind == Goal::Kind::Option || numbers.size() < 3)
        return goal;
    const SavedRows<int>& rows = kind == Goal::Kind::Monster ? moved.monsters : moved.locations;
    // Monster goals keep their target, as for them it is the places that refer to rows.
    if (kind == Goal::Kind::Location || kind == Goal::Kind::Anomaly)
        numbers[1] = (kind == Goal::Kind::Location ? rows : moved.anomalies).nameOf(numbers[1]);
    // Number 2 is the total and must not be renamed.
    for (std::size_t i = 3; i < numbers.size(); ++i)
        numbers[i] = rows.nameOf(numbers[i]);
    return nameOf(kind, std::to_string(numbers[1]), {numbers.begin() + 2, numbers.end()});
}

/// Where each goal stands in the saved game. One whose details alone have changed is still the same, unless another one
/// suits them better.
SavedRows<std::string> savedPlaces(const GData& element, const Task& task, const EconomyModel* economy) {
    // Reads up to the first gap in the numbering, which is why putTask removes the name after the
    // last goal.
    std::vector<std::string> saved;
    while (element.has(numbered(kGoalName, countOf(saved))))
        saved.push_back(element.getStr(numbered(kGoalName, countOf(saved))));
    std::vector<std::string> now;
    for (const Goal& goal : task.goals)
        now.push_back(nameOf(goal, economy));
    const auto withoutDetails = [](std::vector<std::string> names) {
        // Cuts at the last colon, because an option key may contain one itself while the details
        // are plain numbers. Without a colon, rfind gives npos and the name keeps its full length.
        for (std::string& name : names)
            name.resize(std::min(name.rfind(':'), name.size()));
        return names;
    };
    return saved.empty() ? SavedRows<std::string>()
                         : SavedRows<std::string>({now, withoutDetails(now)}, {saved, withoutDetails(saved)}, false);
}

void putTask(GData& element, const Task& task, const EconomyModel* economy) {
    // Completed and unpaid is not a status of its own in memory, so it gets a number beyond those
    // that readTask takes for a Status.
    put(element, "s", task.awaitsPayment() ? kUnpaid : static_cast<int>(task.status));
    std::uint32_t done = 0;
    for (int position = 0; const Goal& goal : task.goals) {
        if (goal.keepsCount())
            put(element, numbered("s", position), goal.remaining);
        else
            element.removeAttr(numbered("s", position));
        // Written at every save of the task, so that the name, the counter and the done bit of one
        // position belong to the same goal.
        element.setAttr(numbered(kGoalName, position), nameOf(goal, economy));
        done |= goal.done ? bitOf(position) : 0;
        ++position;
    }
    // Ends the list for savedPlaces. If a task shrinks from three goals to two, the name at
    // position 2 goes, and the reader stops after positions 0 and 1.
    element.removeAttr(numbered(kGoalName, countOf(task.goals)));
    // Bit 31 makes the stored number negative. Reading it as 64 bits and casting to unsigned gives
    // the same mask again.
    put(element, "sub", static_cast<std::int32_t>(done));
    put(element, "h", task.hintsShown);
    if (task.guessSlot >= 0)
        put(element, "gs", task.guessSlot);
}

void readTask(const GData& element, Task& task, const EconomyModel* economy) {
    const int stored = element.getInt("s");
    // A number outside the known range, for example from an edited file, reads as NotReceived.
    const bool isKnown = stored >= 0 && stored < kUnpaid;
    task.status = stored == kUnpaid ? Status::Completed : (isKnown ? static_cast<Status>(stored) : Status::NotReceived);
    // An unpaid task comes back as completed with its updated mark set. For the others the mark
    // from memory survives only while the loaded status is an open one, so the status has to be
    // set first.
    task.updated = stored == kUnpaid || (task.updated && task.isOpen());
    const auto done = static_cast<std::uint32_t>(element.getInt64("sub"));
    const SavedRows<std::string> places = savedPlaces(element, task, economy);
    for (int index = 0; Goal & goal : task.goals) {
        // The place in the saved game, which may differ from the place in the task. A goal that
        // was not saved has a negative one and stays as reset leaves it.
        const int position = places.placeOf(index++);
        goal.reset();
        if (position < 0)
            continue;
        goal.remaining = element.getInt(numbered("s", position), goal.total);
        if (!goal.keepsCount())
            goal.remaining = goal.total;
        goal.done = (done & bitOf(position)) != 0;
        // An update may ask for fewer, and what was done before counts.
        const bool countsDown = goal.kind == Goal::Kind::Anomaly || goal.kind == Goal::Kind::Stars;
        const std::vector<int> name = parseIntList(element.getStr(numbered(kGoalName, position)));
        // If 10 were asked for, 7 remained and the task now asks for 6, counting down 4 leaves 3,
        // so the 3 already done still count. Without a stored name the remaining number stands in
        // for the old total, which keeps it from exceeding the new one.
        if (const int asked = valueAt(name, 2, goal.remaining); countsDown && asked > goal.total)
            goal.countDown(asked - goal.total);
    }
    task.hintsShown = element.getInt("h", -1);
    const int slot = element.getInt("gs", -1);
    task.guessSlot = slot >= 0 && slot < Task::kAnswers ? slot : -1;
    // Loading is no change, so a save without everyTask passes the task over until something marks
    // it again.
    task.dirty = false;
}

// Saving and loading both go through this, so that they compare the same set of plot tasks.
std::vector<TaskPtr> openPlots(const TaskBook& book) {
    std::vector<TaskPtr> open = book.plots;
    std::erase_if(open, [](const TaskPtr& plot) { return plot->isCompleted(); });
    return open;
}

} // namespace

// Holds references into the player's element and the bare pointer to the economy, so both must
// outlive this object.
TaskStorage::TaskStorage(GData& player, int organizerId, const EconomyModel* economy)
    : m_player(player), m_values(player.addChild(numbered("tasks", organizerId), true)), m_economy(economy) {}

// The dirty mark is taken before everyTask is looked at, so a full save clears it as well. In the
// other order the short circuit would leave it set.
void TaskStorage::save(const TaskBook& book, bool everyTask) const {
    put(m_values, "lc", book.lastLogCategory);
    put(m_values, "ll", book.lastLogIndex);
    put(m_values, "lcnt", book.logCount);
    put(m_values, "due", book.dueExp);
    putOrRemove(m_values, "lost", joinInts(book.unseenEnds[false]));
    putOrRemove(m_values, "won", joinInts(book.unseenEnds[true]));
    int completed = 0;
    for (int index = 0; const TaskPtr& task : book.designed()) {
        completed += task->isCompleted() ? 1 : 0;
        // A later task of the same id must not overwrite the progress of the first.
        if ((std::exchange(task->dirty, false) || everyTask) &&
            (book.indexOf(task->id) == index || task->status != Status::NotReceived))
            putTask(m_values.addChild(numbered("t", task->id), true), *task, m_economy);
        ++index;
    }
    put(m_player.addChild("public", true), "TaskOrganizerCompletedTasks", completed);
    std::vector<int> ids;
    // Stored as ids, because indices change when the designed tasks do. Each active index must
    // name a designed task, as the element is used unchecked.
    for (const int index : book.active)
        ids.push_back(elementAt(book.designed(), index)->get()->id);
    m_values.setAttr("acttskn", joinInts(ids));
    saveGames(book.games);
    saveGenerated(book);
}

void TaskStorage::saveGames(const MiniGames& games) const {
    for (const GameKeys& keys : kGameKeys) {
        const MiniGame& game = games.*keys.game;
        put(m_values, keys.subject, game.subject);
        put(m_values, keys.fresh, game.fresh);
        put(m_values, keys.turn, game.turn);
        if (!keys.due.empty())
            put(m_values, keys.due, game.rewardPending);
    }
    put(m_values, "gowner", games.rightOwner);
    put(m_values, "gyst", games.yearSeen ? kYearSeen : kYearNew);
}

void TaskStorage::saveGenerated(const TaskBook& book) const {
    put(m_values, "generated", countOf(book.generatedGoals));
    for (int position = 0; const GeneratedGoal& goal : book.generatedGoals) {
        GData& element = m_values.addChild(numbered("gt", position++), true);
        put(element, "l", goal.location);
        put(element, "m", goal.mode);
        put(element, "a", goal.anomaly);
        put(element, "n", goal.remaining);
        put(element, "u", goal.fresh);
    }
    // A completed one would come back open, and be paid again.
    const std::vector<TaskPtr> plots = openPlots(book);
    // Elements from a longer list may stay behind, and the count keeps entries from reading them.
    put(m_values, "gplttskn", countOf(plots));
    for (int position = 0; const TaskPtr& plot : plots) {
        GData& element = m_values.addChild(numbered("gplt", position++), true);
        put(element, "i", plot->goals.front().target);
        put(element, "n", plot->goals.front().remaining);
        put(element, "t", plot->id);
        put(element, "br1", plot->reward.price.res1);
        put(element, "br2", plot->reward.price.res2);
        put(element, "bexp", plot->reward.exp);
        element.setValueFloat("brep", plot->reward.rep);
        element.setValueFloat("p", plot->dropChance);
        put(element, "f", plot->pose);
    }
}

void TaskStorage::load(TaskBook& book, const GDataPtr& organizerParams) const {
    book.lastLogCategory = m_values.getInt("lc", -1);
    book.lastLogIndex = m_values.getInt("ll", -1);
    book.logCount = m_values.getInt("lcnt");
    book.dueExp = m_values.getInt("due");
    book.unseenEnds = {m_values.getIntArray("lost"), m_values.getIntArray("won")};
    const bool isOldForm = m_values.getStr("acttsk").size() > 1;
    loadDesigned(book);
    loadGames(book.games);
    loadGenerated(book, organizerParams);
    // The full save writes the active list by id. The old list has to be emptied with it, or later
    // loads would go on taking its indices.
    if (isOldForm) {
        m_values.setAttr("acttsk", "");
        save(book, true);
    }
}

// The stored list gives the order of arrival, and the statuses then fill its gaps. With designed
// ids 10, 20 and 30 and the list 30, 99, 10, the unknown 99 is dropped and active becomes 2, 0. If
// 20 was received as well, its index 1 follows at the end.
void TaskStorage::loadDesigned(TaskBook& book) const {
    const std::vector<TaskPtr>& tasks = book.designed();
    std::vector<bool> isActive(tasks.size());
    book.active.clear();
    const auto activate = [&](int index) {
        // The check for an element comes first, since an unknown id arrives here as -1. The flags
        // keep a repeated number from entering twice.
        if (elementAt(tasks, index) && !isActive[static_cast<std::size_t>(index)]) {
            isActive[static_cast<std::size_t>(index)] = true;
            book.active.push_back(index);
        }
    };
    // The older form holds indices.
    const bool isOldForm = m_values.getStr("acttsk").size() > 1;
    for (const int number : m_values.getIntArray(isOldForm ? "acttsk" : "acttskn"))
        activate(isOldForm ? number : book.indexOf(number));
    for (int index = 0; const TaskPtr& task : tasks) {
        readTask(childOf(m_values, numbered("t", task->id)), *task, m_economy);
        if (task->status != Status::NotReceived)
            activate(index);
        else if (isActive[static_cast<std::size_t>(index)])
            task->setStatus(Status::Open);
        ++index;
    }
}

void TaskStorage::loadGames(MiniGames& games) const {
    for (const GameKeys& keys : kGameKeys) {
        MiniGame& game = games.*keys.game;
        game.subject = m_values.getInt(keys.subject, kNoId);
        game.fresh = m_values.getBool(keys.fresh);
        game.turn = m_values.getInt(keys.turn);
        if (!keys.due.empty())
            game.rewardPending = m_values.getBool(keys.due);
    }
    games.rightOwner = m_values.getInt("gowner", -1);
    games.yearSeen = m_values.getInt("gyst", kYearNew) != kYearNew;
}

std::vector<const GData*> TaskStorage::entries(std::string_view stem, std::string_view countKey) const {
    std::vector<const GData*> found;
    // The count may have been edited, so the number of children limits it: a count of 1000000 with
    // 12 children makes 12 rounds.
    for (int position = 0; position < std::min(m_values.getInt(countKey), countOf(m_values.children())); ++position)
        found.push_back(&childOf(m_values, numbered(stem, position)));
    return found;
}

void TaskStorage::move(const MovedPlaces& moved) const {
    // Goes through the children of every sort and tells them apart by their keys: generated goals
    // have "l" and "a", designed tasks have goal names.
    for (const GDataPtr& element : m_values.children()) {
        if (element->has("l"))
            put(*element, "l", moved.locations.placeOf(element->getInt("l")));
        // Negative values name no row and stay. An anomaly that is gone turns into the one that
        // accepts whatever comes.
        if (const int anomaly = element->getInt("a", -1); anomaly >= 0) {
            const int place = moved.anomalies.placeOf(anomaly);
            put(*element, "a", place >= 0 ? place : GeneratedGoal::kWhateverAnomaly);
        }
        for (int goal = 0; element->has(numbered(kGoalName, goal)); ++goal)
            element->setAttr(numbered(kGoalName, goal), renamed(element->getStr(numbered(kGoalName, goal)), moved));
    }
}

void TaskStorage::loadGenerated(TaskBook& book, const GDataPtr& organizerParams) const {
    book.generatedGoals.clear();
    for (const GData* element : entries("gt", "generated")) {
        const int location = element->getInt("l", -1);
        // Drops a goal whose location no longer exists. Without an economy there is nothing to
        // check against, so any location from 0 up is accepted.
        if (location >= 0 && (!m_economy || m_economy->locations.at(location))) {
            book.generatedGoals.push_back({location, element->getInt("m", -1),
                                           element->getInt("a", GeneratedGoal::kWhateverAnomaly),
                                           element->getInt("n", 1), element->getBool("u", true)});
        }
    }
    std::vector<TaskPtr> plots;
    for (const GData* element : entries("gplt", "gplttskn")) {
        const int item = element->getInt("i", kNoId);
        if (item < 0 || (m_economy && m_economy->collections.findCollectionOfItem(item) < 0))
            continue;
        Task plot = Task::plot(organizerParams, item, element->getInt("n", 1));
        plot.id = element->getInt("t", kNoId);
        plot.reward = {
            {element->getInt("br1"), element->getInt("br2")}, element->getInt("bexp"), element->getFloat("brep")};
        plot.dropChance = element->getFloat("p");
        plot.pose = element->getInt("f", -1);
        plots.push_back(std::make_shared<Task>(std::move(plot)));
    }
    // The rows of the table refer to plot tasks by position, so those in memory stay while they are the same.
    const auto identity = [](const TaskPtr& plot) {
        return std::tuple(plot->id, plot->titleText, plot->goals.front().remaining, plot->reward.price.res1,
                          plot->reward.exp);
    };
    // Completed plot tasks are not in the save, so the comparison leaves them out. With a
    // completed A and an open B in memory and B in the save, the lists match, and B keeps position
    // 1.
    if (!std::ranges::equal(plots, openPlots(book), {}, identity, identity))
        book.plots = std::move(plots);
}

} // namespace tessarine::viewer::economy
