/*
 * Runs four small games through one cycle: a game begins when the count of completed tasks falls
 * due, is shown in a window, and is then answered or completed, which starts its next pause. The
 * state lives in the task book's shared MiniGames, while parameters of the task object supply
 * levels, pauses and rewards and receive the right answers. A correct guess only marks a reward as
 * pending, and a separate pay call grants it. Showing or completing a game that is not set does
 * nothing.
 */
#include "viewer/economy/tasks/generated/GuessGames.h"

#include "viewer/base/Log.h"
#include "viewer/economy/common/Elements.h"
#include "viewer/economy/items/GEItems.h"

namespace tessarine::viewer::economy {
namespace {

constexpr int kDefaultPause = 5;
constexpr int kDefaultLatestYear = 2015;
/// With fewer received tasks the wrong years are made up.
constexpr int kTasksForRealAnswers = 5;
constexpr int kLeastYearStep = 10;
constexpr int kYearStepSpread = 150;

/// The position of a subject that has not been asked and is preferred; when none is left, of any.
int drawUnasked(Random& random, MiniGame& game, const std::vector<int>& subjects,
                const std::function<bool(int)>& isPreferred) {
    std::vector<int> positions;
    for (int position = 0; const int subject : subjects) {
        if (!contains(game.asked, subject) && isPreferred(subject))
            positions.push_back(position);
        // Counts the skipped subjects too, because beginGuessWho uses the position to look into a
        // list that runs parallel to the subjects.
        ++position;
    }
    // When no preferred subject is left unasked, the memory starts over and the draw covers the
    // whole list, including subjects that are not preferred or were just asked. The list must not
    // be empty, since the drawn element is dereferenced below.
    if (positions.empty())
        game.asked.clear();
    const int drawn = positions.empty() ? random.below(countOf(subjects)) : pick(random, positions, 0);
    game.asked.push_back(*elementAt(subjects, drawn));
    game.begin(game.asked.back());
    return drawn;
}

} // namespace

// A pause of 5 gives a period of 6. A game that ends at 8 completed tasks gets its turn shifted so
// that it is due again at 13. A pause of 0 or less keeps beginDue from starting the game.
int GuessGames::pauseOf(const std::string& ending) const {
    return m_object.getParamInt("freq" + ending, kDefaultPause);
}

Reward GuessGames::rewardOf(const std::string& ending) const {
    return {{m_object.getParamInt("tres1" + ending), m_object.getParamInt("tres2" + ending)},
            m_object.getParamInt("texp" + ending)};
}

void GuessGames::showReward(const std::string& ending) const {
    const Reward reward = rewardOf(ending);
    m_ui["cntres1" + ending].showValue(reward.price.res1);
    m_ui["cntres2" + ending].showValue(reward.price.res2);
    m_ui["cntexp" + ending].showValue(reward.exp);
}

void GuessGames::pay(MiniGame& game, const std::string& ending) const {
    // Tests and clears the flag in one step, so a second call pays nothing.
    if (!std::exchange(game.rewardPending, false))
        return;
    // Saving comes after the flag is cleared and before the reward is earned: a payment that is
    // cut short is lost rather than made twice.
    m_tasks.saveNow();
    m_tasks.earn(rewardOf(ending));
}

void GuessGames::open(MiniGame& game, std::string_view windowKey) const {
    game.fresh = false;
    m_tasks.save();
    m_ui[windowKey].enter("show");
}

void GuessGames::beginDue() const {
    const auto isDue = [this](const MiniGame& game, const std::string& ending, std::string_view levelKey,
                              int lowestLevel) {
        // A game that is already set is not due, so repeated calls leave it alone. If guess-who or
        // guess-year finds no subject, its turn does not move and it is tried again while the
        // completed count stays the same.
        return m_tasks.level() >= m_object.getParamInt(levelKey, lowestLevel) &&
               game.isDue(pauseOf(ending), m_tasks.listed.completedCount);
    };
    if (isDue(m_games.guessWho, "", "minlevelGues", 0))
        beginGuessWho();
    if (isDue(m_games.guessYear, "3", "minlevelGues3", -1))
        beginGuessYear();
    // A roulette has no subject to choose; the 0 merely makes isSet true.
    if (isDue(m_games.roulette, "Roul", "minlevelRoul", 0) && m_object.getParamInt("tblicoRoul", kNoId) >= 0)
        m_games.roulette.begin(0);
    if (isDue(m_games.eraser, "Erase", "minlevelErase", 0) && m_object.getParamInt("tblicoErase", kNoId) >= 0)
        beginEraser();
}

std::vector<TaskPtr> GuessGames::pastTasks() const {
    std::vector<TaskPtr> past;
    std::ranges::copy_if(
        m_tasks.book.designed(), std::back_inserter(past), [level = m_tasks.level()](const TaskPtr& task) {
            return task->isCompleted() && task->lowestLevel <= level && task->kind != Task::Kind::LogEntry;
        });
    return past;
}

void GuessGames::beginGuessWho() const {
    // Both lists get one entry per goal with an owner, so a position in one fits the other. If an
    // item occurs with several owners, the drawn entry decides which of them is right.
    std::vector<int> items;
    std::vector<int> owners;
    for (const TaskPtr& task : pastTasks()) {
        for (const Goal& goal : task->goals) {
            if (goal.kind == Goal::Kind::Item && goal.owner >= 0) {
                items.push_back(goal.target);
                owners.push_back(goal.owner);
            }
        }
    }
    if (!items.empty())
        m_games.rightOwner =
            *elementAt(owners, drawUnasked(m_tasks.engine.random, m_games.guessWho, items, [](int) { return true; }));
}

void GuessGames::showGuessWho() const {
    if (!m_games.guessWho.isSet())
        return;
    m_object.setParamInt("guess_answer", m_games.rightOwner);
    m_ui["ico"].showPicture(m_games.guessWho.subject);
    showReward("");
    open(m_games.guessWho, "who");
}

void GuessGames::answerGuessWho(int owner) const {
    MiniGame& game = m_games.guessWho;
    if (!game.isSet())
        return;
    const bool right = owner == m_games.rightOwner;
    // Must come before end, which clears the subject. With a non-zero "assist" a win is reported
    // as "winassist".
    report(m_tasks.engine, "minigame_guess",
           {{"item_id", game.subject},
            {"exp_level", m_tasks.level()},
            {"result", std::string(right ? "win" : "loss") + (m_object.getParamInt("assist") != 0 ? "assist" : "")}});
    game.end(right, pauseOf(""), m_tasks.listed.completedCount);
    m_tasks.save();
    m_ui["who"].enter(right ? "win" : "fail");
}

// A task named "1969" gives 1969, while "Spring 1969" gives 0, which the callers treat as having
// no year.
int GuessGames::yearOf(int taskId) const {
    const std::string name = m_tasks.engine.getText(taskId);
    return isAllDigits(name) ? toInt(name) : 0;
}

int GuessGames::latestYear() const {
    return m_object.getParamInt("maxyear", kDefaultLatestYear);
}

void GuessGames::beginGuessYear() const {
    std::vector<int> ids;
    for (const TaskPtr& task : pastTasks()) {
        if (yearOf(task->id) > 0)
            ids.push_back(task->id);
    }
    if (ids.empty())
        return;
    // Years after the latest one are only less preferred: they can still be drawn when no other
    // unasked year is left. The returned position is not needed, as the draw has already stored
    // the id as the subject.
    drawUnasked(m_tasks.engine.random, m_games.guessYear, ids, [this](int id) { return yearOf(id) <= latestYear(); });
    m_games.yearSeen = false;
}

void GuessGames::drawYearAnswers() const {
    std::vector<int>& answers = m_games.yearAnswers;
    // A complete set for the same question is kept, so opening the window again offers the same
    // years.
    if (countOf(answers) == Task::kAnswers && answers.front() == m_games.guessYear.subject)
        return;
    answers = {m_games.guessYear.subject};
    // A copy, because shuffling the book's own list would reorder the active tasks.
    std::vector<int> others =
        countOf(m_tasks.book.active) >= kTasksForRealAnswers ? m_tasks.book.active : std::vector<int>();
    m_tasks.engine.random.shuffle(others);
    for (const int index : others) {
        const int id = m_tasks.book.at(index)->id;
        const int year = yearOf(id);
        // Compares years, not ids, so two tasks of the same year cannot both become answers. If
        // fewer than four are found, showGuessYear makes up the wrong ones.
        if (countOf(answers) < Task::kAnswers && year >= 1 && year <= latestYear() &&
            positionOf(answers, year, [this](int each) { return yearOf(each); }) < 0)
            answers.push_back(id);
    }
}

void GuessGames::showGuessYear() const {
    const int id = m_games.guessYear.subject;
    if (id < 0)
        return;
    Random& random = m_tasks.engine.random;
    m_games.yearSeen = true;
    m_games.shownYearTask = id;
    m_tasks.save();
    // Counted from 0. With 3, the right answer goes to button 4 and the next answer wraps round to
    // button 1.
    const int rightSlot = random.below(Task::kAnswers);
    m_object.setParamInt("year_answer", rightSlot);
    drawYearAnswers();
    const std::vector<int> answers = m_games.yearAnswers;
    for (int answer = 0; answer < Task::kAnswers; ++answer) {
        const Widget button = m_ui[numbered("taska", (answer + rightSlot) % Task::kAnswers + 1, "3")];
        // Answer 0 adds nothing and so shows the right year. For the others the step is 10 to 159
        // times the answer's number: a draw of 20 puts answer 2 at 60 years later.
        if (countOf(answers) == Task::kAnswers)
            button.showText(*elementAt(answers, answer));
        else
            button.showLiteral(
                std::to_string(plus(yearOf(id), answer * (random.below(kYearStepSpread) + kLeastYearStep))));
    }
    const bool hasQuestion = !m_tasks.engine.getText(id, static_cast<int>(Sense::Closing)).empty();
    m_ui["taskq3"].showText(id, hasQuestion ? Sense::Closing : Sense::Description);
    showReward("3");
    m_ui["who3"].enter("show");
}

void GuessGames::AnswerGuessYear(int slot) const {
    MiniGame& game = m_games.guessYear;
    logMessage("\n\n GTaskOrganizer::AnswerGuessYear year = %d, backup = %d \n\n", game.subject, m_games.shownYearTask);
    // The shown task is forgotten in either case, so it lets one answer through even if the game
    // itself is no longer set.
    if (std::exchange(m_games.shownYearTask, kNoId) < 0 && !game.isSet())
        return;
    const bool right = slot == m_object.getParamInt("year_answer", -1);
    game.end(right, pauseOf("3"), m_tasks.listed.completedCount);
    m_games.yearAnswers.clear();
    m_tasks.save();
    m_ui["who3"].enter(right ? "win" : "fail");
    logMessage("\n\n GTaskOrganizer::AnswerGuessYear %s \n\n", right ? "win" : "fail");
    logMessage("\n\n GTaskOrganizer::AnswerGuessYear end \n\n");
}

void GuessGames::showRoulette() const {
    if (m_games.roulette.isSet())
        open(m_games.roulette, "whoRoul");
}

void GuessGames::completeRoulette() const {
    if (!m_games.roulette.isSet())
        return;
    m_games.roulette.end(false, pauseOf("Roul"), m_tasks.listed.completedCount);
    m_tasks.save();
}

// With neither a fixed bonus nor a list to pick from, the subject is kNoId: the game stays unset,
// but its turn has moved on, which puts off the next try.
void GuessGames::beginEraser() const {
    const int fixed = m_object.getParamInt("bonusErase", kNoId);
    m_games.eraser.begin(
        fixed >= 0 ? fixed : pick(m_tasks.engine.random, m_object.params().getIntArray("bonusesErase"), kNoId));
}

void GuessGames::startEraser() const {
    if (m_object.getParamInt("tblicoErase", kNoId) == 0)
        return;
    // Skips the level and pause tests of beginDue and replaces a prize that is already set.
    beginEraser();
    m_tasks.save();
}

void GuessGames::showEraser() const {
    if (!m_games.eraser.isSet())
        return;
    m_ui["icoErase"].keepImage(pictureOf(m_tasks.engine, m_games.eraser.subject));
    open(m_games.eraser, "whoErase");
}

void GuessGames::completeEraser() const {
    if (!m_games.eraser.isSet())
        return;
    // The prize is handed over before end clears the subject. Without an economy or its items the
    // game still ends, but nothing is added.
    if (GEItems* items = m_tasks.economy() ? m_tasks.economy()->items() : nullptr)
        items->addItem(m_games.eraser.subject, 1);
    m_games.eraser.end(false, pauseOf("Erase"), m_tasks.listed.completedCount);
    m_tasks.save();
}

} // namespace tessarine::viewer::economy
