/*
 * Turns the settings and folders of a run into labelled log lines in a fixed order. All kinds of
 * run share the first block; an editor run stops there, and the others add lines of their own
 * before a last shared one. Values are written as they are, without being checked.
 */
#include "export/pipeline/run/SettingsEcho.h"

namespace tessarine::exporting {

QStringList settingsEcho(const ExportContext& context) {
    const ExportSettings& settings = context.settings;
    QStringList lines;
    // The label is joined outside the pattern, so a percent sign in it is not taken for a
    // placeholder. A bool comes out as 1 or 0.
    const auto echo = [&](const char* label, const auto& value) { lines << label + QString("%1").arg(value); };

    echo("m_exportPlatformTypeID = ", settings.platformTypeId);
    echo("m_exportmode = ", settings.mode);
    echo("release = ", settings.releaseMode);
    echo("pack res in dat = ", settings.packResources);
    echo("pack dyn in dat = ", settings.packDynamicResources);
    echo("make textures ", settings.makeTextures);
    // The height goes first: a size 1024 wide and 512 high reads "512 x 1024". A size with a
    // negative side is not valid and gets the words instead.
    echo("textures size = ",
         settings.textureSize.isValid()
             ? QString("%1 x %2").arg(settings.textureSize.height()).arg(settings.textureSize.width())
             : "as the pictures need");
    echo("textures quality = ", settings.textureQuality);
    echo("textures optimization = ", settings.textureOptimization);
    echo("convert to PVR = ", settings.convertToPvr);
    echo("force container settings = ", settings.forceContainerSettings);
    echo("pack profile index = ", settings.packProfileIndex);
    echo("preload profile index = ", settings.preloadProfileIndex);
    echo("incremental export = ", settings.incrementalExport);
    echo("img color corrosion export = ", settings.imgColorCorrosion);
    echo("express export = ", settings.expressExport);
    echo("export folder = ", context.exportFolder);
    // An asset composer run names its resource folder here instead of the project's.
    echo("project folder = ",
         context.kind == RunKind::AssetComposer ? context.resources.resourceLocation.folder : context.projectFolder());
    echo("Run asset composer in read mode = ", settings.assetComposerReadMode);
    echo("Update img masks before export = ", settings.updateImgMasks);
    echo("export type = ", settings.exportType);
    if (context.kind == RunKind::Editor)
        return lines;

    // Asset composer runs skip the lines on dat size, additional packs and texts.
    if (context.kind == RunKind::AssetComposer) {
        echo("don't use this axport as incremental export = ", settings.dontUseForIncrementalExport);
    } else {
        echo("Dat max size = ", settings.datMaxSize);
        echo("don't use this export as incremental export = ", settings.dontUseForIncrementalExport);
        echo("don't include additional packs resources in default export = ", settings.addPacksResourcesExclude);
        echo("type of the texts export = ", settings.textsExportType);
    }
    echo("don't pack ext res in dat = ", settings.dontPackExternalResources);
    return lines;
}

} // namespace tessarine::exporting
