/*
 * Moves a picture between its source file, the resource's folder and the attributes that describe
 * it. takeFile crops and pads a new picture, setBorder pads the stored one again, and
 * takeNewVersion works out what another program has saved over it. All three rely on the same
 * geometry: cw by ch pixels are shown, starting at (tx, ty) in the file, and they lay at (cx, cy)
 * on the source canvas. The pivot counts from the shown part's corner, so it lies at cx + px on
 * the canvas and at tx + px in the file.
 */
#include "assetcomposer/base/resources/TFrame.h"

#include "assetcomposer/base/BaseFiles.h"
#include "assetcomposer/base/TProject.h"
#include "assetcomposer/base/resources/Pictures.h"
#include "common/files/qt/QtFiles.h"
#include "common/formats/ImageLength.h"
#include "common/formats/masks/PictureMask.h"

#include <QDir>

namespace tessarine::assets {

namespace {

constexpr int kLargestBorder = 256;

Status storePicture(const TTreeItem& owner, const QImage& picture, const QString& target) {
    const QByteArray encoded = encodePicture(picture, target);
    if (encoded.isEmpty())
        return failure("The image cannot be written in the format of " + target);
    return writeIntoBase(owner, target, encoded);
}

/// Puts the part `visible` of a picture that was read from `source` into the file `target`, inside a border.
Status placePicture(const TTreeItem& owner, const QImage& picture, QRect visible, int border, const QString& source,
                    const QString& target) {
    // An empty `visible` without a border counts as no change, so a picture that shows nothing
    // keeps its pixels. PNG and JPEG files then go over byte for byte, while other formats are
    // encoded for the target.
    const bool asItIs = border == 0 && (visible == picture.rect() || visible.isEmpty());
    if (asItIs && !isPngOrJpeg(source))
        return storePicture(owner, picture, target);
    if (!asItIs)
        return storePicture(owner, withBorder(visible.isEmpty() ? QImage() : picture.copy(visible), border), target);
    return QFileInfo(source) == QFileInfo(target) ? Status() : copyIntoBase(owner, source, target, IfExists::Replace);
}

/// As `loadNewPicture`, and tells the user of a failure.
Result<QImage> loadOrReport(const TTreeItem& owner, const QString& source, const QString& target) {
    Result<QImage> picture = loadNewPicture(source);
    if (!picture && QFileInfo::exists(source))
        reportError(owner, QString("File not added!\nFile: %1\n%2").arg(source, reasonOf(picture)));
    else if (!picture)
        reportNotCopied(owner, source, target, reasonOf(picture));
    return picture;
}

/// By how much a picture was scaled as a whole to get this size, which is rounded. Nothing if it was not.
std::optional<double> scaleOf(QSize from, QSize to) {
    // For an exact scale both products are equal. Rounding moves each side by up to half a pixel,
    // so they may differ by half of width plus height. 101x50 to 51x25 gives 2550 - 2525 = 25, and
    // twice that is below 151, so it counts as scaled; 60x25 gives 475 and does not.
    const qint64 difference = qint64{to.width()} * from.height() - qint64{to.height()} * from.width();
    if (from.isEmpty() || 2 * std::abs(difference) > from.width() + from.height())
        return std::nullopt;
    // The longer side tells most exactly.
    return from.width() > from.height() ? 1.0 * to.width() / from.width() : 1.0 * to.height() / from.height();
}

/// Whether a new version seems to lie on the canvas from which its picture was cut out at `place`, for old records,
/// which don't tell that canvas.
bool seemsOnCanvas(QSize file, QRect visible, QRect place) {
    // One that begins where its canvas does may never have been cut out.
    const bool hasRoom = !place.topLeft().isNull() && QRect({}, file).contains(place);
    // A cut-out that got a glow lies in the middle of its file, but for rounding.
    const bool isCentred = (QRect({}, file).center() - visible.center()).manhattanLength() <= 1;
    // What is half as large again, or more, in both directions was scaled together with its canvas.
    const bool isScaled = visible.width() >= 1.5 * place.width() && visible.height() >= 1.5 * place.height();
    return hasRoom && !isCentred && !isScaled;
}

int pivotCoordinate(PivotPlacement placement, int sourceLength, int cropOffset, int visibleLength) {
    switch (placement) {
    case PivotPlacement::SourceCenter:
        // The middle of the source, counted from where the crop starts: a source of 100 cropped
        // from 30 gives (100 - 60) / 2 = 20. It is negative when the crop starts beyond the
        // middle.
        return (sourceLength - 2 * cropOffset) / 2;
    case PivotPlacement::ResultCenter:
        return visibleLength / 2;
    }
    return 0;
}

} // namespace

TFrame::TFrame(TTreeItem& owner) : owner(&owner), bs(owner.project().options().vBorder) {}

QString TFrame::filePath() const {
    const QString path = folder() + '/' + src;
    // Only a name with two dots in a row is checked. The slash after the folder keeps a sibling
    // out: from pics, ../pics2/a.png cleans to pics2/a.png, which starts with pics but not with
    // pics/.
    return src.contains("..") && !QDir::cleanPath(path).startsWith(QDir::cleanPath(folder()) + '/') ? QString() : path;
}

void TFrame::readXml(const XmlElement& element) {
    const auto length = [&](const QString& attribute, int fallback = 0) {
        return clampedImageLength(element.intAttribute(attribute, fallback));
    };
    name = element.attribute(QStringLiteral("nm"));
    src = element.attribute(QStringLiteral("src"));
    px = length(QStringLiteral("px"));
    py = length(QStringLiteral("py"));
    cx = length(QStringLiteral("cx"));
    cy = length(QStringLiteral("cy"));
    cw = length(QStringLiteral("cw"));
    ch = length(QStringLiteral("ch"));
    bs = length(QStringLiteral("bs"), owner->project().options().vBorder);
    bss = element.intAttribute(QStringLiteral("bss")) != 0;
    tx = length(QStringLiteral("tx"), bs);
    ty = length(QStringLiteral("ty"), bs);
    fileSize = {length(QStringLiteral("fw"), -1), length(QStringLiteral("fh"), -1)};
    // The derived size needs src, bs, cw, ch, tx and ty, so it comes after them. A 40x30 picture
    // at (2, 2) with a border of 2 gives 44x34, or 40x30 for a JPEG, which has no border.
    if (!fileSize.isValid() && startsAtBorder())
        fileSize = cutOutSize();
    hasmask = element.intAttribute(QStringLiteral("hasmask")) != 0;

    const QString& platform = owner->context().platformTag;
    tm.read(element, platform);
    for (PlatformValue<bool>* flag : {&rm, &dyn, &dynNotAnim})
        flag->read(element, platform);
}

void TFrame::readAtlasXml(const XmlElement& element) {
    readXml(element);
    src = element.attribute("nm");
    name = src.section('.', 0, 0);
    cx = cy = 0;
    cw = clampedImageLength(element.intAttribute("vw"));
    ch = clampedImageLength(element.intAttribute("vh"));
    px = cw / 2;
    py = ch / 2;
}

void TFrame::writeXml(XmlElement& element, int useCount) {
    element.setAttribute("use", useCount);
    element.setAttribute("nm", name);
    element.setAttribute("dir", owner->dir());
    element.setAttribute("src", src);
    for (const auto& [attribute, value] : {std::pair{"px", px},
                                           {"py", py},
                                           {"cx", cx},
                                           {"cy", cy},
                                           {"cw", cw},
                                           {"ch", ch},
                                           {"bs", bs},
                                           {"bss", bss},
                                           {"tx", tx},
                                           {"ty", ty}})
        element.setAttribute(attribute, value);
    // readXml can derive the size of a plain cut-out, so fw and fh are stored only where that
    // would give another size. An unknown size is left out too.
    const bool isCutOut = !fileSize.isValid() || (startsAtBorder() && fileSize == cutOutSize());
    for (const auto& [attribute, length] : {std::pair{"fw", fileSize.width()}, {"fh", fileSize.height()}})
        isCutOut ? element.removeAttribute(attribute) : element.setAttribute(attribute, length);
    if (const std::optional<bool> dynCont = std::exchange(m_newDynCont, {}))
        writeFlag(element, "dynCont", *dynCont);
    if (owner->context().platformTag.isEmpty())
        writePlatformValues(element, {}, tm, rm, dyn, dynNotAnim);
    writeFlag(element, "hasmask", hasmask);
}

void TFrame::writePlatformOverrides(XmlElement& element) {
    if (const QString& platform = owner->context().platformTag; !platform.isEmpty())
        writePlatformValues(element, platform, tm, rm, dyn, dynNotAnim);
}

std::optional<QSize> TFrame::takeFile(const SourceFile& file, int border, bool crop) {
    const QString target = folder() + '/' + file.name;
    const Result<QImage> picture = loadOrReport(*owner, file.path, target);
    if (!picture)
        return std::nullopt;

    // A JPEG has no transparency to crop or to pad with, and would lose quality by being written again.
    const bool jpeg = isJpegName(file.name);
    border = jpeg ? 0 : std::clamp(border, 0, kLargestBorder);
    const QRect visible = crop && !jpeg ? opaqueBounds(*picture) : picture->rect();
    if (const Status placed = placePicture(*owner, *picture, visible, border, file.path, target); !placed) {
        reportNotCopied(*owner, file.path, target, reasonOf(placed));
        return std::nullopt;
    }
    name = file.baseName();
    src = file.name;
    cx = visible.x();
    cy = visible.y();
    bss = false;
    // This asks src whether the file is a JPEG, so src must be set by now, and it turns bss on
    // again for one. A 100x80 source whose opaque part is 60x40 at (10, 5), with a border of 2,
    // ends with cx 10, cy 5, tx and ty 2 and a 64x44 file.
    setVisibleSize(visible.size(), border);
    // One that shows nothing is stored as it is.
    if (visible.isEmpty() && border == 0)
        fileSize = picture->size();
    return picture->size();
}

bool TFrame::storeTexture(const SourceFile& file) const {
    const QString target = folder() + '/' + file.name;
    if (pictureIconName(file.name) == "image")
        return copyOrReport(*owner, file.path, target, IfExists::Replace);
    const Result<QImage> picture = loadOrReport(*owner, file.path, target);
    // An unreadable picture has been reported by loadOrReport already, so it counts as placed here
    // and brings no second message; the return value still tells of it.
    const Status placed = picture ? placePicture(*owner, *picture, picture->rect(), 0, file.path, target) : Status();
    if (!placed)
        reportNotCopied(*owner, file.path, target, reasonOf(placed));
    return picture && placed;
}

bool TFrame::setBorder(int border) {
    if (isJpegName(src)) {
        refreshSizes();
        return true;
    }
    border = std::clamp(border, 0, kLargestBorder);
    const Result<QImage> picture = loadPicture(filePath());
    Status placed = picture ? Status() : picture.failure();
    if (picture) {
        // Without usable sizes in the record, the shown part is taken to be all inside the old
        // border. In a file smaller than that border this has a negative size, which is raised to
        // 0 below: 3 pixels with a border of 2 would give -1.
        const bool sizeKnown = cw > 0 && ch > 0 && std::max(cw, ch) <= kLargestPictureSide;
        const QRect visible = sizeKnown ? QRect(tx, ty, cw, ch) : picture->rect().adjusted(bs, bs, -bs, -bs);
        placed = placePicture(*owner, *picture, visible, border, filePath(), filePath());
        if (placed)
            setVisibleSize(visible.size().expandedTo({0, 0}), border);
    }
    if (!placed)
        reportError(*owner, QString("The border was not changed.\nFile: %1\n%2").arg(filePath(), reasonOf(placed)));
    return placed.ok();
}

void TFrame::refreshSizes() {
    const int border = borderInFile();
    if (const QSize size = pictureSize(filePath()); size.isValid())
        setVisibleSize((size - 2 * QSize(border, border)).expandedTo({0, 0}), border);
}

std::optional<Canvas> TFrame::takeNewVersion(QSize canvas) {
    const QSize file = pictureSize(filePath());
    const bool wasCutOut = startsAtBorder() && fileSize == cutOutSize();
    if (file == fileSize && wasCutOut)
        return std::nullopt;
    QRect visible = opaqueBounds(loadPicture(filePath()).valueOr({}));
    if (visible.isEmpty()) {
        // It may still be being written. Otherwise it keeps its place on the canvas for when it shows something again.
        const std::optional<double> scale = loadNewPicture(filePath()) ? scaleOf(canvas, file) : std::nullopt;
        if (!scale)
            return std::nullopt;
        visible = {QPoint(cx, cy) * *scale, QSize(cw, ch) * *scale};
    }

    // Its size tells what it is a new version of: the former file, the canvas, or what showed, cut out. When that was
    // scaled, its proportions do. An icon often has those of its canvas, but then only the canvas has margins.
    const bool hasMargins = visible.size() != file;
    if (!canvas.isValid() && hasMargins && seemsOnCanvas(file, visible, {cx, cy, cw, ch}))
        canvas = file;
    // The pivot in the coordinates of three possible origins: the former file, the canvas and the
    // shown part alone. These are copies, because the fields are overwritten below while their old
    // values are still needed.
    const QRect former = shown();
    const Canvas saved{fileSize, former.topLeft() + QPoint(px, py)};
    const Canvas imported{canvas, {cx + px, cy + py}};
    const Canvas cutOut{former.size(), {px, py}};
    // Say 40x50 pixels were cut from a 100x100 canvas at (20, 30), with the pivot at (20, 25), and
    // the file is now 200x200 with margins. The canvas fits at scale 2, so its pivot (40, 55)
    // becomes (80, 110).
    const Canvas& origin = file == fileSize                                           ? saved
                           : file == canvas || (hasMargins && scaleOf(canvas, file))  ? imported
                           : file == former.size()                                    ? cutOut
                           : hasMargins || wasCutOut || !scaleOf(former.size(), file) ? saved
                                                                                      : cutOut;
    const std::optional<double> scale = scaleOf(origin.size, file);

    const bool isUncut = QRect(cx, cy, cw, ch) == QRect({}, canvas);
    // The frame's border is expected only in a file that follows one holding just the shown part
    // and its border; a canvas or a bare cut-out has none.
    const int border = wasCutOut && &origin == &saved ? borderInFile() : 0;
    const QRect whole = QRect({}, file).adjusted(border, border, -border, -border);
    const QRect now = isUncut ? whole : whole & visible;
    // Otherwise it has grown or was cropped, on any side.
    const QPointF fromMiddle = saved.pivot - QRectF(former).center();
    // With no common scale the pivot keeps its distance from the middle of what shows. QRectF is
    // used since the centre of a QRect is rounded to whole pixels.
    const QPoint pivot = scale ? origin.pivot * *scale : (QRectF(now).center() + fromMiddle).toPoint();

    const bool isChanged = now != former || pivot != saved.pivot || (fileSize.isValid() && fileSize != file);
    fileSize = file;
    now.getRect(&tx, &ty, &cw, &ch);
    px = pivot.x() - tx;
    py = pivot.y() - ty;
    // Keeps cx + px, the pivot's place on the unscaled canvas, whatever part shows now. If the
    // example's picture now starts at (40, 60), px becomes 80 - 40 = 40 and cx 40 - 40 = 0.
    cx = imported.pivot.x() - px;
    cy = imported.pivot.y() - py;
    if (!isChanged)
        return std::nullopt;
    if (isUncut)
        return Canvas{now.size(), {px, py}};
    return Canvas{canvas.isValid() ? canvas * scale.value_or(1) : canvas, imported.pivot * scale.value_or(1)};
}

int TFrame::borderInFile() const {
    return isJpegName(src) ? 0 : bs;
}

bool TFrame::startsAtBorder() const {
    return isJpegName(src) || (tx == bs && ty == bs);
}

QRect TFrame::visibleIn(QSize file) const {
    return visiblePart(file, {tx, ty, cw, ch}, borderInFile());
}

void TFrame::setVisibleSize(QSize size, int border) {
    cw = size.width();
    ch = size.height();
    tx = ty = bs = border;
    bss = bss || isJpegName(src);
    fileSize = cutOutSize();
}

// Needs the crop that takeFile stores in cx, cy, cw and ch, so it has to be asked after that.
QPoint TFrame::defaultPivot(QSize sourceSize) const {
    const ProjectOptions& options = owner->project().options();
    return {pivotCoordinate(options.hPivot, sourceSize.width(), cx, cw),
            pivotCoordinate(options.vPivot, sourceSize.height(), cy, ch)};
}

} // namespace tessarine::assets
