/*
 * Follows the names in scene objects' properties to JSON files and collects the levels, ids and
 * tile set images listed there. filesNamedBy() gathers the names from the screens, readJson()
 * opens each file, and the public functions pick out their part. No failure is reported: whatever
 * is missing or has the wrong type turns into an empty list or a default value.
 */
#include "project/storage/project/LevelConfigs.h"

#include "common/files/qt/QtFiles.h"
#include "project/model/ValueCodec.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>

namespace tessarine::level {

namespace {

// A name that leads out of the project, an unreadable file, broken JSON and a root that is no
// object all give the same empty object.
QJsonObject readJson(const QString& projectFolder, const QString& name) {
    const std::optional<QString> path = containedPath(projectFolder, name);
    return path ? QJsonDocument::fromJson(readFile(*path).valueOr({})).object() : QJsonObject();
}

// An entry that is no whole number, even "12" in quotes, becomes 0 and stays in the list.
QList<int> idsOf(const QJsonValue& list) {
    QList<int> ids;
    for (const QJsonValue id : list.toArray())
        ids << id.toInt();
    return ids;
}

/// Each once, in tree order.
QStringList filesNamedBy(const QList<Screen*>& screens, const QString& propertyId) {
    QVector<SceneObject*> objects;
    for (const Screen* screen : screens)
        screen->collectObjects(objects);
    QStringList names;
    // The value is split as in configFilesIn() for either property, so one value can add several
    // names and a bare number adds none.
    for (const SceneObject* object : std::as_const(objects))
        names += configFilesIn(object->value(propertyId));
    names.removeDuplicates();
    return names;
}

QList<int> readTilesetImages(const QString& projectFolder, const QString& mapFile) {
    QList<int> ids;
    for (const QJsonValue tileset : readJson(projectFolder, mapFile).value("tilesets").toArray()) {
        // A missing id has to be caught before toInt(), which would turn it into 0.
        if (const QJsonValue id = tileset["imageid"]; !id.isUndefined() && id.toInt() != kNoId)
            ids << id.toInt();
    }
    return ids;
}

} // namespace

// "12" is an id and gives no names, while "a.json;b.json;" gives two, as empty parts are dropped.
QStringList configFilesIn(const QString& value) {
    bool isId = false;
    static_cast<void>(value.toInt(&isId));
    return isId ? QStringList() : value.split(';', Qt::SkipEmptyParts);
}

// An entry without "file" or "pack" is still added, with an empty name or 0.
QList<LevelEntry> readLevelConfig(const QString& projectFolder, const QString& configFile) {
    QList<LevelEntry> entries;
    for (const QJsonValue level : readJson(projectFolder, configFile).value("levels").toArray())
        entries.append({level["file"].toString(), level["pack"].toInt()});
    return entries;
}

QStringList levelConfigsOf(const QList<Screen*>& screens) {
    return filesNamedBy(screens, "configFile");
}

QList<LevelEntry> readLevelConfigs(const QString& projectFolder, const QList<Screen*>& screens) {
    QList<LevelEntry> entries;
    // Files are read once each, but a level that two of them list appears twice.
    for (const QString& configFile : levelConfigsOf(screens))
        entries += readLevelConfig(projectFolder, configFile);
    return entries;
}

LevelResources readLevelResources(const QString& projectFolder, const QString& levelFile) {
    const QJsonValue resources = readJson(projectFolder, levelFile).value("res");
    return {idsOf(resources["images"]), idsOf(resources["sounds"]), idsOf(resources["texts"])};
}

// Ids are joined without removing repeats, so an image that two levels use is in the result twice.
LevelResources resourcesOfLevels(const QString& projectFolder, const QList<Screen*>& screens) {
    LevelResources all;
    for (const LevelEntry& entry : readLevelConfigs(projectFolder, screens)) {
        const LevelResources resources = readLevelResources(projectFolder, entry.file);
        all.images += resources.images;
        all.sounds += resources.sounds;
        all.texts += resources.texts;
    }
    return all;
}

QList<int> imagesOfTileMaps(const QString& projectFolder, const QList<Screen*>& screens) {
    QList<int> ids;
    for (const QString& mapFile : filesNamedBy(screens, "file_name"))
        ids += readTilesetImages(projectFolder, mapFile);
    return ids;
}

} // namespace tessarine::level
