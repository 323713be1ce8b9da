/*
 * Turns a project picture into the file and the record that the build uses. Images, animation
 * frames and model textures all pass through exportPicture, which scales the geometry in a copy of
 * the record and then splits: a picture meant for an atlas just has its folder and name set aside,
 * while a standalone one goes on to writePicture. There it is cropped, scaled and bordered, or
 * copied byte for byte if its pixels can stay as they are. Failures travel back as results that
 * carry the text for the user.
 */
#include "export/assets/resources/PictureExporter.h"

#include "common/environment/Log.h"
#include "common/environment/LogLevels.h"
#include "common/files/qt/QtFiles.h"
#include "common/formats/pictures/PictureFile.h"
#include "export/assets/packing/PageImages.h"
#include "export/assets/resources/PictureMemory.h"
#include "export/assets/resources/PictureSizes.h"
#include "export/assets/selection/ResourceSelection.h"
#include "export/assets/state/ExportPaths.h"
#include "project/model/Messages.h"
#include "project/storage/resources/TextureRules.h"

#include <algorithm>

namespace tessarine::exporting {

using level::ImageResourceInfo;
using level::Message;
using level::message;

namespace {

/// A model's texture up to this size is never cropped.
constexpr int kSmallTextureSide = 64;
constexpr int kScaledJpegQuality = 100;
/// AssetComposer makes none wider. A stranger's record could have each icon take gigabytes.
constexpr int kWidestBorder = 256;
/// The lightest compression; no pixel is lost at any.
constexpr int kFastPngQuality = 85;

// Empty parts are dropped and the rest trimmed, so "0, 2,,1" gives 0, 2 and 1. A part made of
// blanks stays, as an empty string.
QStringList partsOf(const QString& list) {
    QStringList parts = list.split(',', Qt::SkipEmptyParts);
    for (QString& part : parts)
        part = part.trimmed();
    return parts;
}

// Cuts towards zero and does not round: 101 at a factor of 0.5 gives 50.
int scaledBy(double value, float factor) {
    return static_cast<int>(value * factor);
}

// A rectangle's value is read as one number and takes the mean of both factors; other kinds hold x
// and y in turn. With factors of 0.5 and 1, a rectangle's 40 becomes 30 and the list "10,10"
// becomes "5,10".
void scaleShape(level::ShapeInfo& shape, float scaleX, float scaleY) {
    if (shape.kind == level::ShapeInfo::Kind::Rectangle) {
        shape.value = QString::number(scaledBy(shape.value.toDouble(), (scaleX + scaleY) / 2));
        return;
    }
    QStringList numbers = partsOf(shape.value);
    for (int i = 0; i < numbers.size(); ++i)
        numbers[i] = QString::number(scaledBy(numbers[i].toDouble(), i % 2 == 0 ? scaleX : scaleY));
    shape.value = numbers.join(',');
}

/// Whether the atlas step packs or pads a picture, and so reads and encodes it again: each with a side that is no power
/// of two.
bool isReadAgain(const ExportSettings& settings, QSize size) {
    return settings.makeTextures && !(level::isPowerOfTwo(size.width()) && level::isPowerOfTwo(size.height()));
}

/// Follows the frames to their new positions.
void renumberOrder(level::AnimationResourceInfo& animation, const QList<int>& keptFrames) {
    // The order names frames by their position in the project. Once frames are left out the later
    // ones move up, so each entry becomes its index among the kept ones: with 0, 2 and 5 kept,
    // "5,0,2,0" turns into "2,0,1,0".
    const QStringList order = partsOf(animation.framesOrder);
    const QStringList durations = partsOf(animation.framesDuration);
    QStringList newOrder, newDurations;
    for (const QString& part : order) {
        const int position = keptFrames.indexOf(part.toInt());
        // Drops an entry that names no kept frame. One such as "02" goes too: shownFrames compares
        // text, so that spelling has not kept a frame.
        if (position < 0 || part != QString::number(part.toInt()))
            continue;
        newOrder << QString::number(position);
        // A list shorter than the order is filled up with its last entry: "100,50" for three
        // different frames gives 100, 50 and 50. An empty list stays empty.
        if (!durations.isEmpty())
            newDurations << durations.value(order.indexOf(part), durations.last());
    }
    animation.framesOrder = newOrder.join(',');
    animation.framesDuration = newDurations.join(',');
}

} // namespace

QList<int> shownFrames(const level::AnimationResourceInfo& animation) {
    const QStringList order = partsOf(animation.framesOrder);
    QList<int> positions;
    // Walking the frames and not the order gives each position once and rising, and lets entries
    // beyond the last frame fall away.
    for (int position = 0; position < animation.frames.size(); ++position) {
        if (order.isEmpty() || order.contains(QString::number(position)))
            positions << position;
    }
    return positions;
}

Result<ImageResourceInfo> PictureExporter::exportImage(int id, const ImageResourceInfo& image) const {
    Result<ImageResourceInfo> record =
        exportPicture(image, {image.fileName(), message(Message::ImageFileNotFound).arg(id)});
    if (!record)
        return record;
    // Other images keep the -1 that exportPicture has set for both values. This one carries its
    // own: the texture settings for a browser, otherwise the best quality, optimized for size.
    if (id == kSystemImageId) {
        record->quality = m_settings.isForBrowser() ? m_settings.textureQuality : kBestQuality;
        record->optimization = m_settings.isForBrowser() ? m_settings.textureOptimization : kOptimizeForSize;
    }
    // Holds for atlas pictures too: their own file is not written here, but their mask is copied.
    if (image.hasMask) {
        if (const Status copied = copyMask(image); !copied)
            return copied.failure();
    }
    return record;
}

Result<level::AnimationResourceInfo>
PictureExporter::exportAnimation(int id, const level::AnimationResourceInfo& animation) const {
    level::AnimationResourceInfo record = animation;
    record.pack = 0;
    record.frames.clear();
    const QList<int> positions = shownFrames(animation);
    for (const int position : positions) {
        const ImageResourceInfo& frame = animation.frames[position];
        Result<ImageResourceInfo> exported =
            exportPicture(frame, {animation.frameFileName(frame), message(Message::FrameFileNotFound).arg(id)});
        if (!exported)
            return exported.failure();
        record.frames << *exported;
    }
    // Needs the very list by which the frames were exported, or the order would point at the wrong
    // frames.
    renumberOrder(record, positions);
    record.placed = !animation.standalone;
    // The folder moves to the alternate field and `dir` is left empty, much as exportPicture does
    // for each frame.
    if (record.placed)
        record.alternateDir = std::exchange(record.dir, {});
    return record;
}

Result<level::ModelResourceInfo> PictureExporter::exportModel(int id, const level::ModelResourceInfo& model) const {
    const ImageResourceInfo& texture = model.texture;
    // The longer side decides: a texture of 100 x 20 may be cropped, one of 64 x 64 may not. The
    // log line below is just a note, and the export goes on with the whole texture.
    const bool mayCrop = std::max(texture.cw, texture.ch) > kSmallTextureSide;
    if (!mayCrop)
        writeLog(
            kFailureLogLevel,
            QString("model texture %1 is smaller then 64 x 64").arg(m_context.resources.filePath(texture.fileName())));
    // Here `arg` fills in the lowest marker, %1, and leaves %2 for exportPicture, which knows the
    // path it has tried.
    const Result<ImageResourceInfo> exported = exportPicture(
        texture, {texture.fileName(), QString("Texture for model id=%1 is not found in %2").arg(id), mayCrop});
    if (!exported)
        return exported.failure();
    level::ModelResourceInfo record = model;
    record.use = texture.use;
    record.texture = *exported;
    return record;
}

Result<ImageResourceInfo> PictureExporter::exportPicture(const ImageResourceInfo& picture, const Source& source) const {
    ImageResourceInfo record = picture;
    record.pack = 0;
    record.quality = record.optimization = -1;
    record.placed = !picture.standalone;
    scaleGeometry(record);
    // An atlas picture ends here with no file looked for or written. Its folder and name survive
    // in the alternate fields, from which exportHitMasks later builds the name of the mask.
    if (record.placed) {
        std::swap(record.dir, record.alternateDir);
        std::swap(record.src, record.alternateSrc);
        return record;
    }

    record.r = 0;
    const QString from = m_context.resources.filePath(source.fileName);
    const std::optional<QString> to = containedPath(m_context.exportResourceDir, source.fileName);
    // A target that containedPath turns down and a missing source share one message. It names the
    // record's file if there is no source path to show.
    if (!to || !QFileInfo(from).isFile())
        return failure(source.missingText.arg(from.isEmpty() ? source.fileName : from));
    if (!makeFolder(folderPart(*to)))
        return failure(message(Message::ImageFolderNotCreated).arg(*to));
    if (Status written = writePicture(record, from, *to, source.mayCrop); !written)
        return written.failure();
    return record;
}

Status PictureExporter::writePicture(ImageResourceInfo& record, const QString& from, const QString& to,
                                     bool mayCrop) const {
    const auto notCopied = [&](const QString& why) {
        return failure(message(Message::ImageNotCopied).arg(to) + '\n' + why);
    };
    // The size is checked before any pixels are decoded, so a picture that is refused costs no
    // memory.
    const QSize stored = pictureSize(from);
    if (const Status fits = checkPictureSize(stored, from); !fits)
        return notCopied(reasonOf(fits));
    const bool isPng = QFileInfo(from).suffix().toLower() == "png";
    // Only a PNG gets a border, whatever the record of another picture says; a negative width
    // counts as none.
    const int border = isPng ? std::clamp(record.bs, 0, kWidestBorder) : 0;
    const bool isKept = stored.isValid() && (!mayCrop || QSize(record.cw, record.ch) == stored) &&
                        scaled(stored) == stored && border == 0;
    // Spares a decoding. Other pictures that could be copied as they are, such as a JPEG or a PNG
    // of 256 x 128, go on to be decoded, so that a damaged one fails here.
    if (isKept && isPng && isReadAgain(m_settings, stored)) {
        // The atlas step finds out whether it is damaged.
        QRect({}, stored).getRect(&record.tx, &record.ty, &record.cw, &record.ch);
        const Status copied = copyFile(from, to, IfExists::Replace, Durability::Derived);
        return copied ? copied : notCopied(reasonOf(copied));
    }

    // Has to come before the reading: it waits for room, and gives the room back when the function
    // returns.
    const PictureMemory memory(stored);
    const Result<QImage> read = readPicture(from);
    if (!read)
        return notCopied("Cannot read the picture " + from + '\n' + reasonOf(read));
    QImage picture = *read;
    // A file that was replaced by a smaller one has less than its record says; beyond it lie others on an atlas page.
    QRect content = QRect(record.tx, record.ty, record.cw, record.ch) & picture.rect();
    // A record of 100 x 100 at 50, 0 over a file of 120 x 80 leaves a part of 70 x 80. One that
    // starts at 200 overlaps nothing, and the whole file is taken.
    if (!mayCrop || QSize(record.cw, record.ch) == picture.size() || content.isEmpty())
        content = picture.rect();
    else
        picture = picture.copy(content);

    const QSize size = scaled(picture.size());
    const bool isScaled = size != picture.size();
    if (isScaled)
        picture = picture.scaled(size, Qt::KeepAspectRatio, Qt::SmoothTransformation);
    // One check for both steps above, since a crop as well as a scaling that finds no memory gives
    // a null picture.
    if (picture.isNull())
        return failure(
            message(Message::ImageNotScaled).arg(to, QString::number(size.width()), QString::number(size.height())));

    Status written;
    // A crop alone writes no new pixels: the file is copied whole, and `content` still tells where
    // the part lies in it. Once scaled or bordered, the file holds just the cropped part, which
    // then starts at the border's width.
    if (isScaled || border > 0) {
        // Takes the picture's real size and not `size`, since keeping the aspect ratio can give
        // less: 100 x 100 scaled towards 50 x 80 comes out as 50 x 50.
        content = QRect(QPoint(border, border), picture.size());
        picture = addBorder(picture, border);
        // The bordered size decides on the compression. A picture of 250 x 250 with a border of 3
        // becomes 256 x 256, which the atlas step does not encode again, so it is not written with
        // the fast setting.
        written = isPng ? savePicture(picture, to, isReadAgain(m_settings, picture.size()) ? kFastPngQuality : -1)
                        : savePictureAs("jpg", picture, to, kScaledJpegQuality);
    } else {
        written = copyFile(from, to, IfExists::Replace, Durability::Derived);
    }
    content.getRect(&record.tx, &record.ty, &record.cw, &record.ch);
    return written ? written : notCopied(reasonOf(written));
}

Status PictureExporter::copyMask(const ImageResourceInfo& image) const {
    const QString name = getMaskFileName(image.fileName());
    const QString from = m_context.resources.filePath(name);
    // A mask that is not there is no failure at this point; exportHitMasks warns of it later if
    // the image is standalone.
    if (!QFileInfo::exists(from))
        return {};
    const std::optional<QString> to = containedPath(m_context.exportResourceDir, name);
    Status copied = to ? makeFolder(folderPart(*to)) : Status(failure(name));
    if (copied)
        copied = copyFile(from, *to, IfExists::Replace, Durability::Derived);
    return copied ? copied
                  : failure(message(Message::FileNotCopied).arg(from, to.value_or(name)) + '\n' + reasonOf(copied));
}

// Works in place, so it may run just once on a record. exportPicture calls it before the paths
// split, which gives atlas pictures scaled geometry too.
void PictureExporter::scaleGeometry(ImageResourceInfo& record) const {
    for (int* x : {&record.cx, &record.px})
        *x = scaledBy(*x, m_settings.scaleX);
    for (int* y : {&record.cy, &record.py})
        *y = scaledBy(*y, m_settings.scaleY);
    for (level::ShapeInfo& shape : record.shapes)
        scaleShape(shape, m_settings.scaleX, m_settings.scaleY);
}

// A side that would shrink to nothing keeps its full length: 3 x 200 at factors of 0.25 becomes 3
// x 50.
QSize PictureExporter::scaled(QSize size) const {
    const int width = scaledBy(size.width(), m_settings.scaleX);
    const int height = scaledBy(size.height(), m_settings.scaleY);
    return {width > 0 ? width : size.width(), height > 0 ? height : size.height()};
}

} // namespace tessarine::exporting
