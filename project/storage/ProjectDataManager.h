#pragma once

#include "project/storage/multiuser/ProjectRefresher.h"
#include "project/storage/multiuser/SharedSession.h"
#include "project/storage/multiuser/SplitFiles.h"
#include "project/storage/project/ProjectCreator.h"
#include "project/storage/project/ProjectWriter.h"
#include "project/storage/project/ViewerFiles.h"

namespace tessarine::level {

struct OpenOptions {
    /// Export's opening: it takes any catalogue version and work mode without a question, and reports no repeated ids.
    bool forExportProgram = false;
    /// In place of the file's base name, such as the one that the user gave for a file called "project".
    QString projectName;
    Progress* progress = nullptr;
};

/// The storage side of the open project, for LevelComposer and Export alike. It fills and saves a `ProjectDocument`
/// and owns the collaborators that work on single files. Whatever fails has told the user why.
class ProjectDataManager {
public:
    /// `sets` are those of the document. All four outlive this object.
    ProjectDataManager(ProjectDocument& document, ObjectTypeSets& sets, EditorSettings& settings, Clock& clock);
    ~ProjectDataManager();

    /// These replace the open project only when they succeed. They read the project's own settings and "app.icf" and
    /// switch to its work mode; in multi-user mode new ids then come from the shared counter.
    [[nodiscard]] bool openProject(const QString& path, const OpenOptions& options = {});
    [[nodiscard]] bool createProject(const NewProject& project);
    void closeProject();

    /// Synchronises the layouts and saves all of the project; `path` is its project file from then on.
    /// A split project saved in place gets only the files of what has changed.
    [[nodiscard]] bool saveProject(const QString& path, SaveMode mode, SaveOptions options = {});
    /// In place and in the present mode.
    [[nodiscard]] bool saveProject() { return saveProject(getProjectFilePath(), saveMode()); }
    /// Before a test run: the Viewer's copy of the project file as it is on disk, and a "viewer.xml".
    [[nodiscard]] bool saveViewerFiles(const ViewerStart& start);
    bool saveDownloadables();

    /// Whether the file is called "project", which is no name for a game: the editor asks for one before opening it.
    [[nodiscard]] static bool needsProjectName(const QString& path);
    /// The caption of a mode in the question how to save.
    [[nodiscard]] static QString saveModeText(SaveMode mode);

    [[nodiscard]] bool isOpen() const { return !getProjectFilePath().isEmpty(); }
    /// The open project is split, and this user has joined those who work on it.
    [[nodiscard]] bool isShared() const { return m_joined; }
    [[nodiscard]] const ProjectPaths& paths() const { return m_context.stored.paths; }
    [[nodiscard]] QString getProjectFilePath() const { return paths().projectFile(); }
    [[nodiscard]] QString getProjectDir() const { return paths().folder(); }
    /// Stays that of the last project after closing.
    [[nodiscard]] const QString& getProjectName() const { return m_context.stored.name; }
    [[nodiscard]] SaveMode saveMode() const { return m_context.stored.saveMode; }
    [[nodiscard]] QStringList getLayoutNames() const;
    [[nodiscard]] QString getCurrentLayoutName() const;

    /// Gives what shares an id since a merge its own, once nobody else has the project open.
    bool tellApart();
    /// Both holders of each id that stood twice in the layout's files.
    [[nodiscard]] QList<NamedId> getDuplicateIds(const QString& layoutName) const;
    /// The scenes of the layout that no screen shows.
    [[nodiscard]] QList<Scene*> getLostScenes(const QString& layoutName) const;

    [[nodiscard]] StorageContext& context() { return m_context; }
    /// The same object for as long as the manager lives.
    [[nodiscard]] ProjectResources& resources() { return m_context.stored.resources; }
    [[nodiscard]] const ProjectResources& resources() const { return m_context.stored.resources; }
    [[nodiscard]] ProjectLocks& locks() { return m_locks; }
    [[nodiscard]] SharedSession& session() { return m_session; }
    [[nodiscard]] SharedProjectFile& projectFile() { return m_projectFile; }
    [[nodiscard]] SplitFiles& splitFiles() { return m_splitFiles; }
    [[nodiscard]] ProjectRefresher& refresher() { return m_refresher; }

private:
    [[nodiscard]] std::optional<LoadedProject> readProject(const QString& path, const OpenOptions& options, bool isNew);
    bool open(const QString& path, const OpenOptions& options, bool isNew);
    bool checkWorkMode(const ProjectFile& file);
    bool chooseSets(const ProjectFile& file, const OpenOptions& options);
    [[nodiscard]] bool mayDoWithoutMissing(const LoadedProject& project);
    /// Takes them with the screens that need each.
    void forgetMissing(const std::map<QString, std::set<int>>& files);
    void reportIds(int storedNextId);
    void reportAdded(const LayoutUnion& united, const QSet<int>& exceptIn);
    [[nodiscard]] bool replacesSharedFiles(const ProjectPaths& target, SaveMode mode) const;
    [[nodiscard]] QStringList takenSplitFolders(const ProjectPaths& target, SaveMode mode) const;
    [[nodiscard]] bool checkNobodyWorksIn(const QString& folder) const;
    [[nodiscard]] bool mayReplaceOthersFiles(const ProjectPaths& target, SaveMode mode) const;
    bool syncLayouts();
    void followImages(bool marksProject);
    void followSave(const ProjectPaths& former);
    void setJoined(bool joined);

    StorageContext m_context;
    ObjectTypeSets& m_sets;
    ProjectLocks m_locks{m_context};
    SharedProjectFile m_projectFile{m_context, m_locks};
    SharedSession m_session{m_context, m_locks, m_projectFile};
    ProjectRefresher m_refresher{m_context, m_locks};
    SplitFiles m_splitFiles{m_context, m_locks, m_projectFile, m_refresher};
    bool m_joined = false;
};

} // namespace tessarine::level
