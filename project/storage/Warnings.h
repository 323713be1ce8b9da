#pragma once

#include "common/environment/Prompts.h"
#include "common/files/qt/QtFiles.h"
#include "project/model/Messages.h"

namespace tessarine::level {

/// Shows a warning titled "Error". Gives false, so that a failing operation can return it.
inline bool reportError(Prompts& prompts, const QString& text, const QString& details = {}) {
    prompts.ask({.severity = Severity::Warning, .title = message(Message::Error), .text = text, .details = details});
    return false;
}

/// For what has stopped a save.
inline bool reportNotSaved(Prompts& prompts, const QString& text, const QString& reason = {}) {
    prompts.ask({.severity = Severity::Warning,
                 .title = message(Message::Error),
                 .text = text + '\n' + QObject::tr("Nothing was saved."),
                 .informativeText = reason});
    return false;
}

/// Whether a step of a save worked. When not, shows `which` with the path, and the system's reason below it.
template <typename Outcome>
[[nodiscard]] bool savedOrReported(const Outcome& outcome, Prompts& prompts, Message which, const QString& path) {
    return outcome || reportNotSaved(prompts, message(which).arg(path), reasonOf(outcome));
}

/// For a file that is well-formed but is not what it should be.
inline bool reportInvalidFile(Prompts& prompts, const QString& path, const QString& why = {}) {
    return reportError(prompts, message(Message::XmlInvalid).arg(path) + (why.isEmpty() ? why : QString('\n' + why)));
}

/// For a file that lacks the element or the attribute of that name.
inline bool reportMissingPart(Prompts& prompts, const QString& path, const QString& name) {
    return reportInvalidFile(prompts, path, message(Message::AttributeNotFound).arg(name));
}

/// Whether a file operation worked. When not, shows `which` with the path, and the system's reason below it.
template <typename Outcome>
[[nodiscard]] bool succeeded(const Outcome& outcome, Prompts& prompts, Message which, const QString& path = {}) {
    if (outcome)
        return true;
    prompts.ask({.severity = Severity::Warning,
                 .title = message(Message::Error),
                 .text = path.isEmpty() ? message(which) : message(which).arg(path),
                 .informativeText = reasonOf(outcome)});
    return false;
}

} // namespace tessarine::level
