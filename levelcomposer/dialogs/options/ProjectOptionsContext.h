#pragma once

#include "levelcomposer/dialogs/options/WorkModeChooser.h"
#include "project/model/ProjectDocument.h"
#include "project/settings/EditorSettings.h"

namespace tessarine::level {

/// The open project as the pages of its options see it.
struct ProjectOptionsContext {
    ProjectDocument& document;
    EditorSettings& settings;
    Prompts& prompts;
    WorkModeGuard guard;

    QString projectFolder;
    QString resourceBaseFile;
    /// Empty when the project has none yet.
    QString textBaseFile;
    /// The present download links of the packs, by pack id.
    std::function<QMap<int, QString>()> packLinks = [] { return QMap<int, QString>(); };
    /// The names of the project's images, by id.
    QMap<int, QString> imageNames;

    /// Reads what others have changed since the dialog opened, so that OK replaces nothing but what the user has
    /// changed in it. False after a failure.
    std::function<bool()> takeInOthersWork = [] { return true; };
    std::function<void(const QString& path)> setTextBaseFile;
    /// Replaces the project's downloadable packs and writes them into its resource base.
    std::function<void(const QMap<int, QString>& packLinks)> saveDownloadables;
};

} // namespace tessarine::level
