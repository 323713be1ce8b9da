#pragma once

// The JSON files that scene objects name. One that cannot be read, or lies outside the project, counts as empty.

#include "project/model/items/Layout.h"

namespace tessarine::exporting {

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

/// The files that this property names in the layout's objects, each once, in tree order.
[[nodiscard]] QStringList filesNamedBy(const QList<level::Screen*>& screens, const QString& propertyId);

[[nodiscard]] QList<LevelEntry> readLevelConfig(const QString& projectFolder, const QString& configFile);
/// The entries of every file that a "configFile" property names.
[[nodiscard]] QList<LevelEntry> readLevelConfigs(const QString& projectFolder, const QList<level::Screen*>& screens);
[[nodiscard]] LevelResources readLevelResources(const QString& projectFolder, const QString& levelFile);
[[nodiscard]] QList<int> readTilesetImages(const QString& projectFolder, const QString& mapFile);

// What the objects of these screens use by way of such files, whether or not they name it too.
[[nodiscard]] LevelResources resourcesOfLevels(const QString& projectFolder, const QList<level::Screen*>& screens);
[[nodiscard]] QList<int> imagesOfTileMaps(const QString& projectFolder, const QList<level::Screen*>& screens);

} // namespace tessarine::exporting
