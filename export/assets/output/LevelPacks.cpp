/*
 * Turns the "res.dat" of one pack into the files to be downloaded and describes them in a "pack"
 * element. The digest is taken first, as it names the container of a pack above 0; then the
 * container is zipped, sliced or kept whole, and the element is appended last, so a failure on the
 * way adds none.
 */
#include "export/assets/output/LevelPacks.h"

#include "common/files/qt/Entries.h"
#include "common/files/qt/OpenToRead.h"
#include "common/files/qt/QtFiles.h"
#include "export/assets/output/ZipArchive.h"
#include "export/assets/state/ExportPaths.h"
#include "export/assets/state/FileWork.h"

namespace tessarine::exporting {

namespace {

constexpr qint64 kMegabyte = 1024 * 1024;

/// Gives the number of slices.
Result<int> writeSlices(const QString& path, qint64 sliceSize) {
    QFile container;
    if (const Status opened = openToRead(container, path); !opened)
        return opened.failure();
    int count = 0;
    // `sliceSize` must be above 0 or the loop would not end. With slices of 4 MB, a "res.dat" of
    // 10 MB gives "res_0.dat" and "res_1.dat" of 4 MB and "res_2.dat" of 2 MB.
    for (qint64 left = container.size(); left > 0; left -= sliceSize) {
        const qint64 size = std::min(left, sliceSize);
        const QByteArray slice = container.read(size);
        if (slice.size() != size)
            return failure("Cannot read " + path);
        const QString slicePath = path.left(path.lastIndexOf('.')) + QString("_%1.dat").arg(count++);
        if (Status written = writeFile(slicePath, slice, Durability::Derived); !written)
            return written.failure();
    }
    return count;
}

} // namespace

Status writeLevelPack(const ExportContext& context, XmlElement& downloadables, int pack, const QString& packName,
                      const QString& baseFolder) {
    QString container = baseFolder + '/' + getResDatPath(pack);
    // An empty digest is taken to mean that the pack has no container. The digest and `datSize`
    // describe the container itself, while `fileSize` becomes the size of the zip if there is one.
    const QString digest = level::getFileMd5(container);
    if (digest.isEmpty())
        return {};
    const qint64 datSize = QFileInfo(container).size();
    qint64 fileSize = datSize;
    QString url = packName;
    if (pack > 0) {
        url = getPackImagePath("res_" + digest + ".dat", pack);
        if (Status moved = moveExportFile(container, baseFolder + '/' + url); !moved)
            return moved;
        container = baseFolder + '/' + url;
    }

    const bool sliced = QStringList{"web", "flash"}.contains(context.platform.os.toLower());
    const qint64 sliceSize = context.settings.datMaxSize * kMegabyte;
    int parts = 0;
    if (pack > 0 && !sliced) {
        url = replaceSuffix(url, "zip");
        if (Status zipped = writeZip(baseFolder + '/' + url, {container}); !zipped)
            return zipped;
        fileSize = QFileInfo(baseFolder + '/' + url).size();
        // The container goes only after the zip is written, as it is the zip's source.
        removeFile(container);
    } else if (sliced && sliceSize > 0 && datSize > sliceSize) {
        const Result<int> slices = writeSlices(container, sliceSize);
        if (!slices)
            return slices.failure();
        parts = *slices;
        removeFile(container);
    }

    XmlElement& element = downloadables.append("pack");
    element.setAttribute("url", url);
    // Slicing needs a container larger than one slice, so it gives at least 2 parts; otherwise
    // `parts` stays 0.
    if (parts > 1)
        element.setAttribute("partsNum", parts);
    element.setAttribute("p", pack);
    element.setAttribute("md5", digest);
    element.setAttribute("fsize", QString::number(fileSize));
    element.setAttribute("datsize", QString::number(datSize));
    return {};
}

} // namespace tessarine::exporting
