#pragma once

#include "viewer/economy/tasks/Tasks.h"

namespace tessarine::viewer::economy {

/// Runs the four mini-games of the task table: who owns an item, in which year a task took place, the roulette and the
/// eraser. The last two are played by the designer's own objects.
class GuessGames {
public:
    explicit GuessGames(Tasks& tasks)
        : m_tasks(tasks), m_games(tasks.book.games), m_object(tasks.object), m_ui(tasks.ui) {}

    void beginDue() const;

    void showGuessWho() const;
    void answerGuessWho(int owner) const;
    void payGuessWho() const { pay(m_games.guessWho, ""); }

    void showGuessYear() const;
    void AnswerGuessYear(int slot) const;
    void payGuessYear() const { pay(m_games.guessYear, "3"); }

    void showRoulette() const;
    void completeRoulette() const;

    /// Whether it is due or not.
    void startEraser() const;
    void showEraser() const;
    void completeEraser() const;

private:
    // `ending` is what the names of a game's parameters end with.

    [[nodiscard]] int pauseOf(const std::string& ending) const;
    [[nodiscard]] Reward rewardOf(const std::string& ending) const;
    void showReward(const std::string& ending) const;
    void pay(MiniGame& game, const std::string& ending) const;
    void open(MiniGame& game, std::string_view windowKey) const;

    /// The completed tasks that questions can be about.
    [[nodiscard]] std::vector<TaskPtr> pastTasks() const;
    void beginGuessWho() const;
    void beginGuessYear() const;
    void beginEraser() const;
    /// The number that is a task's whole name; 0 for any other name.
    [[nodiscard]] int yearOf(int taskId) const;
    [[nodiscard]] int latestYear() const;
    void drawYearAnswers() const;

    Tasks& m_tasks;
    MiniGames& m_games;
    GObject& m_object;
    const Widgets& m_ui;
};

} // namespace tessarine::viewer::economy
