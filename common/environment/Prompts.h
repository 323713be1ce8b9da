#pragma once

#include <QFlags>
#include <QString>

namespace tessarine {

enum class Severity { Information, Question, Warning, Critical };

/// The buttons of a message box.
enum class Answer {
    Ok = 1 << 0,
    Cancel = 1 << 1,
    Yes = 1 << 2,
    No = 1 << 3,
    YesToAll = 1 << 4,
    NoToAll = 1 << 5,
    Save = 1 << 6,
    Discard = 1 << 7,
    Retry = 1 << 8,
    Ignore = 1 << 9,
    Abort = 1 << 10,
    Apply = 1 << 11,
};
Q_DECLARE_FLAGS(Answers, Answer)

constexpr Answers operator|(Answer left, Answer right) {
    return Answers(left) | right;
}

struct Prompt {
    Severity severity = Severity::Question;
    QString title;
    QString text;
    Answers answers = Answer::Ok;
    /// The button that Return presses.
    Answer preferred = Answer::Ok;
    /// A long text, shown on request.
    QString details;
    /// A second, lighter paragraph below the text.
    QString informativeText;
    /// With `checked`, the box shows a check box of this text, which starts from that value and leaves its state there.
    QString checkBoxText;
    bool* checked = nullptr;

    /// The answer that changes least: what closing the box means, and what is taken when nobody can be asked.
    [[nodiscard]] Answer cautiousAnswer() const {
        for (Answer answer : {Answer::Cancel, Answer::Abort, Answer::No, Answer::NoToAll}) {
            if (answers.testFlag(answer))
                return answer;
        }
        return preferred;
    }
};

/// Asks and tells the user. Windows show message boxes; an unattended export writes to its log.
class Prompts {
public:
    virtual ~Prompts() = default;

    virtual Answer ask(const Prompt& prompt) = 0;

    void inform(const QString& title, const QString& text) { ask({Severity::Information, title, text}); }
    void warn(const QString& title, const QString& text) { ask({Severity::Warning, title, text}); }
    void critical(const QString& title, const QString& text) { ask({Severity::Critical, title, text}); }

    /// A question with "Yes" and "No".
    [[nodiscard]] bool confirm(const QString& title, const QString& question, Answer preferred = Answer::Yes) {
        return ask({Severity::Question, title, question, Answer::Yes | Answer::No, preferred}) == Answer::Yes;
    }
};

/// For a look at what is no concern of the user's.
class NoPrompts : public Prompts {
public:
    Answer ask(const Prompt& prompt) override { return prompt.cautiousAnswer(); }
};

} // namespace tessarine
