/*
 * Ties a picture to what depends on it: its place on the source canvas, its pivot, its hit shapes
 * and its mask. takeFile puts a file into the frame and sets canvas and pivot; create,
 * replaceImage and updateCurrentImg build on it and then write the element. Shapes count from the
 * corner of the shown part, so whatever moves that corner has to move them too. writeImageXml only
 * fills the element, marking it as modified unless quiet, while saveIf also announces the change
 * and requests a save.
 */
#include "assetcomposer/base/resources/TImageResource.h"

#include "assetcomposer/base/BaseFiles.h"
#include "assetcomposer/base/TProject.h"
#include "assetcomposer/base/TRootBase.h"
#include "assetcomposer/base/UserTexts.h"
#include "assetcomposer/base/resources/HitShapes.h"
#include "assetcomposer/base/resources/Pictures.h"
#include "common/files/qt/QtFiles.h"
#include "common/formats/masks/PictureMask.h"

namespace tessarine::assets {

namespace {

QString maskNameOf(const QString& fileName) {
    return replaceSuffix(fileName, "msk");
}

void warnNoMask(Prompts& prompts, const QString& path) {
    prompts.warn("Error creating mask", QString("Cannot create mask for %1").arg(path));
}

} // namespace

bool TImageResource::takeFile(const SourceFile& file, const ImageParameters& parameters) {
    // Permission to replace pictures is asked for only when the image already has one, so a new
    // image can be created without it.
    if (!mayStore(*this, file) || (!m_frame.src.isEmpty() && !rootBase().mayReplacePictures()))
        return false;
    const bool system = parameters.systemImage;
    const int border = system ? 0 : parameters.border.value_or(project().options().vBorder);
    const std::optional<QSize> sourceSize = m_frame.takeFile(file, border, parameters.crop.value_or(true) && !system);
    if (!sourceSize)
        return false;
    m_canvas = *sourceSize;
    // The default pivot comes from the crop that m_frame.takeFile has just stored, so this follows
    // it. A system image is neither cropped nor padded and has its pivot at (0, 0) unless one is
    // given.
    const QPoint pivot = parameters.pivot.value_or(system ? QPoint() : m_frame.defaultPivot(*sourceSize));
    m_frame.px = pivot.x();
    m_frame.py = pivot.y();
    return true;
}

bool TImageResource::create(const SourceFile& file, const ImageParameters& parameters) {
    if (!takeFile(file, parameters))
        return false;
    createElement(parameters.systemImage ? std::optional(kSystemImageId) : std::nullopt);
    writeImageXml(true);
    return true;
}

void TImageResource::createFromElement(const XmlElement& element, const QString& fileName) {
    // Only the frame and the shapes come along; the rest spoke of the other project.
    XmlElement own("img");
    for (const char* attribute : {"use", "bss", "bs", "cx", "cy", "cw", "ch", "tx", "ty", "px", "py", "rm"})
        own.setAttribute(attribute, element.intAttribute(attribute));
    // A missing size must stay missing: readers take absence for unknown, while a number written
    // here would count as known.
    for (const char* size : {"sw", "sh", "fw", "fh"}) {
        if (element.hasAttribute(size))
            own.setAttribute(size, element.intAttribute(size));
    }
    for (const char* flag : {"dyn", "dynNotAnim", "hasmask"})
        writeFlag(own, flag, element.intAttribute(flag) != 0);
    if (element.intAttribute("tm", -1) >= 0)
        own.setAttribute("tm", element.attribute("tm"));
    if (const XmlElement* shapes = element.child("shapes"))
        own.append(shapes->clone());
    importElement(own);
    m_frame.src = fileName;
    writeImageXml(true);
}

bool TImageResource::replaceImage(const SourceFile& file, ImageParameters parameters) {
    parameters.systemImage = id() == kSystemImageId;
    // A JPEG has no border of its own.
    const bool hadBorder = !isJpegName(m_frame.src);
    // takeFile resets bss, so it is remembered here and restored afterwards.
    const bool ownBorder = hadBorder && m_frame.bss;
    if (hadBorder && !parameters.border)
        parameters.border = m_frame.bs;
    if (!parameters.crop)
        parameters.crop = !showsMargins();
    const QString formerMask = maskPath();
    const auto place = [this] { return QRect(m_frame.cx, m_frame.cy, m_frame.cw, m_frame.ch); };
    const QRect formerPlace = place();
    const QPoint formerPivot = formerPlace.topLeft() + pivot();
    // Where the new file's corner falls on the old canvas. It has to be found before takeFile,
    // which may overwrite the picture and the numbers it is worked out from.
    const std::optional<QPoint> start =
        parameters.formerPivot ? formerPivot - *parameters.formerPivot : placeOfSamePicture(pictureSize(file.path));
    const QSize formerCanvas = m_canvas;
    if (!takeFile(file, parameters))
        return false;
    // A new version of the same picture must not move the objects that show it, whatever is cut off its margins.
    if (start)
        keepOnCanvas(formerCanvas, *start);
    // Here the pivot keeps its place on the canvas. Say 40x50 pixels showed at (20, 30) with the
    // pivot at (20, 25), so (40, 55) on the canvas. A new 40x50 file with 2 clear columns on the
    // left is cropped to start at (22, 30): the pivot becomes (18, 25) and the shapes move by (-2,
    // 0).
    if (!parameters.pivot && (m_canvas == formerCanvas || place() == formerPlace)) {
        m_frame.px = formerPivot.x() - m_frame.cx;
        m_frame.py = formerPivot.y() - m_frame.cy;
        moveShapes(formerPlace.topLeft() - place().topLeft());
    } else if (!parameters.pivot) {
        // It has another size, so they stay around its middle.
        const QSize growth = place().size() / 2 - formerPlace.size() / 2;
        moveShapes({growth.width(), growth.height()});
    }
    m_frame.bss = m_frame.bss || ownBorder;
    if (!parameters.keepName) {
        m_texture = false;
        m_sourceLink.clear();
        storeName(file.baseName());
    }
    if (m_frame.hasmask) {
        // One of another name may be somebody else's.
        m_frame.hasmask = maskPath() == formerMask;
        m_frame.hasmask = writeMask();
    }
    saveIf(true);
    return true;
}

bool TImageResource::showsMargins() const {
    // A frame smaller than its canvas was cropped, and gives false by way of a null image, without
    // loading the file. So replaceImage by default keeps clear margins only for a picture that was
    // stored whole with some.
    const QImage picture = m_canvas == QSize(m_frame.cw, m_frame.ch) ? shownPicture() : QImage();
    return opaqueBounds(picture).size() != picture.size();
}

std::optional<QPoint> TImageResource::placeOfSamePicture(QSize size) const {
    const QPoint place(m_frame.cx, m_frame.cy);
    const QSize shown(m_frame.cw, m_frame.ch);
    if (size == shown)
        return place;
    // Only a size that fits into the shown part is worth loading the picture for. If 40x50 show at
    // (20, 30) and the opaque part is 36x50 from column 2, a 36x50 file is placed at (22, 30).
    const QRect opaque = opaqueBounds(size.boundedTo(shown) == size ? shownPicture() : QImage());
    return opaque.size() == size ? std::optional(place + opaque.topLeft()) : std::nullopt;
}

// takeFile counts cx and cy from the corner of the file it was given; adding that corner's place
// turns them into places on the older canvas.
void TImageResource::keepOnCanvas(QSize canvas, QPoint start) {
    m_canvas = canvas;
    m_frame.cx += start.x();
    m_frame.cy += start.y();
}

void TImageResource::keepPicture(QPoint pivot) {
    // The pivot is set first, because takeNewVersion carries px and py over to a file of another
    // size.
    m_frame.px = pivot.x();
    m_frame.py = pivot.y();
    refreshSizes();
    if (m_frame.hasmask)
        m_frame.hasmask = writeMask();
    saveIf(true);
}

void TImageResource::moveShapes(QPoint offset) {
    if (offset.isNull())
        return;
    HitShapes shapes = readShapes(node());
    shapes.translate(offset);
    writeShapes(shapes, node());
}

bool TImageResource::takeNewVersion() {
    const QPoint formerPivot = pivot();
    const std::optional<Canvas> seen = m_frame.takeNewVersion(m_canvas);
    moveShapes(pivot() - formerPivot);
    if (seen && !m_canvas.isValid())
        m_canvas = seen->size;
    // One that shows all of its canvas has a new one. Any other may come back to its first.
    if (const QSize shown(m_frame.cw, m_frame.ch); seen && seen->size == shown && seen->pivot == pivot()) {
        m_canvas = shown;
        m_frame.cx = m_frame.cy = 0;
    }
    return seen.has_value();
}

void TImageResource::refreshSizes() {
    if (pictureSize(filePath()) != m_frame.fileSize)
        std::ignore = takeNewVersion();
}

bool TImageResource::updateCurrentImg() {
    const QSize canvas = m_canvas;
    const QPoint formerPlace(m_frame.cx, m_frame.cy);
    // The corner of the stored file on the canvas, since the shown part begins at (tx, ty) in it:
    // with cx 20 and tx 2 it is 18, and a crop that finds its first opaque column at 2 again gives
    // 20.
    const QPoint start = formerPlace - QPoint(m_frame.tx, m_frame.ty);
    if (!takeFile({filePath(), m_frame.src}, {.systemImage = id() == kSystemImageId}))
        return false;
    keepOnCanvas(canvas, start);
    moveShapes(formerPlace - QPoint(m_frame.cx, m_frame.cy));
    // The flag is cleared before the folder is searched, so this image does not count as a user of
    // its own mask.
    if (std::exchange(m_frame.hasmask, false) && !enclosingFolder()->userOfFile(maskNameOf(m_frame.src)))
        removeOnceSaved(*this, maskPath());
    m_frame.dyn.set(false);
    return setName(m_frame.name);
}

void TImageResource::readXml(XmlElement& element) {
    TBaseResource::readXml(element);
    m_modified = element.intAttribute(QStringLiteral("modified")) == 1;
    m_texture = element.intAttribute(QStringLiteral("texture")) == 1;
    m_sourceLink = element.attribute(QStringLiteral("sourceLink"));
    m_frame.readXml(element);
    m_canvas = {element.intAttribute(QStringLiteral("sw"), -1), element.intAttribute(QStringLiteral("sh"), -1)};
}

void TImageResource::writeImageXml(bool quiet) {
    XmlElement& element = node();
    TBaseResource::writeXml();
    // The frame writes nm from its own copy of the name, so that is brought up to date first.
    m_frame.name = name();
    m_frame.writeXml(element, use());
    if (m_canvas.isValid()) {
        element.setAttribute("sw", m_canvas.width());
        element.setAttribute("sh", m_canvas.height());
    }
    element.setAttribute("sid", element.attribute("sid"));
    if (!quiet) {
        m_frame.writePlatformOverrides(element);
        m_modified = true;
        element.setAttribute("modified", 1);
    }
    writeFlag(element, "texture", m_texture);
    element.setAttribute("sourceLink", m_sourceLink);
}

void TImageResource::saveIf(bool changed) {
    if (!changed)
        return;
    writeImageXml();
    notifyChanged();
    rootBase().autoSave();
}

bool TImageResource::setName(const QString& name) {
    storeName(name);
    saveIf(true);
    return true;
}

void TImageResource::setTextureMode(int mode) {
    saveIf(m_frame.tm.set(std::max(mode, -1)));
}

void TImageResource::setRotationMode(bool fixed) {
    saveIf(m_frame.rm.set(fixed));
}

void TImageResource::setDynamic(bool dynamic) {
    saveIf(m_frame.dyn.set(dynamic));
}

void TImageResource::setNotAnimated(bool notAnimated) {
    saveIf(m_frame.dynNotAnim.set(notAnimated));
}

void TImageResource::setHasMask(bool hasMask) {
    // A failed write leaves the flag off, since the mask is written before it is set.
    if (hasMask == m_frame.hasmask || (hasMask && !writeMask()))
        return;
    m_frame.hasmask = hasMask;
    if (!hasMask)
        removeMask();
    saveIf(true);
}

bool TImageResource::setBorderSize(int size) {
    // A paint program may have enlarged the picture, which must not be cut to its old size.
    refreshSizes();
    // Another image may show another part of this file.
    if (!checkFileIsFree(*this, m_frame.src) || !rootBase().mayReplacePictures() || !m_frame.setBorder(size))
        return false;
    writeImageXml();
    return true;
}

void TImageResource::setPivotX(int x, bool save) {
    m_frame.px = x;
    if (save)
        this->save();
}

void TImageResource::setPivotY(int y, bool save) {
    m_frame.py = y;
    if (save)
        this->save();
}

void TImageResource::markAsTileset(const QString& sourceLink) {
    m_texture = true;
    m_sourceLink = sourceLink;
    writeImageXml();
}

QImage TImageResource::shownPicture() const {
    const QImage file = loadPicture(filePath()).valueOr({});
    const QRect visible = m_frame.visibleIn(file.size());
    // QImage::copy takes a null rectangle for the whole picture, so an empty part is answered with
    // a null image.
    return visible.isEmpty() ? QImage() : file.copy(visible);
}

QString TImageResource::maskPath() const {
    return directory() + '/' + maskNameOf(m_frame.src);
}

Result<QByteArray> TImageResource::maskOfPicture() const {
    const Result<QImage> picture = loadPicture(filePath());
    if (!picture)
        return picture.failure();
    return QByteArray::fromStdString(hitMaskOf(*picture, m_frame.visibleIn(picture->size())).bytes());
}

bool TImageResource::writeMask() {
    const QString name = maskNameOf(m_frame.src);
    if (!checkFileIsFree(*this, name))
        return false;
    bool written = false;
    if (const Result<QByteArray> mask = maskOfPicture()) {
        // A stray file that differs from the new mask is overwritten only with the user's consent.
        // A refusal returns without the warning below, which is for failures.
        if (isStray(*enclosingFolder(), name) && readFile(maskPath()).valueOr({}) != *mask &&
            askToReplace(context().prompts, maskPath()) != Answer::Yes)
            return false;
        written = writeIntoBase(*this, maskPath(), *mask).ok();
    }
    if (!written)
        warnNoMask(context().prompts, maskPath());
    return written;
}

void TImageResource::removeMask() {
    if (!enclosingFolder()->userOfFile(maskNameOf(m_frame.src), this))
        removeOnceSaved(*this, maskPath());
}

QImage TImageResource::readMask() const {
    const Result<QByteArray> stored = readFile(maskPath());
    if (!stored) {
        warnNoMask(context().prompts, maskPath());
        return {};
    }
    QImage shown(m_frame.visibleIn(pictureSize(filePath())).size(), QImage::Format_ARGB32);
    // What a short file lacks shows as not solid.
    std::string bytes = stored->toStdString();
    // The bytes are brought to exactly the count for this size: a short file is filled up with
    // zeros, and a long one loses its end.
    bytes.resize(HitMask::byteCount(shown.width(), shown.height()));
    const std::optional<HitMask> mask = HitMask::fromFile(shown.width(), shown.height(), std::move(bytes));
    for (int y = 0; mask && y < shown.height(); ++y) {
        for (int x = 0; x < shown.width(); ++x)
            shown.setPixel(x, y, mask->test(x, y) ? qRgb(0, 0, 0) : qRgb(255, 255, 255));
    }
    return shown;
}

bool TImageResource::hasValidMask() const {
    const QFileInfo file(maskPath());
    const QSize size = m_frame.visibleIn(pictureSize(filePath())).size();
    return file.exists() && static_cast<std::size_t>(file.size()) == HitMask::byteCount(size.width(), size.height());
}

bool TImageResource::hasOutdatedMask() const {
    // Old records may show parts of one picture, which share its mask.
    if (!m_frame.hasmask || enclosingFolder()->userOfFile(maskNameOf(m_frame.src), this))
        return false;
    const Result<QByteArray> mask = maskOfPicture();
    // A mask file that is missing or cannot be read is compared as empty bytes, while a picture
    // that cannot be read gives false.
    return mask && readFile(maskPath()).valueOr({}) != *mask;
}

void TImageResource::repairMask() {
    // The mask covers the shown part, so the sizes are brought up to date before it is made. The
    // old mask is copied beside it with .bak added to its name.
    refreshSizes();
    writeImageXml(true);
    if (QFileInfo::exists(maskPath()))
        (void)copyIntoBase(*this, maskPath(), maskPath() + ".bak", IfExists::Replace);
    writeMask();
}

QString TImageResource::iconName() const {
    return pictureIconName(m_frame.src) + (m_frame.hasmask ? "-mask" : "");
}

QStringList TImageResource::ownedFiles() const {
    QStringList files = TBaseResource::ownedFiles();
    if (m_frame.hasmask)
        files << maskNameOf(m_frame.src);
    return files;
}

bool TImageResource::usesFile(const QString& fileName) const {
    // The mask is claimed only while hasmask is set; its name is compared without regard to case.
    return TBaseResource::usesFile(fileName) || (m_frame.hasmask && fileName.endsWith(QLatin1String(".msk")) &&
                                                 fileName.compare(maskNameOf(m_frame.src), Qt::CaseInsensitive) == 0);
}

bool TImageResource::fileExists() const {
    return QFileInfo::exists(filePath());
}

void TImageResource::OnDelete(Files files) {
    TBaseResource::OnDelete(files);
    if (files == Files::Delete)
        logDeletion("TImageResource", m_frame.src);
}

} // namespace tessarine::assets
