/*
 * Creates small goals tied to locations, shows them in the window shared through who2, and pays
 * them out one at a time. generate fills the list, TaskGoals::onLocationPlayed counts remaining
 * down, and completeFirst, called from TaskFlow::checkTasks, removes and rewards a goal that has
 * reached zero. The limits and rewards are read from parameters of the organizer's object, so one
 * reward serves for any goal.
 */
#include "viewer/economy/tasks/generated/GeneratedGoals.h"

namespace tessarine::viewer::economy {
namespace {

constexpr int kDefaultLowestLevel = 1000;
constexpr int kDefaultMostGoals = 2;

} // namespace

int GeneratedGoals::countOpenRows() const {
    const MiniGames& games = m_tasks.book.games;
    const auto openTasks = std::ranges::count_if(m_tasks.book.designed(), [](const TaskPtr& task) {
        return task->kind != Task::Kind::LogEntry && task->isOpen();
    });
    // Each mini game that is set adds 1: two open tasks, one goal and the roulette make 4 rows.
    return static_cast<int>(openTasks) + countOf(m_goals) + games.guessWho.isSet() + games.guessYear.isSet() +
           games.roulette.isSet() + games.eraser.isSet();
}

void GeneratedGoals::generate(bool taskHasArrived) const {
    const Economy& economy = *m_tasks.economy();
    int location = m_object.getParamInt("gen_loc", -1);
    const int most = m_object.getParamInt("max", kDefaultMostGoals);
    // A location given in gen_loc passes over these limits. Otherwise the defaults keep generation
    // off, and an arriving task takes up a row: with generate at 5 and 4 rows, 4 + 1 still passes.
    if (location < 0 &&
        (economy.level() < m_object.getParamInt("minlevel", kDefaultLowestLevel) ||
         m_object.getParamInt("generate", -1) < countOpenRows() + taskHasArrived || countOf(m_goals) >= most))
        return;
    // Taken once, so the next call chooses at random again.
    m_object.setParamInt("gen_loc", -1);
    const auto isFree = [this](int index) { return positionOf(m_goals, index, &GeneratedGoal::location) < 0; };
    const auto isPlayable = [&](int index) {
        return isFree(index) && economy.model.locations.at(index)->isOpen(economy.level());
    };
    for (int count = location >= 0 ? 1 : m_tasks.engine.random.below(most) + 1; count > 0; --count) {
        // After the first round the location is no longer free, which makes the following rounds
        // pick another.
        if (!economy.model.locations.at(location) || !isFree(location))
            location = economy.pickRandomLocation(isPlayable);
        if (location < 0)
            return;
        m_goals.push_back({location});
    }
}

Reward GeneratedGoals::reward() const {
    return {{m_object.getParamInt("tres12"), m_object.getParamInt("tres22")},
            m_object.getParamInt("texp2"),
            m_object.getParamFloat("trep2")};
}

void GeneratedGoals::fillWindow(int index) const {
    const Widgets& ui = m_tasks.ui;
    // It may be a task's as well.
    m_tasks.shownIn.erase(m_object.getParamInt("who2", kNoId));
    if (const Location* location = m_tasks.economy() ? m_tasks.economy()->model.locations.at(index) : nullptr) {
        const int preview = location->preview;
        ui["name"].showText(location->name);
        ui["preview"].showImage(preview);
    }
    const Reward paid = reward();
    for (const auto& [key, amount] :
         {std::pair{"res12", paid.price.res1}, {"res22", paid.price.res2}, {"exp2", paid.exp}}) {
        ui[std::string("cnt") + key].showValue(amount);
        ui[std::string("cntrep") + key].showValue(m_tasks.repShare(amount));
    }
}

void GeneratedGoals::show(int index) const {
    GeneratedGoal* goal = elementAt(m_goals, index);
    if (!goal)
        return;
    m_tasks.select(-1);
    m_tasks.currentGeneratedGoal = index;
    goal->fresh = false;
    m_tasks.save();
    fillWindow(goal->location);
    m_tasks.ui["who2"].enter("show");
}

bool GeneratedGoals::completeFirst() const {
    const auto reached = std::ranges::find_if(m_goals, [](const GeneratedGoal& goal) { return goal.remaining < 1; });
    if (reached == m_goals.end())
        return false;
    // Copied because the erase below invalidates the iterator.
    const int location = reached->location;
    m_goals.erase(reached);
    m_tasks.currentGeneratedGoal = -1;
    // The goal is gone from the saved state before its reward is earned.
    m_tasks.saveNow();
    m_tasks.earn(reward());
    // The window may open later, when this object, a temporary in checkTasks, no longer exists.
    // The callback therefore holds the tasks and the location instead of this.
    m_tasks.openWhenSeen(m_tasks.ui["who2"], [&tasks = m_tasks, location] {
        GeneratedGoals(tasks).fillWindow(location);
        tasks.ui["who2"].enter("win");
    });
    return true;
}

} // namespace tessarine::viewer::economy
