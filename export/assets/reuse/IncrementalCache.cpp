/*
 * Spares an incremental export the conversion of texture pages that have not changed. After a
 * conversion, the export folder and its converted copy go into a cache folder, along with a list
 * of how each page was converted. A later incremental export pairs its pages with the cached ones
 * through the pictures on them, and copies the converted files of a page whose content and
 * conversion are both the same. A lock file guards reading and writing, and an export that cannot
 * have the cache goes on without it.
 */
#include "export/assets/reuse/IncrementalCache.h"

#include "common/environment/Log.h"
#include "common/environment/LogLevels.h"
#include "common/files/qt/Entries.h"
#include "common/files/qt/QtFiles.h"
#include "export/assets/conversion/ConversionChains.h"
#include "export/assets/reuse/PreviousExport.h"
#include "export/assets/state/ExportPaths.h"

#include <QDir>
#include <QJsonDocument>
#include <QJsonObject>
#include <QLockFile>

namespace tessarine::exporting {

namespace {

// One hour. QLockFile takes a lock older than this for stale and lets another process break it,
// and its default of 30 seconds could run out while a large export is being copied.
constexpr int kLongestUseMs = 3'600'000;

/// The last export of a project's layout for one platform.
struct Cache {
    explicit Cache(const ExportContext& context)
        : folder(context.settings.helperPath + '/' + getExportCacheFolder(context)) {
        lock.setStaleLockTime(kLongestUseMs);
    }

    /// Working copies whose folders are named alike share a cache, and so may colleagues. An export that comes second
    /// does without it. The lock is held as long as this object lives.
    bool take() { return QFileInfo::exists(folder) && lock.tryLock(0); }

    // Must be declared before the members below, whose initializers build on it: members are
    // initialized in the order of their declaration.
    QString folder;
    QLockFile lock{folder + "lock"};
    QString uncompressed = folder + "uncompressed";
    QString compressed = folder + "compressed";
    /// How each page was converted, which its file's suffix does not tell.
    QString conversions = compressed + "/conversions.json";
};

bool hasCache(const ExportSettings& settings) {
    return !settings.helperPath.isEmpty() && !settings.checkedLayoutNames.isEmpty();
}

using PageOfPicture = QMap<QString, int>;

/// The number of the page of each image, by its id, and of each frame, by its animation's id and that number.
PageOfPicture pagesOf(const PreviousExport& build) {
    PageOfPicture pages;
    const auto add = [&](const QString& key, int fileId) {
        // A number that is not listed, or that belongs to another kind of file, adds no entry.
        if (const auto* file = level::findRecord(build.files, fileId); file && file->kind == FileKind::Texture)
            pages.insert(key, fileId);
    };
    for (auto image = build.records.images.cbegin(); image != build.records.images.cend(); ++image)
        add(QString::number(image.key()), image->fid);
    for (auto animation = build.records.animations.cbegin(); animation != build.records.animations.cend();
         ++animation) {
        // Frames of one animation on the same page share an entry: three frames of animation 7 on
        // page 40 give just "7_40". The underscore keeps these keys apart from those of images.
        for (const level::ImageResourceInfo& frame : animation->frames)
            add(QString("%1_%2").arg(animation.key()).arg(frame.fid), frame.fid);
    }
    return pages;
}

// Cuts the last suffix only, so "a/page.1.png" becomes "a/page.1".
QString withoutSuffix(const QString& path) {
    return folderPart(path) + QFileInfo(path).completeBaseName();
}

QJsonObject conversionOf(const ExportSettings& settings, const ExportFile& page) {
    const auto [quality, optimization] = settings.orOwn(page.quality, page.optimization);
    return {{"quality", quality}, {"optimization", optimization}, {"pvr", settings.convertToPvr}};
}

// Serves both the current settings and the stored ones, so that the two chains can be compared. A
// page that the list lacks gives an undefined value, which reads as -1, -1 and false.
std::optional<ConversionChain> chainOf(const ExportSettings& settings, const QJsonValue& conversion) {
    return conversionChain(settings.platformTypeId, conversion["quality"].toInt(-1),
                           conversion["optimization"].toInt(-1), conversion["pvr"].toBool());
}

// The key is the page's path without its suffix, which is also how `reusePages` looks up an old
// page.
Status writeConversions(const ExportContext& context, const Cache& cache) {
    QJsonObject conversions;
    for (const ExportFile& page : context.state.files.rows(FileKind::Texture))
        conversions.insert(withoutSuffix(getPackImagePath(page.name, page.pack)), conversionOf(context.settings, page));
    return writeFile(cache.conversions, QJsonDocument(conversions).toJson(), Durability::Derived);
}

/// Copies a converted page and its alpha files, all or none. The bases are paths without a suffix.
bool copyConverted(const QString& sourceBase, const QString& targetBase, const QString& extension) {
    if (!QFileInfo::exists(sourceBase + extension))
        return false;
    QStringList copied;
    for (const QString& ending : QStringList{extension, "_a.png", "_a.pvr_a8", "_a.jxr"}) {
        const QString source = sourceBase + ending;
        const QString target = targetBase + ending;
        if (!QFileInfo::exists(source))
            continue;
        if (!copyFile(source, target, IfExists::Fail, Durability::Derived)) {
            writeLog(kFailureLogLevel, QString("ProjectDataManager can't copy file %1 to %2").arg(source, target));
            // Holds just what this call has copied. A target that was there before makes the copy
            // fail, and is not deleted here.
            for (const QString& path : std::as_const(copied))
                removeFile(path);
            return false;
        }
        copied << target;
    }
    return true;
}

void reusePages(ExportContext& context, const Cache& cache, const QString& target) {
    const QString uncompressed = cache.uncompressed + "/common/";
    const QString compressed = cache.compressed + "/common/";
    const QString exported = context.exportFolder + "common/";
    // The cached base describes the old pages and the one in the export folder the new ones. If
    // either cannot be read, no page is reused.
    const Result<PreviousExport> old = readExportBase(getResourceBasePath(uncompressed + kResourceBaseName));
    const Result<PreviousExport> fresh = readExportBase(getResourceBasePath(exported + kResourceBaseName));
    if (!old || !fresh)
        return;
    const ExportSettings& settings = context.settings;
    FileTable& files = context.state.files;
    const PageOfPicture oldPages = pagesOf(*old);
    const PageOfPicture freshPages = pagesOf(*fresh);
    const QJsonDocument conversions = QJsonDocument::fromJson(readFile(cache.conversions).valueOr({}));
    // Many pictures lead to the same two pages, and this keeps them from being hashed again for
    // each. A new page may still be tried against several old ones: if its pictures came from old
    // pages 3 and 4, both are compared until one fits.
    std::set<std::pair<int, int>> compared;
    for (auto entry = freshPages.cbegin(); entry != freshPages.cend(); ++entry) {
        // Turns a file number into a row of the texture table: if the first texture has number
        // 100, page 103 is row 3. Numbers outside the table are skipped.
        const int row = *entry - files.fileId(FileKind::Texture, 0);
        if (!oldPages.contains(entry.key()) || row < 0 || row >= files.count(FileKind::Texture))
            continue;
        ExportFile& page = files.at(FileKind::Texture, row);
        if (page.reused || !compared.emplace(*entry, oldPages[entry.key()]).second)
            continue;
        const PreviousExport::File oldPage = old->files[oldPages[entry.key()]];
        const QString oldPath = getPackImagePath(oldPage.dir + oldPage.name, oldPage.pack);
        const std::optional<ConversionChain> chain = chainOf(settings, conversionOf(settings, page));
        // Chains are compared rather than settings, so different settings that lead to the same
        // converters still match. Without converters there is no converted file to take over.
        if (!chain || chain->converters.empty() || chain != chainOf(settings, conversions[withoutSuffix(oldPath)]))
            continue;
        const QString path = getPackImagePath(page.name, page.pack);
        const QString digest = level::getFileMd5(exported + path);
        // An empty digest counts as a mismatch, or two pages that both failed to hash would pass
        // for equal.
        if (digest.isEmpty() || digest != level::getFileMd5(uncompressed + oldPath))
            continue;
        const auto [quality, optimization] = settings.orOwn(page.quality, page.optimization);
        page.reused = copyConverted(withoutSuffix(compressed + oldPath), withoutSuffix(target + path),
                                    getTextureExtension(quality, optimization, settings.platformTypeId));
    }
}

Status renewCacheFolder(const QString& source, const QString& cache) {
    const QString backup = cache + "_bak";
    if (Status removed = removeFolder(backup); !removed)
        return removed;
    // If the old folder cannot be moved aside it is deleted, so that the new copy does not mix
    // with earlier files. For `compressed`, either way also takes the list of conversions out of
    // the cache.
    if (Status kept = moveFile(cache, backup) ? Status() : removeFolder(cache); !kept)
        return kept;
    return copyFolder(source + "/common", cache + "/common");
}

} // namespace

// Returns true on every path, since an export can do without the cache. The lock is released on
// return, and `saveIncrementalExportCopy` takes it anew.
bool copyResourcesFromIncrementalExport(ExportContext& context, const QString& targetRoot) {
    if (!hasCache(context.settings))
        return true;
    Cache cache(context);
    if (!cache.take())
        return true;
    if (context.settings.incrementalExport) {
        reusePages(context, cache, targetRoot + "/common/");
    } else {
        std::ignore = removeFolder(cache.compressed + "/common");
        std::ignore = removeFolder(cache.uncompressed + "/common");
    }
    return true;
}

bool saveIncrementalExportCopy(ExportContext& context, const QString& pvrFolder) {
    if (!hasCache(context.settings))
        return true;
    Cache cache(context);
    // The folder has to exist first, because `take` refuses a cache without one.
    Status saved = makeFolder(cache.folder);
    if (saved && !cache.take())
        return true;
    // The converted pages go first and their list comes last, so that a run that is cut short leaves none to reuse.
    if (saved)
        saved = renewCacheFolder(pvrFolder, cache.compressed);
    if (saved)
        saved = renewCacheFolder(context.exportFolder, cache.uncompressed);
    if (saved)
        saved = writeConversions(context, cache);
    if (!saved) {
        writeLog(reasonOf(saved));
        // Half a cache must not be left for the next export. Both folders go, and the list of
        // conversions with `compressed`; the "_bak" folders stay.
        std::ignore = removeFolder(cache.uncompressed);
        std::ignore = removeFolder(cache.compressed);
    }
    return true;
}

} // namespace tessarine::exporting
