/*
 * Runs the texture converter over the atlases of a build and carries the outcome back into the
 * export state. The converter works on a list that runs parallel to the texture rows of the file
 * table and changes its entries in place. Names, quality and optimization are then taken over row
 * by row, new alpha files join the table, and the renaming is applied to the state in one go. A
 * successful run for Windows ends with a warning about pictures that have become JPEG XR.
 */
#include "export/assets/output/TextureConversion.h"

#include "common/files/qt/QtFiles.h"
#include "export/assets/conversion/TextureConverter.h"
#include "project/storage/resources/ChangeStamp.h"

#include <QRegularExpression>

namespace tessarine::exporting {

namespace {

/// Names the pictures that the Viewer for Windows cannot show, whether the export or a container has chosen the format.
void warnOfJpegXr(const ExportContext& context) {
    if (context.settings.platformTypeId != platform::kWindows)
        return;
    QStringList pictures;
    // The exported record shows the format, while the project's record under the same id gives the
    // name that the user knows. An animation with several such files is named once, by its first
    // picture.
    const auto collect = [&](const auto& exported, const auto& sources) {
        for (const int id : exported.keys()) {
            if (!fileNamesOf(exported[id]).filter(QRegularExpression("\\.jxr$")).isEmpty())
                pictures << fileNamesOf(sources[id]).value(0);
        }
    };
    const level::ResourceBase& exported = context.state.exported;
    const level::ResourceBase& project = context.resources.base;
    collect(exported.images, project.images);
    collect(exported.animations, project.animations);
    collect(exported.models, project.models);
    if (!pictures.isEmpty())
        context.reporter.warn(
            QObject::tr("The Viewer cannot show these pictures, since they have become JPEG XR. For it, "
                        "choose the optimization \"size\" for their containers and for the export:") +
            '\n' + pictures.join('\n'));
}

} // namespace

bool transformTextures(ExportContext& context, const QString& resourceFolder) {
    const ExportSettings& settings = context.settings;
    ExportReporter& reporter = context.reporter;
    FileTable& files = context.state.files;
    std::vector<ExportTexture> textures;
    // Entry and row share their index, and the loop after the conversion relies on it, so the
    // converter must not reorder or drop entries.
    for (const ExportFile& file : files.rows(FileKind::Texture))
        textures.push_back({file.name, file.pack, file.quality, file.optimization, file.reused});

    Encoders encoders(context.tools, std::chrono::minutes(settings.textureTimeLimitMinutes),
                      [&](const QString& line) { reporter.logTexturePacking(line); });
    TextureConverter converter({resourceFolder, settings.platformTypeId, settings.textureQuality,
                                settings.textureOptimization, settings.convertToPvr, settings.jpegQuality,
                                settings.imgColorCorrosion ? ColorCorrosion::On : ColorCorrosion::Off},
                               encoders, reporter,
                               [&](const QString& text) { reporter.report(ReportLevel::Information, text); });
    // The status is not examined until the results are copied back, so textures converted before a
    // failure or a cancellation are still recorded under their new names.
    const Status converted = converter.transformTextures(textures);

    QHash<QString, QString> newNames;
    for (int row = 0; row < files.count(FileKind::Texture); ++row) {
        const ExportTexture& texture = textures[row];
        ExportFile& file = files.at(FileKind::Texture, row);
        // The row still has its old name here, which serves as the key. `renameFiles` needs the
        // complete map, so the name is not changed in this loop.
        newNames.insert(file.name, texture.name);
        file.quality = texture.quality;
        file.optimization = texture.optimization;
        // The alpha file goes into the pack of its texture, and the resource index later finds it
        // by its name.
        if (!texture.alphaName.isEmpty())
            files.add(FileKind::Alpha, {.name = texture.alphaName, .pack = texture.pack});
    }
    context.state.renameFiles(FileKind::Texture, newNames);
    // A cancelled run returns false without an error message, since the user has asked for it.
    if (!converted)
        return !reporter.cancelled() && reporter.fail(reasonOf(converted));
    warnOfJpegXr(context);
    return true;
}

} // namespace tessarine::exporting
