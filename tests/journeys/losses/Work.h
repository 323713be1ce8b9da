#pragma once

#include "tests/support/programs/Installation.h"

namespace tessarine::test {

/// Somebody's work with one real program, done over and over: each time it changes a number in the files by one.
/// Every step copes with a program that has been killed in the meantime.
class Work {
public:
    virtual ~Work() = default;

    /// Where the work is saved.
    [[nodiscard]] virtual QString folder() const = 0;
    /// The number as each file that holds it has it. The first is the one that the program goes on from.
    [[nodiscard]] virtual QList<int> storedNumbers() const = 0;

    /// Starts the program and waits until it shows the work.
    [[nodiscard]] virtual bool open() = 0;
    /// Makes the number one higher and saves.
    virtual void editAndSave() = 0;
    /// Whether the program is telling of a failed save.
    [[nodiscard]] virtual bool complains() const;
    /// Answers the complaint and saves what the program still holds.
    virtual void saveAgain() = 0;
    /// Ends the program in the regular way, once it has done all that it was asked. Gives its exit code.
    [[nodiscard]] virtual int quit() const;

    [[nodiscard]] QProcessEnvironment& environment() { return m_installation.environment(); }

protected:
    /// Keeps its window out of the way of the keys that were meant for a killed editor.
    void startHub();
    /// Waits for the main window, which has this title.
    [[nodiscard]] bool start(Program program, const QStringList& arguments, const QString& title);
    /// Waits until the condition holds or the program has ended. True when it still runs.
    bool await(const std::function<bool()>& condition) const;
    /// Waits for a window and gives it the keyboard. Empty when the program has ended, or complains in front of it.
    QString focus(const QString& title) const;
    [[nodiscard]] QString titleInFront() const { return m_display.xdotool({"getactivewindow", "getwindowname"}); }
    /// In the main window.
    void press(const QString& keys) const;
    void click(QPoint point) const;
    /// Waits for a message box, presses Return in it and waits until it has gone.
    void acceptBox(const QString& title = kComplaintTitle) const;

    static constexpr char kComplaintTitle[] = "^error$";

    Display m_display;
    Installation m_installation{&m_display};
    RunningProgram* m_program = nullptr;
    QString m_title;
};

// The kinds of work, each with a project of its own.
[[nodiscard]] std::unique_ptr<Work> addingScreensToOneFile();
[[nodiscard]] std::unique_ptr<Work> addingScreensToSplitProject();
[[nodiscard]] std::unique_ptr<Work> editingSplitScene();
[[nodiscard]] std::unique_ptr<Work> addingImages();
[[nodiscard]] std::unique_ptr<Work> writingTexts();
[[nodiscard]] std::unique_ptr<Work> playing();
[[nodiscard]] std::unique_ptr<Work> searchingThePier();
[[nodiscard]] std::unique_ptr<Work> solvingJigsaw();

} // namespace tessarine::test
