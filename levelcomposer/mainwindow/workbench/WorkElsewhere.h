#pragma once

#include "levelcomposer/link/EditorDataTransfer.h"
#include "levelcomposer/tree/core/Project.h"

#include <map>

namespace tessarine::level {

/// What the user has typed in TextComposer or AssetComposer and has not saved there. Whoever plays or exports the game
/// reads the files, where it is missing.
class WorkElsewhere {
public:
    /// Both outlive this object.
    WorkElsewhere(Project& project, EditorDataTransfer& link) : m_project(project), m_link(link) {}

    /// Offers to have it saved. True when it is, when the user can do without it, or when there is none.
    [[nodiscard]] bool offerToSave();
    /// Without a hub, and in a shared project, the editors cannot be asked. This asks the user whether to go on without
    /// it, if an editor is open on the project.
    [[nodiscard]] bool mayBeMissing() const;
    /// Names the editors that are open on the project.
    [[nodiscard]] QString openEditors() const;

    /// Has the editors go on with this project if it uses the same bases, as a copy does.
    void takeAlong(const QString& projectFile) { m_link.takeEditorsAlong(projectFile); }

private:
    enum class State { Saved, Unsaved, Unknown };
    using Request = bool (EditorDataTransfer::*)(const QString& editor);

    /// Sends the request to each of the editors. One that has not answered in time stays unknown.
    [[nodiscard]] std::map<QString, State> ask(const QStringList& editors, Request request, int patienceMs);

    Project& m_project;
    EditorDataTransfer& m_link;
};

} // namespace tessarine::level
