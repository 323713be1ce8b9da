#pragma once

// The files by which the Viewer finds a game: in a project's folder, and in an exported build.

#include "common/files/Result.h"
#include "project/storage/StorageContext.h"
#include "project/storage/elements/ElementWriter.h"

namespace tessarine::level {

/// What the Viewer reads in a game's folder beside "app.icf": more settings, the first picture, and the page that opens
/// at the end. Few games have them.
inline constexpr const char* kOptionalGameFiles[] = {"platform.icf", "default.dat", "survey.txt"};

/// What a new "viewer.xml" starts with. The screen and the layout are positions, not ids.
struct ViewerStart {
    int screen = 0;
    int layout = 0;
    QString project = kViewerProjectFileName;
    QByteArray encoding = "UTF-8";
};

/// Writes the default "viewer.xml" unless the folder has a readable one.
Status ensureViewerXml(const QString& folder, const ViewerStart& start, Prompts& prompts);

/// Writes the Viewer's copy of the project file, pointed at AssetComposer's exported atlases while those are valid,
/// and makes sure of a "viewer.xml".
Status saveExportViewerXml(const StorageContext& context, const XmlElement& projectRoot, const ViewerStart& start,
                           Prompts& prompts);

/// Where a build keeps its bases, relative to its project file.
struct BuildBases {
    QString resourceBaseName;
    /// Empty for a project without texts.
    QString textBaseName;
    QString textFolder;
};

/// Writes "project.ridova" and "layout.json" of a build with this one layout. The reason of a failure is the message
/// for the user. `resourceFileIds` gives the numbers of the files of each image and animation.
Status saveExportProjectType0(const ProjectDocument& document, const Layout& layout, const QString& folder,
                              const BuildBases& bases, const QMap<int, QList<int>>& resourceFileIds = {});

} // namespace tessarine::level
