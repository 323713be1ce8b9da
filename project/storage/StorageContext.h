#pragma once

#include "common/environment/Clock.h"
#include "common/files/qt/BackupNotices.h"
#include "common/files/qt/KnownFile.h"
#include "project/model/ProjectDocument.h"
#include "project/settings/EditorSettings.h"
#include "project/storage/ProjectPaths.h"
#include "project/storage/elements/ElementReader.h"
#include "project/storage/resources/ProjectResources.h"

#include <QObject>
#include <QSet>

namespace tessarine::level {

/// What is known of a project's files, beside the items that were read from them.
struct StoredProject {
    ProjectPaths paths;
    QString name;
    SaveMode saveMode = SaveMode::OneFile;
    /// The project file as this editor has last seen it. A save keeps whatever in it this version does not know.
    QByteArray projectText;
    /// The project file and the layouts of a project that is not shared, as this program last read or wrote them.
    std::vector<KnownFile> files;
    /// The user has agreed to save on a nearly full disk, which every autosave would ask again.
    bool savesWithLittleSpace = false;
    ProjectResources resources;
    /// Every id that was read or reserved.
    QSet<int> usedIds;
    /// Something has been read since the last look for ids that a merge has given to more than one item.
    bool mayRepeatIds = true;
    /// By layout name: both holders of each id that was met twice.
    QMap<QString, QList<NamedId>> duplicateIds;
};

/// What the readers and writers of one program share. Views listen to its signals.
class StorageContext : public QObject {
    Q_OBJECT

public:
    StorageContext(ProjectDocument& projectDocument, EditorSettings& editorSettings, Clock& programClock)
        : document(projectDocument), settings(editorSettings), prompts(projectDocument.context().prompts()),
          clock(programClock) {}

    [[nodiscard]] BackupPolicy backupPolicy() const { return settings.editor.backupPolicy(stored.paths.baseName()); }

    ProjectDocument& document;
    EditorSettings& settings;
    Prompts& prompts;
    Clock& clock;
    StoredProject stored;
    Backups backups;
    BackupNotices backupNotices;

signals:
    /// What is in edit mode is about to go with its screen: the last moment to write it.
    void editedLeaves();
    /// Another user has changed the scene, and all its objects have been replaced.
    void sceneReread(tessarine::level::Scene* scene);
    /// Other users' folders, screens and lists of scenes were taken in: any of these may have come, gone or moved.
    void structureReread();
    /// The resource base was read anew, and the objects have taken their images' sizes and pivots.
    void resourceBaseReread();
    /// The lock state of a scene and its objects has changed.
    void lockStateChanged(tessarine::level::Scene* scene);
};

} // namespace tessarine::level
