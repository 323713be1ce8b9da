#pragma once

// The JSON files that scene objects name. One that cannot be read, or lies outside the project, counts as empty.

#include "project/model/items/Layout.h"

namespace tessarine::level {

/// An entry of a level configuration file.
struct LevelEntry {
    /// Relative to the project's folder.
    QString file;
    int pack = 0;
};

/// The ids that a level file lists.
struct LevelResources {
    QList<int> images;
    QList<int> sounds;
    QList<int> texts;
};

/// The names in a "configFile" value. That is either names, between semicolons, or the id of a configuration that was
/// imported.
[[nodiscard]] QStringList configFilesIn(const QString& value);
[[nodiscard]] QList<LevelEntry> readLevelConfig(const QString& projectFolder, const QString& configFile);
/// Every file that a "configFile" property names.
[[nodiscard]] QStringList levelConfigsOf(const QList<Screen*>& screens);
/// The entries of all these files.
[[nodiscard]] QList<LevelEntry> readLevelConfigs(const QString& projectFolder, const QList<Screen*>& screens);
[[nodiscard]] LevelResources readLevelResources(const QString& projectFolder, const QString& levelFile);

// What the objects of these screens use by way of such files, whether or not they name it too.
[[nodiscard]] LevelResources resourcesOfLevels(const QString& projectFolder, const QList<Screen*>& screens);
[[nodiscard]] QList<int> imagesOfTileMaps(const QString& projectFolder, const QList<Screen*>& screens);

} // namespace tessarine::level
