#pragma once

#include "export/assets/state/ExportSettings.h"

#include <QMap>

namespace tessarine::exporting {

/// Export's command line: pairs of a key and a value.
struct ExportArguments {
    /// `arguments` come without the program's path. A later pair wins, and a key without a value is dropped.
    [[nodiscard]] static ExportArguments parse(const QStringList& arguments);

    QString projectPath;
    /// Every pair but the project's path. Without any, no export is asked for.
    QMap<QString, QString> params;
    /// Whether a key looks like an option, which Export has none of.
    bool hasOption = false;
};

/// What the pairs of Export's command line mean.
struct ExportParams {
    /// A key that is absent leaves its default. For the layouts that is the current one, but all for AssetComposer,
    /// since the editor plays any of them from the exported atlases.
    [[nodiscard]] static ExportParams fromMap(const QMap<QString, QString>& params, const QStringList& layoutNames,
                                              const QString& currentLayoutName);
    /// The command line that has Export do this for the project.
    [[nodiscard]] QStringList toArguments(const QString& projectPath) const;

    ExportSettings settings;
    /// The layout that the editor shows; empty for the one that the project file names.
    QString currentLayoutName;
    bool fromAssetComposer = false;
    bool launchScriptAfterwards = false;
};

} // namespace tessarine::exporting
