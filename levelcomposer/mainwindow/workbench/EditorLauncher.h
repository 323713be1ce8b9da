#pragma once

#include "common/environment/ProcessStarter.h"
#include "common/environment/Programs.h"
#include "common/ui/SingleInstanceProcess.h"
#include "levelcomposer/link/EditorDataTransfer.h"
#include "project/model/ValueCodec.h"
#include "project/model/types/PropertyTypeCode.h"
#include "project/storage/ProjectDataManager.h"

#include <functional>

namespace tessarine::level {

/// The row of the property panel at which the user stands.
struct CurrentProperty {
    PropertyTypeCode type = PropertyTypeCode::None;
    QString value;
};

/// Opens the project's bases in AssetComposer and TextComposer: through the hub, which raises the one that is running,
/// or directly for a project that the hub is not to know.
class EditorLauncher {
public:
    /// What the other editor does once it has opened the base.
    enum class StartMode { Edit = 0, ConvertBase = 1, UpdateHitMasks = 2 };

    /// The references outlive the launcher.
    EditorLauncher(ProjectDataManager& storage, EditorDataTransfer& link, ProcessStarter& starter,
                   std::function<CurrentProperty()> currentProperty);

    /// `kNoId` stands for what the current property refers to. With `exportPath`, an AssetComposer of its own
    /// works on that folder.
    void callAssetComposer(int resourceId = kNoId, const QString& exportPath = {}, StartMode mode = StartMode::Edit);
    void callTextComposer(int textId = kNoId);

private:
    [[nodiscard]] int idOrCurrent(int id, std::initializer_list<PropertyTypeCode> types) const;
    void start(Program program, const QStringList& arguments);
    void startDirectly(Program program, const QStringList& arguments);

    ProjectDataManager& m_storage;
    EditorDataTransfer& m_link;
    ProcessStarter& m_starter;
    std::function<CurrentProperty()> m_currentProperty;
    SingleInstanceProcess m_assetComposerProcess;
    /// The editors that were started without the hub, by program and base file.
    std::map<std::pair<Program, QString>, qint64> m_started;
};

} // namespace tessarine::level
