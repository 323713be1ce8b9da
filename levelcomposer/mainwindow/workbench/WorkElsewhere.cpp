/*
 * Guards against going on without work that is still unsaved in the text or asset editor. With a
 * registered link, offerToSave queries the editors through ask, puts the choice to the user and,
 * if wanted, has them save. Without needing the link, mayBeMissing only learns from openEditors
 * which editors are running with this project, and warns. Both return true when the caller may go
 * on.
 */
#include "levelcomposer/mainwindow/workbench/WorkElsewhere.h"

#include "common/environment/Programs.h"
#include "common/link/SignOfLife.h"
#include "project/model/Messages.h"

#include <QEventLoop>
#include <QTimer>

#include <algorithm>

namespace tessarine::level {

namespace {

constexpr int kAnswerMs = 1000;
constexpr int kSaveMs = 5000;

QString tr(const char* text) {
    return QCoreApplication::translate("WorkElsewhere", text);
}

QString nameOf(const QString& editor) {
    return programName(editor == peer::kTextComposer ? Program::TextComposer : Program::AssetComposer);
}

} // namespace

// Sends the request to each editor, then blocks in a local event loop until all have answered or
// the patience runs out. An editor that stayed silent is still Unknown in the result.
std::map<QString, WorkElsewhere::State> WorkElsewhere::ask(const QStringList& editors, Request request,
                                                           int patienceMs) {
    std::map<QString, State> states;
    QEventLoop waiting;
    // With the loop as context, the connection ends with it and cannot touch these locals
    // afterwards.
    QObject::connect(&m_link, &EditorDataTransfer::workTold, &waiting, [&](const QString& editor, bool unsaved) {
        // Ignores editors that were not asked.
        if (const auto asked = states.find(editor); asked != states.end())
            asked->second = unsaved ? State::Unsaved : State::Saved;
        if (std::ranges::none_of(states, [](const auto& state) { return state.second == State::Unknown; }))
            waiting.quit();
    });
    for (const QString& editor : editors) {
        states[editor] = State::Unknown;
        (m_link.*request)(editor);
    }
    // Meanwhile the hub may ask to close the project.
    const Project::Command command(m_project);
    QTimer::singleShot(patienceMs, &waiting, &QEventLoop::quit);
    // Other events still run, or no answer could arrive, but user input has to wait.
    waiting.exec(QEventLoop::ExcludeUserInputEvents);
    return states;
}

bool WorkElsewhere::offerToSave() {
    if (!m_link.connection().isRegistered())
        return true;
    QStringList unsaved;
    for (const auto& [editor, state] :
         ask({peer::kTextComposer, peer::kAssetComposer}, &EditorDataTransfer::askForUnsavedWork, kAnswerMs)) {
        if (state == State::Unsaved)
            unsaved << editor;
        else if (state == State::Unknown &&
                 !m_project.prompts().confirm(
                     message(Message::Warning),
                     tr("%1 does not answer. What is not saved there will be missing. Continue?").arg(nameOf(editor)),
                     Answer::No))
            return false;
    }
    if (unsaved.isEmpty())
        return true;

    QStringList names;
    std::ranges::transform(unsaved, std::back_inserter(names), nameOf);
    const Answer answer = m_project.prompts().ask(
        {Severity::Question, message(Message::Warning),
         tr("There is unsaved work in %1. Do you want to save it?").arg(names.join(tr(" and "))),
         Answer::Yes | Answer::No | Answer::Cancel, Answer::Yes});
    // No goes on without saving; Cancel stops the caller.
    if (answer != Answer::Yes)
        return answer == Answer::No;
    for (const auto& [editor, state] : ask(unsaved, &EditorDataTransfer::saveWorkOf, kSaveMs)) {
        // Silence counts as not saved, so an editor that needs more than five seconds stops the
        // caller too.
        if (state != State::Saved) {
            showError(m_project.prompts(),
                      tr("%1 has not saved by now. Please look there, then try again.").arg(nameOf(editor)));
            return false;
        }
    }
    return true;
}

bool WorkElsewhere::mayBeMissing() const {
    const QString editors = openEditors();
    return editors.isEmpty() || m_project.prompts().confirm(
                                    message(Message::Warning),
                                    tr("What is not saved in %1 will be missing. Continue?").arg(editors), Answer::No);
}

// Names the running editors, joined for use in a sentence; the result is empty when there are
// none.
QString WorkElsewhere::openEditors() const {
    QStringList names;
    for (const QString& editor : QStringList{peer::kTextComposer, peer::kAssetComposer}) {
        if (SignOfLife::processWith(editor, m_project.storage().getProjectDir()))
            names << nameOf(editor);
    }
    return names.join(tr(" and "));
}

} // namespace tessarine::level
