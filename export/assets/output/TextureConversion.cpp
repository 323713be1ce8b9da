#include "export/assets/output/TextureConversion.h"

#include "common/files/qt/QtFiles.h"
#include "export/assets/conversion/TextureConverter.h"

namespace tessarine::exporting {

bool transformTextures(ExportContext& context, const QString& resourceFolder) {
    const ExportSettings& settings = context.settings;
    ExportReporter& reporter = context.reporter;
    FileTable& files = context.state.files;
    std::vector<ExportTexture> textures;
    for (const ExportFile& file : files.rows(FileKind::Texture))
        textures.push_back({file.name, file.pack, file.quality, file.optimization, file.reused});

    Encoders encoders(context.tools, std::chrono::minutes(settings.textureTimeLimitMinutes),
                      [&](const QString& line) { reporter.logTexturePacking(line); });
    TextureConverter converter({resourceFolder, settings.platformTypeId, settings.textureQuality,
                                settings.textureOptimization, settings.convertToPvr, settings.jpegQuality,
                                settings.imgColorCorrosion ? ColorCorrosion::On : ColorCorrosion::Off},
                               encoders, reporter,
                               [&](const QString& text) { reporter.report(ReportLevel::Information, text); });
    const Status converted = converter.transformTextures(textures);

    QHash<QString, QString> newNames;
    for (int row = 0; row < files.count(FileKind::Texture); ++row) {
        const ExportTexture& texture = textures[row];
        ExportFile& file = files.at(FileKind::Texture, row);
        newNames.insert(file.name, texture.name);
        file.quality = texture.quality;
        file.optimization = texture.optimization;
        if (!texture.alphaName.isEmpty())
            files.add(FileKind::Alpha, {.name = texture.alphaName, .pack = texture.pack});
    }
    context.state.renameFiles(FileKind::Texture, newNames);
    return converted || (!reporter.cancelled() && reporter.fail(reasonOf(converted)));
}

} // namespace tessarine::exporting
