#pragma once

#include "common/environment/Prompts.h"

#include <QObject>

namespace tessarine::texts {

/// Tells the user of a file that could not be read or written.
inline void warnError(Prompts& prompts, const QString& text) {
    prompts.warn(QObject::tr("ERROR"), text);
}

/// Tells the user of a flaw in an import file, and asks whether to go on.
[[nodiscard]] inline Answer askToContinue(Prompts& prompts, const QString& flaw, Answers answers) {
    const QString text = flaw + '\n' + QObject::tr("Do you want to continue import?");
    return prompts.ask({Severity::Warning, QObject::tr("ERROR"), text, answers, Answer::No});
}

[[nodiscard]] inline bool continueImport(Prompts& prompts, const QString& flaw) {
    return askToContinue(prompts, flaw, Answer::Yes | Answer::No) == Answer::Yes;
}

} // namespace tessarine::texts
