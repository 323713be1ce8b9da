/*
 * Builds the XML document of a resource base, writes it to disk and then brings the models in the
 * viewer database into line with their textures. Both public functions run the same steps and
 * differ in the path and the index style. The downloadable packs are listed first, then the index,
 * and the file ids of pictures and animations are kept in the export state for later use. A step
 * that fails is reported and ends the run, so the database is not touched unless the document has
 * been written.
 */
#include "export/assets/output/ResourceIndexWriter.h"

#include "common/files/qt/QtFiles.h"
#include "common/formats/models/ModelTables.h"
#include "common/formats/xml/XmlText.h"
#include "export/assets/output/LevelPacks.h"
#include "export/assets/output/ResourceIndex.h"
#include "export/assets/state/ExportPaths.h"
#include "project/model/Messages.h"
#include "project/storage/resources/ModelTextureUVs.h"

namespace tessarine::exporting {

using level::Message;
using level::message;

namespace {

// A picture has one id, and an animation has one for each frame, in frame order and with repeats:
// frames on the textures 4, 4 and 5 give 4, 4, 5. Both kinds share one map, so a picture and an
// animation with the same id would have their lists joined.
QMap<int, QList<int>> fileIdsOfResources(const ExportState& state) {
    QMap<int, QList<int>> fileIds;
    const level::ResourceBase& base = state.exported;
    for (auto image = base.images.cbegin(); image != base.images.cend(); ++image)
        fileIds[image.key()] << state.files.fileId(FileKind::Texture, image->fileName());
    for (auto animation = base.animations.cbegin(); animation != base.animations.cend(); ++animation) {
        for (const level::ImageResourceInfo& frame : animation->frames)
            fileIds[animation.key()] << state.files.fileId(FileKind::Texture, animation->frameFileName(frame));
    }
    return fileIds;
}

// The pack column has to be there before the first model is stored with its texture's pack. The
// coordinates depend on the size of the texture file, so they are left as they are when the table
// does not have that file. The first failure ends the loop.
Status mapModels(sql::Database& database, const ExportState& state) {
    if (Status added = ensurePackColumn(database); !added)
        return added;
    for (auto model = state.exported.models.cbegin(); model != state.exported.models.cend(); ++model) {
        const level::ImageResourceInfo& texture = model->texture;
        const int fileId = state.files.fileId(FileKind::Texture, texture.fileName());
        Status status = setModelFrameId(database, model.key(), fileId, texture.pack);
        if (const ExportFile* file = state.files.find(FileKind::Texture, texture.fileName()); status && file)
            status = level::updateModelTextureUVs(database, model.key(), texture, file->size);
        if (!status)
            return status;
    }
    return {};
}

bool updateModelsDatabase(ExportContext& context, const QString& path) {
    // Without models or without a database there is nothing to map, which counts as success.
    if (context.state.exported.models.isEmpty() || !QFileInfo::exists(path))
        return true;
    Result<sql::Database> database = sql::Database::open(toPath(path), sql::Database::Mode::ReadWrite);
    if (!database)
        return context.reporter.fail(QString("Can't open database: %1\n").arg(reasonOf(database)));
    // One transaction for all models: the mapping must happen once for each database, so a run
    // that fails halfway must not keep its first models.
    const Status mapped = database->transaction([&] { return mapModels(*database, context.state); });
    return mapped || context.reporter.fail(QString("SQL error: %1\n%2").arg(reasonOf(mapped), path));
}

bool save(ExportContext& context, const QString& path, IndexStyle style) {
    const QString baseFolder = getParentFolderPath(path);
    XmlElement root("resources");
    const QMap<int, level::PackInfo>& packs = context.resources.base.packs;
    for (auto pack = packs.cbegin(); pack != packs.cend(); ++pack) {
        // Created with the first pack, so a project without packs has no such element.
        XmlElement& downloadables = root.ensureChild("downloadables");
        if (const Status listed = writeLevelPack(context, downloadables, pack.key(), pack->url, baseFolder); !listed)
            return context.reporter.fail(reasonOf(listed));
    }
    writeResourceIndex(context, style, root);
    context.state.resourceFileIds = fileIdsOfResources(context.state);

    if (!makeFolder(QFileInfo(path).path()))
        return context.reporter.fail(message(Message::BaseFolderNotCreated));
    const QByteArray text = context.settings.releaseMode ? toXml(root, {.indent = -1}).trimmed() : toXml(root);
    if (const Status written = writeFile(path, text); !written)
        return context.reporter.fail(message(Message::NamedFileNotOpen).arg(namePart(path)) + '\n' + reasonOf(written));
    return updateModelsDatabase(context, baseFolder + '/' + kViewerDatabaseName);
}

} // namespace

bool saveResourceBase(ExportContext& context) {
    return save(context, getResourceBasePath(context.exportResourceDir), IndexStyle::ExportFolder);
}

bool saveResourceBaseTo(ExportContext& context, const QString& path) {
    return save(context, path, IndexStyle::ConvertedCopy);
}

} // namespace tessarine::exporting
