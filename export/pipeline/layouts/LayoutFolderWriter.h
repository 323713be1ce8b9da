#pragma once

#include "export/assets/state/ExportContext.h"

#include <QJsonObject>

namespace tessarine::exporting {

/// Writes "platforms" of an export folder: for each layout its project file, texts, level files and scripts.
class LayoutFolderWriter {
public:
    /// `previousExport` is the folder that an express export takes its resources from, which may be its own.
    LayoutFolderWriter(ExportContext& context, const QString& previousExport);

    /// A layout that fails does not keep the others from being written.
    [[nodiscard]] bool saveLayouts();
    /// Gives each screen the images and their file numbers that it had in the previous export.
    [[nodiscard]] bool updateLayoutJson();

private:
    struct Target {
        const level::Layout* layout;
        QString folderName;
        QJsonObject previousLayout;
    };

    bool saveLayout(const Target& target);
    void saveSvnRevision(const QString& layoutFile, const QString& folder);

    ExportContext& m_context;
    std::vector<Target> m_targets;
};

} // namespace tessarine::exporting
