#pragma once

#include "common/environment/Prompts.h"

#include <QObject>
#include <QStringList>

namespace tessarine {

/// Why a name was refused that `isPortableName` does not take.
inline constexpr char kNameRule[] =
    R"(A name cannot end in "." or hold any of / \ : * ? " < > | or be that of a device, such as CON.)";

/// `text` over "Do you want to continue?", with Ok and Cancel.
[[nodiscard]] inline Prompt continueQuestion(const QString& text, Answer preferred = Answer::Ok) {
    return {.text = text,
            .answers = Answer::Ok | Answer::Cancel,
            .preferred = preferred,
            .informativeText = QObject::tr("Do you want to continue?")};
}

[[nodiscard]] inline bool askToContinue(Prompts& prompts, const QString& text, Answer preferred = Answer::Ok) {
    return prompts.ask(continueQuestion(text, preferred)) == Answer::Ok;
}

/// With a check box by which a user who agrees switches `keepAsking` off. Once it is off, the answer is yes unasked.
[[nodiscard]] inline bool askToContinueUnlessSilenced(Prompts& prompts, const QString& text, bool& keepAsking) {
    if (!keepAsking)
        return true;
    bool isTicked = true;
    Prompt question = continueQuestion(text);
    question.checkBoxText = QObject::tr("Show this query every time?");
    question.checked = &isTicked;
    const bool agrees = prompts.ask(question) == Answer::Ok;
    keepAsking = isTicked || !agrees;
    return agrees;
}

/// Adds names below the text: the first ones at once, and all of them on request.
inline void listNames(Prompt& prompt, const QStringList& names) {
    constexpr int kNamesShown = 10;
    const bool areMany = names.size() > kNamesShown;
    prompt.informativeText += names.mid(0, kNamesShown).join('\n') + (areMany ? "\n..." : "");
    prompt.details = areMany ? names.join('\n') : QString();
}

} // namespace tessarine
