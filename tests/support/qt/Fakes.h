#pragma once

// Recording stand-ins for the outside world.

#include "common/environment/Clock.h"
#include "common/environment/ProcessStarter.h"
#include "common/environment/Progress.h"
#include "common/environment/Prompts.h"

#include <QSet>
#include <QStringList>

#include <deque>
#include <vector>

namespace tessarine::test {

/// Keeps every prompt. A question takes the next of `answers`, and its cautious answer when there is none.
struct RecordingPrompts : Prompts {
    std::vector<Prompt> shown;
    std::deque<Answer> answers;

    Answer ask(const Prompt& prompt) override {
        shown.push_back(prompt);
        if (answers.empty() || prompt.answers == Answers(Answer::Ok))
            return prompt.cautiousAnswer();
        const Answer answer = answers.front();
        answers.pop_front();
        return answer;
    }

    [[nodiscard]] QStringList texts() const {
        QStringList all;
        for (const Prompt& prompt : shown)
            all << prompt.text;
        return all;
    }

    /// Whether the text of any prompt holds `words`.
    [[nodiscard]] bool said(const QString& words) const { return !texts().filter(words).isEmpty(); }
};

/// Counts steps, and cancels once `cancelAfter` of them are done.
struct RecordingProgress : Progress {
    QStringList labels;
    int steps = 0;
    int cancelAfter = -1;
    bool finished = false;

    void start(const QString& label, int) override { labels << label; }
    void advance(int count = 1) override { steps += count; }
    void finish() override { finished = true; }
    [[nodiscard]] bool cancelled() const override { return cancelAfter >= 0 && steps >= cancelAfter; }
};

/// A clock that moves only when it is told to, or when somebody sleeps on it.
struct ManualClock : Clock {
    QDateTime time{QDate(2020, 3, 5), QTime(14, 7, 9)};

    [[nodiscard]] QDateTime now() const override { return time; }
    void sleep(int milliseconds) override { time = time.addMSecs(milliseconds); }
};

/// Starts nothing. The process id of a call is its number, counted from 1.
struct RecordingStarter : ProcessStarter {
    std::vector<ProcessCall> calls;
    QSet<qint64> ended;
    bool failing = false;

    Result<qint64> startDetached(const ProcessCall& call) override {
        calls.push_back(call);
        if (failing)
            return Failure{"Cannot start " + call.program.toStdString()};
        return static_cast<qint64>(calls.size());
    }
    [[nodiscard]] bool isRunning(qint64 processId) const override { return !ended.contains(processId); }
};

} // namespace tessarine::test
