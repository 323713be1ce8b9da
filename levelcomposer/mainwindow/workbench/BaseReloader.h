#pragma once

#include "common/files/qt/FileStamp.h"
#include "levelcomposer/link/EditorDataTransfer.h"
#include "levelcomposer/mainwindow/workbench/ProjectSession.h"
#include "levelcomposer/properties/LoadedResources.h"

namespace tessarine::level {

/// Keeps the resource base and the texts base in step with their files, which the other editors write.
class BaseReloader : public QObject {
    Q_OBJECT

public:
    /// All of these outlive the reloader.
    BaseReloader(ProjectDataManager& storage, LoadedResources& shown, ProjectSession& session,
                 EditorDataTransfer& link);

    /// These read a base again when it has changed. A file that cannot be read is reported once for each change.
    void updateResources();
    void updateTexts();
    /// The user has come back from another program.
    void applicationActivated();

private:
    void projectReplaced();

    ProjectDataManager& m_storage;
    LoadedResources& m_shown;
    ProjectSession& m_session;
    FileStamp m_resourceStamp;
    FileStamp m_textStamp;
    /// AssetComposer has reported a change, which may be one of a picture alone.
    bool m_resourceBaseReloadPending = false;
};

} // namespace tessarine::level
