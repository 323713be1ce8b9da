#pragma once

#include "assetcomposer/app/session/EditorOptions.h"
#include "assetcomposer/base/BaseContext.h"
#include "assetcomposer/base/TProject.h"
#include "common/environment/EditorProjectOptions.h"
#include "common/environment/PlatformSets.h"
#include "common/link/ProjectLink.h"

#include <QDateTime>
#include <QObject>

#include <memory>

namespace tessarine::assets {

enum class EditMode {
    Normal,
    /// The textures of the last export are in the tree; nothing may be added or deleted.
    Limited,
    ReadOnly,
};

/// The project that AssetComposer has open: its opening and closing, its edit mode, its platform and its exports.
class ProjectSession : public QObject {
    Q_OBJECT

public:
    ProjectSession(Prompts& prompts, Clock& clock, ProjectLink& link);
    ~ProjectSession() override;

    /// Null while none is open.
    [[nodiscard]] TProject* project() const { return m_project.get(); }
    [[nodiscard]] BaseContext& context() { return m_context; }
    [[nodiscard]] EditorOptions& options() { return m_options; }
    [[nodiscard]] const PlatformSets& platforms() const { return m_platforms; }
    /// The ".ridova" that the project was opened through; empty when there is none.
    [[nodiscard]] const QString& levelComposerProjectFile() const { return m_levelComposerProjectFile; }
    /// Where file dialogs start.
    [[nodiscard]] QString& lastDir() { return m_lastDir; }

    // When these fail, the open project stays as it is.
    /// Takes a ".resproj", or a ".ridova" that leads to one.
    bool openProjectFile(const QString& path);
    bool openExportedProject(const QString& path);
    /// Goes on with the same resources for another game that uses them too. Otherwise, stays with the present one.
    void followGame(const QString& levelComposerFile);
    /// Gives the base of the new project, or null.
    TRootBase* createProject(const QString& folder, const QString& baseName);
    /// Null, after telling the user, when it could not be added.
    TRootBase* addBase(const QString& name);

    /// Saves the open project as it is shown, with all that is still being typed. False after telling the user.
    bool save();
    /// Saves, and when that fails asks whether to give up the edits. False when the user would rather stay.
    [[nodiscard]] bool mayLeaveProject();
    /// Saves every base first.
    void closeProject();
    /// Reopens the project with the overrides of that platform; -1 for none.
    void selectPlatform(int platformId);
    [[nodiscard]] int platformId() const { return m_platformId; }
    void ensureSystemImage();

    /// An exported project is always read-only.
    [[nodiscard]] EditMode mode() const;
    void setMode(EditMode mode);

    /// Reads the project anew when another program has changed it on disk.
    void readOutsideChanges();
    /// Makes up for the saves that were put off, as far as their time has come.
    void catchUpOnSaves();
    /// Makes up for them at once, because another program may be about to read the bases.
    void saveOwedChanges();
    /// Whether anything that the user has done is in no file yet.
    [[nodiscard]] bool hasUnsavedWork();

    /// The project file that Export wrote last, be it a moment ago; empty when there is none.
    [[nodiscard]] QString lastExportPath() const;
    void openLastExport();
    void showLastExportTextures();
    void exportAtlases();
    void endExport();
    /// Tells the user why another program could not be asked.
    void reportNoHub();

signals:
    /// A save is near: the last moment to take over what is being typed.
    void editsWanted();
    /// The user saves: what the panels show counts, even if it still waits for a button of its own.
    void aboutToSave();
    /// Whoever shows an edit that waits for a button of its own sets this to true.
    void unsavedWorkAsked(bool* unsaved);
    /// The project is still whole.
    void aboutToClose();
    /// Another project is open, or none.
    void projectChanged();
    /// After `projectChanged`, for a project that the user has opened to edit.
    void openedForEditing();
    /// The mode, the bases or the validity of the export have changed.
    void stateChanged();

private:
    [[nodiscard]] std::unique_ptr<TProject> load(const QString& file, bool exported);
    bool open(const QString& file, bool exported, const QString& levelComposerFile);
    void adopt(std::unique_ptr<TProject> project, const QString& levelComposerFile);
    /// Puts the project as it is on disk in the place of the open one. False when that cannot be opened.
    bool reopen();
    void replaceProject(std::unique_ptr<TProject> project);
    /// The stored bases know the files by their old places.
    void undoUnsavedMoves();
    void readProjectOptions(const QString& folder);
    [[nodiscard]] bool checkLastExport();
    [[nodiscard]] QString atlasExportFolder() const;

    ProjectLink& m_link;
    BaseContext m_context;
    EditorOptions m_options;
    PlatformSets m_platforms;
    EditorProjectOptions m_projectOptions{m_platforms};
    std::unique_ptr<TProject> m_project;
    QString m_levelComposerProjectFile;
    QString m_lastDir;
    int m_platformId = -1;
    EditMode m_mode = EditMode::Normal;
    /// The user has agreed to close the project without the edits that cannot be saved.
    bool m_givenUp = false;
    /// While an export that was asked for here runs: when its index was last written before it began.
    std::optional<QDateTime> m_indexTimeBeforeExport;
};

} // namespace tessarine::assets
