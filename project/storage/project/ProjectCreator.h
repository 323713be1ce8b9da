#pragma once

#include "common/files/qt/Entries.h"
#include "project/storage/StorageContext.h"

#include <QDir>

#include <optional>

namespace tessarine::level {

/// What the new-project wizard asks for.
struct NewProject {
    QString parentFolder;
    QString name;
    /// The name of a new, empty resource base; when empty, the project gets a copy of `resourceProjectFile`'s base.
    QString baseName;
    QString resourceProjectFile;
    std::vector<LayoutChoice> layouts;

    /// Any title will do for a game, but not for a folder.
    [[nodiscard]] QString folder() const { return QDir(parentFolder).absoluteFilePath(portableName(name)); }
};

/// A layout that is not yet part of a project.
[[nodiscard]] std::unique_ptr<Layout> createLayout(ModelContext& context, const LayoutChoice& choice);

/// Writes "project.resproj", by which AssetComposer finds the base of that name. Reports a failure.
[[nodiscard]] bool createResourceProjectFile(const QString& folder, const QString& baseName, Prompts& prompts);

/// Writes a new project's folder, split in multi-user mode, and gives the path of its project file.
/// The project that is open is not touched. Reports a failure.
[[nodiscard]] std::optional<QString> createProjectFiles(const StorageContext& context, const NewProject& project);
/// Makes room for the next attempt. What is hidden in the folder may have been there before, such as a repository.
void removeNewProject(const QString& folder);

} // namespace tessarine::level
