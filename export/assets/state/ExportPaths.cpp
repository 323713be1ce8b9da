/*
 * Derives the names and paths of an export from its folders, pack numbers, platform and texture
 * settings. Pack paths build on `packFolder`, and those of the converted copy on
 * `getIncrementalExportFolder`, so a change to either moves all that depends on it. Folders are
 * named here, not made.
 */
#include "export/assets/state/ExportPaths.h"

#include "common/files/qt/QtFiles.h"
#include "project/storage/resources/TextureRules.h"

#include <QDir>

namespace tessarine::exporting {

QString folderPart(const QString& name) {
    // Without a "/" the index is -1, so this part is empty and `namePart` gives the whole name.
    // The two always join up to the original.
    return name.left(name.lastIndexOf('/') + 1);
}

QString namePart(const QString& name) {
    return name.mid(name.lastIndexOf('/') + 1);
}

QString packFolder(const QString& resourceDir, int pack) {
    // Cleaning drops a trailing "/", so the number joins the folder's name: "out/imgs/" with pack
    // 2 gives "out/imgs2".
    return QDir::cleanPath(resourceDir) + (pack > 0 ? QString::number(pack) : QString());
}

QString packFilePath(const QString& resourceDir, const ExportFile& file) {
    return QDir::cleanPath(packFolder(resourceDir, file.pack) + '/' + file.name);
}

QString getResDatPath(int pack) {
    return getPackImagePath("res.dat", pack);
}

QString getPackImagePath(const QString& name, int pack) {
    return packFilePath(kResourceBaseName, {.name = name, .pack = pack});
}

QString getResourceBasePath(const QString& resourceDir) {
    return level::ResourceLocation{resourceDir, kResourceBaseName}.filePath(level::kResourceBaseSuffix);
}

QString getParentFolderPath(const QString& file) {
    return QDir::cleanPath(QFileInfo(file).absolutePath() + "/..");
}

QString getMaskFileName(const QString& file) {
    const int dot = file.lastIndexOf('.');
    // Only the last ending is replaced: "a.b.png" becomes "a.b.msk".
    return dot < 0 ? QString() : QString(file.left(dot) + ".msk");
}

QString getIncrementalExportFolder(const ExportContext& context) {
    // The trailing "/" has to go first, or `namePart` would be empty. The copy lies beside the
    // export folder: "/out/game/" becomes "/out/", then tag, quality and size keywords, then
    // "game", joined by "_". Different texture settings thus get different copies.
    const QString folder = QDir::cleanPath(context.exportFolder);
    return folderPart(folder) +
           QString("%1_%2_%3_%4")
               .arg(context.platform.tag(), level::getQualityKeyword(context.settings.textureQuality),
                    level::getSizeSpeedKeyword(context.settings.textureOptimization), namePart(folder));
}

QString getIncrementalResourceFolder(const ExportContext& context) {
    // Carries the place within the export folder over to the copy: "/out/game/imgs" seen from
    // "/out/game/" is "imgs".
    return getIncrementalExportFolder(context) + '/' +
           QDir(context.exportFolder).relativeFilePath(QFileInfo(context.exportResourceDir).absoluteFilePath());
}

QString getExportCacheFolder(const ExportContext& context) {
    QString project = QFileInfo(context.projectFile).completeBaseName();
    // Export serves many working copies of one project, and tells them apart by their folders. A drive is none.
    QStringList folders;
    if (context.kind != RunKind::Editor)
        folders = fromPath(toPath(context.projectFolder()).relative_path()).split('/', Qt::SkipEmptyParts);
    // The nearest folder follows a "." and the one above it a "#". "shop.prj" in
    // "/work/branch/game" gives "shop.game#branch". A project nearer to the root simply gets fewer
    // parts.
    for (const char separator : {'.', '#'}) {
        if (!folders.isEmpty())
            project += separator + folders.takeLast();
    }
    // One `arg` call fills all three places at once, so a "%" in a project's name cannot disturb
    // the others.
    return QString("%1/%2/%3/")
        .arg(project, context.platform.nm, QFileInfo(context.settings.checkedLayoutNames.value(0)).baseName());
}

QString getTextureExtension(int quality, int optimization, int platformTypeId) {
    struct Row {
        QList<int> platformTypeIds;
        /// By quality, then by optimisation.
        const char* extensions[kQualityCount][kOptimizationCount];
    };
    static const Row rows[] = {{{platform::kAndroid}, {{".png", ".jxr"}, {".jpg", ".etc1"}, {".etc1", ".etc1"}}},
                               {{platform::kIos}, {{".png", ".jxr"}, {".jpg", ".pvr"}, {".pvr", ".pvr"}}},
                               {{platform::kWindows}, {{".png", ".jxr"}, {".jpg", ".bc3"}, {".jpg", ".bc3"}}},
                               {{platform::kLinux}, {{".png", ".pvr_8888"}, {".jpg", ".bc3"}, {".jpg", ".bc3"}}},
                               {{platform::kWindowsPhone}, {{".png", ".jxr"}, {".jpg", ".jxr"}, {".jpg", ".jxr"}}}};
    if (platformTypeId == platform::kFlash || platformTypeId == platform::kWeb)
        return ".jxr";
    // The quality is converted before the check, since the converted value is what indexes the
    // table. Both indexes must pass, or the lookup could run outside the array; a failed check
    // ends at ".png", as does an unknown platform.
    quality = formatQuality(quality);
    const bool known = isTextureQuality(quality) && isTextureOptimization(optimization);
    for (const Row& row : rows) {
        if (known && row.platformTypeIds.contains(platformTypeId))
            return row.extensions[quality][optimization];
    }
    return ".png";
}

bool needsOtherPlayer(const ExportSettings& settings) {
    // In the Windows row ".jxr" stands only at quality 0 with optimisation 1, so a change to that
    // row changes this answer too.
    return settings.platformTypeId == platform::kWindows && settings.convertToPvr &&
           getTextureExtension(settings.textureQuality, settings.textureOptimization, settings.platformTypeId) ==
               ".jxr";
}

} // namespace tessarine::exporting
