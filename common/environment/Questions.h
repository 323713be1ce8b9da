#pragma once

#include "common/environment/Prompts.h"

#include <QObject>

namespace tessarine {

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

/// With a check box by which the user switches `keepAsking` off. Once it is off, the answer is yes unasked.
[[nodiscard]] inline bool askToContinueUnlessSilenced(Prompts& prompts, const QString& text, bool& keepAsking) {
    Prompt question = continueQuestion(text);
    question.checkBoxText = QObject::tr("Show this query every time?");
    question.checked = &keepAsking;
    return !keepAsking || prompts.ask(question) == Answer::Ok;
}

} // namespace tessarine
