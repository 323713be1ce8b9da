/*
 * Keeps two flags about who is reading the project, set from messages, and leads the user through
 * a refusal. The signal follows the change of the flags, so a slot already sees the new state.
 */
#include "common/link/ProjectAccess.h"

namespace tessarine {

bool ProjectAccess::accept(const LinkMessage& message) {
    switch (message.command) {
    case Command::Register:
        // Both flags are set anew, so an answer with neither notice clears them.
        m_exporting = message.params == kReadOnlyNotice;
        m_playing = message.params == kViewerStartedNotice;
        break;
    case Command::ReadMode:
    case Command::EndExport:
        m_exporting = message.command == Command::ReadMode;
        break;
    case Command::ViewerStarted:
    case Command::ViewerStopped:
        m_playing = message.command == Command::ViewerStarted;
        break;
    default:
        return false;
    }
    emit readersTold();
    return true;
}

void ProjectAccess::forgetReaders() {
    m_exporting = m_playing = false;
    emit readersTold();
}

void ProjectAccess::explainRefusal(Prompts& prompts, const QString& reason, const UnsavedWork& work) {
    prompts.warn(tr("Project not registred on server"), reason);
    const QString question = tr("Your changes are not saved. Save them under another name?");
    // Asks again while work remains, so a save that did not succeed can be repeated until the user
    // declines.
    while (work.exists() && prompts.confirm(tr("Warning"), question))
        work.saveElsewhere();
}

} // namespace tessarine
