/*
 * Decides which tasks reach the player next. One pass walks the designed tasks, then lets the
 * mini-games and location goals follow, the latter knowing whether a task was handed out.
 * Questions and plot tasks have entry points of their own: questions are drawn from two queues
 * that start over when used up, and plot tasks are built at run time around an item that can be
 * found. Activation goes through TaskFlow, delays through TaskTimers, and the results are kept in
 * the shared task book.
 */
#include "viewer/economy/tasks/generated/TaskGenerator.h"

#include "viewer/economy/tasks/flow/TaskConditions.h"
#include "viewer/economy/tasks/flow/TaskFlow.h"
#include "viewer/economy/tasks/flow/TaskTimers.h"
#include "viewer/economy/tasks/generated/GeneratedGoals.h"
#include "viewer/economy/tasks/generated/GuessGames.h"

namespace tessarine::viewer::economy {
namespace {

using Status = Task::Status;

constexpr int kMostPlotTasks = 100;
constexpr int kChanceSteps = 1000;

} // namespace

void TaskGenerator::generate() const {
    Economy* economy = m_tasks.economy();
    if (!economy)
        return;
    const bool handedOut = handOutDesigned(*economy);
    GuessGames(m_tasks).beginDue();
    GeneratedGoals(m_tasks).generate(handedOut);
    m_tasks.save();
}

bool TaskGenerator::handOutDesigned(Economy& economy) const {
    const TaskConditions conditions(m_tasks, economy);
    const bool withQuestions = m_object.getParamInt("guessstand", 1) != 0;
    bool handedOut = false;
    std::vector<int> ended;
    // The index runs along with the designed tasks, since the book and TaskFlow address a task by
    // its position. Level, reuse and question tests apply to the first two branches only: an open
    // task still gets its anomalies and a waiting one still arrives when the player's level no
    // longer suits it.
    for (int index = 0; const TaskPtr& task : m_book.designed()) {
        const bool takesPart = task->suitsLevel(economy.level()) && task->reuse != Task::Reuse::OnlyAsNext &&
                               (withQuestions || task->kind != Task::Kind::Question);
        // A completed task that has not been paid is left alone, so reopening cannot swallow its
        // reward.
        if (takesPart && task->isCompleted() && !task->awaitsPayment()) {
            ended.push_back(index);
        } else if (takesPart && task->status == Status::NotReceived && conditions.canActivate(*task)) {
            conditions.raiseMetGoals(*task);
            handOut(index, economy);
            handedOut = true;
        } else if (task->isOpen()) {
            placeAnomalies(*task, economy);
        } else if (TaskTimers(m_tasks).isDue(*task)) {
            TaskFlow(m_tasks).ActivateTask(index);
            handedOut = true;
        }
        ++index;
    }
    // After all others, which may have waited for their completion.
    for (const int index : ended)
        reopen(index, economy);
    return handedOut;
}

void TaskGenerator::reopen(int index, const Economy& economy) const {
    const TaskPtr task = m_book.at(index);
    if (task->reuse == Task::Reuse::Again)
        return m_book.takeBack(index);
    // A task that is not reusable comes back only through a repeating collection goal. The first
    // one whose collection is complete is reset and the task activated, while its other goals keep
    // their state.
    for (Goal& goal : task->goals) {
        const Collection* collection = goal.repeats ? economy.model.collections.findByName(goal.target) : nullptr;
        if (collection && collection->isComplete()) {
            goal.reset();
            return TaskFlow(m_tasks).ActivateTask(index);
        }
    }
}

void TaskGenerator::handOut(int index, Economy& economy) const {
    const TaskPtr task = m_book.at(index);
    // First, or a script that hears of the anomaly could hand the task out once more.
    if (task->delaySeconds < 1)
        TaskFlow(m_tasks).ActivateTask(index);
    else
        TaskTimers(m_tasks).SetTimerForActivate(*task);
    // Also done for a task that is only waiting for its delay, so its anomalies are out before it
    // arrives.
    placeAnomalies(*task, economy);
}

void TaskGenerator::placeAnomalies(const Task& task, Economy& economy) const {
    for (const Goal& goal : task.goals) {
        if (goal.placesAnomaly && !goal.done &&
            economy.model.locations.placeAnomaly(m_tasks.engine.random, goal.places, goal.target, economy.level()))
            economy.update();
    }
}

void TaskGenerator::generateQuestion() const {
    if (!m_tasks.economy())
        return;
    const TaskConditions conditions(m_tasks, *m_tasks.economy());
    std::vector<int> known;
    // Fills `known` as a side effect with the questions that may be asked again. The first queue
    // offers its questions whether or not they can be activated now, the second only those that
    // can.
    const auto askFrom = [&](std::string_view queue, bool resetsAll) {
        std::vector<int> unasked;
        for (const int id : m_object.params().getIntArray(queue)) {
            const TaskPtr task = m_book.find(id);
            if (!task || task->kind != Task::Kind::Question)
                continue;
            if (resetsAll || conditions.canActivate(*task))
                known.push_back(m_book.indexOf(id));
            if (task->status == Status::NotReceived && conditions.canActivate(*task))
                unasked.push_back(m_book.indexOf(id));
        }
        if (!unasked.empty())
            TaskFlow(m_tasks).ActivateTask(pick(m_tasks.engine.random, unasked, -1));
        return !unasked.empty();
    };
    // The second queue is read only when the first has nothing to ask, so after a failed call
    // `known` covers both.
    const auto ask = [&] { return askFrom("guessqueue1", true) || askFrom("guessqueue2", false); };
    if (ask() || known.empty())
        return;
    // Only questions that were not received can be asked, hence the step back before the second
    // try. Those still awaiting payment are spared.
    for (const int index : known) {
        if (!m_book.at(index)->awaitsPayment())
            m_book.takeBack(index);
    }
    m_tasks.save();
    ask();
}

void TaskGenerator::generatePlotTasks(int wanted) const {
    Economy* economy = m_tasks.economy();
    // A requested pose calls for one task however many exist. Otherwise, with 3 wanted and 1
    // present, 2 are made; a negative result makes none.
    int missing =
        m_object.getParamInt("gen_face", -1) >= 0 ? 1 : minus(std::min(wanted, kMostPlotTasks), countOf(m_book.plots));
    while (economy && missing-- > 0 && generatePlotTask(*economy))
        m_tasks.save();
}

bool TaskGenerator::generatePlotTask(Economy& economy) const {
    Random& random = m_tasks.engine.random;
    const std::vector<int> excluded = m_object.params().getIntArray("genexclude");
    const std::unordered_set<int> findable = economy.model.locations.findableItems(economy.level());
    const Collections& collections = economy.model.collections;
    const std::optional<CollectionItem> item =
        collections.pickItem(random, [&](int id) { return findable.contains(id) && !contains(excluded, id); });
    if (!item)
        return false;
    // Asks for one more than the player has collected: with 2 collected, the goal is 3.
    Task plot = Task::plot(m_object.sharedParams(), item->id, plus(collections.getCollectedCount(item->id), 1));
    plot.id = pick(random, m_object.params().getIntArray("aphorisms"), kNoId);
    plot.reward = drawPlotReward();
    // With bounds of 0.2 and 1, a draw of 500 gives 0.2 + 500 * 0.8 / 1000 = 0.6. The upper bound
    // itself is not reached.
    const double least = m_object.getParamFloat("p_min_g");
    plot.dropChance = static_cast<float>(least + random.below(kChanceSteps) *
                                                     (m_object.getParamFloat("p_max_g", 1) - least) / kChanceSteps);
    // The request is used up here even if the pose is out of range and a random one takes its
    // place. When no item was found, the early return above leaves it for the next attempt.
    const int pose = m_object.getParamInt("gen_face", -1);
    plot.pose = pose >= 0 && pose < Task::kPoses ? pose : random.below(Task::kPoses);
    m_object.setParamInt("gen_face", -1);
    plot.updated = true;
    m_book.plots.push_back(std::make_shared<Task>(std::move(plot)));
    return true;
}

Reward TaskGenerator::drawPlotReward() const {
    Random& random = m_tasks.engine.random;
    const auto draw = [&](const std::string& stem) {
        const int least = m_object.getParamInt(stem + "_min");
        // The upper bound is exclusive: 10 and 15 give 10 to 14.
        return plus(least, random.below(minus(m_object.getParamInt(stem + "_max", 1), least)));
    };
    Reward reward{{draw("tres1"), draw("tres2")}, draw("texp")};
    const float most = m_object.getParamFloat("trep_max");
    // Capped so that the range below cannot turn negative. The draw moves in whole steps from the
    // lower bound: 0.5 and 3.5 give 0.5, 1.5 or 2.5. Without a positive maximum there is no
    // reputation.
    const float least = std::min(m_object.getParamFloat("trep_min"), most);
    reward.rep =
        most > 0 ? least + static_cast<float>(random.below(truncateToInt(static_cast<double>(most) - least))) : 0;
    return reward;
}

} // namespace tessarine::viewer::economy
