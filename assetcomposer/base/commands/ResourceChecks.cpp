#include "assetcomposer/base/commands/ResourceChecks.h"

#include "assetcomposer/base/FilesInUse.h"
#include "assetcomposer/base/TRootBase.h"
#include "assetcomposer/base/commands/TreeCommands.h"
#include "assetcomposer/base/resources/Pictures.h"
#include "assetcomposer/base/resources/TAnimationResource.h"
#include "assetcomposer/base/resources/TConfigResource.h"
#include "assetcomposer/base/resources/TImageResource.h"
#include "common/environment/OtherGames.h"
#include "common/environment/Questions.h"
#include "common/files/qt/QtFiles.h"
#include "common/formats/ImageLength.h"
#include "common/formats/pictures/PictureFile.h"

#include <QDebug>

namespace tessarine::assets {

namespace {

/// What only shows an export has no file of its own.
bool isMissing(const TBaseResource& resource) {
    const bool hasFile = resource.canDrag() && !resource.fileName().isEmpty();
    return !resource.fileExists() || (hasFile && !QFileInfo::exists(resource.filePath()));
}

void repairMasks(TProject& project, bool validOnesToo) {
    int repaired = 0;
    for (TImageResource* image : project.all<TImageResource>()) {
        if (!image->frame().hasmask || (!validOnesToo && image->hasValidMask()))
            continue;
        image->repairMask();
        repaired += image->hasValidMask();
    }
    project.autoSaveBases();
    project.context().prompts.ask({Severity::Information, "End of update",
                                   repaired > 0 ? "Img information and msk updated " : "No mask was updated."});
}

/// The size of the frame's file, which is converted when a paint program has saved it in a format that no game reads.
QSize usableSize(const TFrame& frame) {
    const QString path = frame.filePath();
    QByteArray format;
    const QSize size = tessarine::pictureSize(path, &format);
    const bool isForeign = size.isValid() && format != "png" && format != "jpeg";
    if (isForeign && pictureIconName(frame.src) != "image" && loadNewPicture(path))
        std::ignore = frame.storeTexture({path, frame.src});
    return size;
}

int stretched(int place, int oldLength, int newLength) {
    return clampedImageLength(static_cast<int>(static_cast<qint64>(place) * newLength / oldLength));
}

/// What a frame shows lies where its own border ends, unless its record says otherwise.
bool startsAtBorder(const TFrame& frame) {
    return frame.tx == frame.bs && frame.ty == frame.bs;
}

/// Where a file begins on the canvas from which its former picture was cut out. None when a paint program has scaled
/// that picture instead. `canvas` is the size of the canvas, where it is known.
std::optional<QPoint> placeOnCanvas(const TFrame& frame, QSize file, QRect visible, QSize canvas) {
    const QRect former(frame.cx, frame.cy, frame.cw, frame.ch);
    if (file == former.size())
        return former.topLeft();
    // One that begins where its canvas does may never have been cut out, and so have had its margins before.
    const bool hasMargins = (visible.size() != file && !former.topLeft().isNull()) || !startsAtBorder(frame);
    return file == canvas || (hasMargins && QRect({}, file).contains(former)) ? std::optional(QPoint()) : std::nullopt;
}

/// By how much a paint program has scaled the canvas on which the picture lay at `former` and now lies at `visible`; 1
/// when it has only been repainted.
double scaleOfCanvas(const QRectF& former, const QRectF& visible) {
    const auto length = [](QPointF way) { return std::abs(way.x()) + std::abs(way.y()); };
    const double scale = length(visible.center()) / length(former.center());
    // Smooth scaling leaves a faint edge around it, some pixels wide. Its centre stays.
    const double centre = 2 * (1 + scale);
    const double edges = 6 * (1 + scale);
    const auto isScaled = [&](double size, double oldSize) {
        const double error = std::abs(size - scale * oldSize);
        const bool isTooSmallToTell = std::abs(scale - 1) * oldSize <= 1.5 * edges;
        return error <= edges && (isTooSmallToTell || error < std::abs(size - oldSize));
    };
    // Near the canvas's corner it may have grown instead, though hardly alike in both directions.
    const bool hasMoved =
        length(visible.topLeft() - scale * former.topLeft()) < length(visible.topLeft() - former.topLeft());
    const bool hasGrown =
        std::abs(visible.width() - former.width()) > edges && std::abs(visible.height() - former.height()) > edges;
    return (hasMoved || hasGrown) && length(visible.center() - scale * former.center()) <= centre &&
                   isScaled(visible.width(), former.width()) && isScaled(visible.height(), former.height())
               ? scale
               : 1;
}

/// The file stays as it is, and the frame shows what lies within its transparent margins.
void showWithinMargins(TFrame& frame, QPoint place, QRect visible, double scale) {
    const QRectF former(frame.cx, frame.cy, frame.cw, frame.ch);
    const QPointF fromCentre = former.topLeft() + QPointF(frame.px, frame.py) - former.center();
    const QPointF pivot =
        scale == 1 ? former.center() + fromCentre - place : QRectF(visible).center() + scale * fromCentre;
    visible.getRect(&frame.tx, &frame.ty, &frame.cw, &frame.ch);
    frame.cx = place.x() + frame.tx;
    frame.cy = place.y() + frame.ty;
    frame.px = static_cast<int>(std::nearbyint(pivot.x() - frame.tx));
    frame.py = static_cast<int>(std::nearbyint(pivot.y() - frame.ty));
}

void showStretched(TFrame& frame) {
    const QRect old(frame.cx, frame.cy, frame.cw, frame.ch);
    const QPoint pivot(frame.cx + frame.px, frame.cy + frame.py);
    frame.tx = frame.ty = frame.bs;
    frame.refreshSizes();
    if (old.isEmpty())
        return;
    frame.px = stretched(frame.px, old.width(), frame.cw);
    frame.py = stretched(frame.py, old.height(), frame.ch);
    // One that was cut out and has only grown somewhere keeps its pivot where that lay on the canvas.
    const bool isScaled = std::abs(frame.cw - old.width()) * 4 >= old.width() &&
                          std::abs(frame.ch - stretched(old.height(), old.width(), frame.cw)) <= 1;
    if (old.topLeft().isNull() || isScaled) {
        frame.cx = stretched(old.x(), old.width(), frame.cw);
        frame.cy = stretched(old.y(), old.height(), frame.ch);
    } else {
        frame.cx = std::max(pivot.x() - frame.px, 0);
        frame.cy = std::max(pivot.y() - frame.py, 0);
    }
}

/// Whether the frame shows its picture on the canvas from which that was once cut out, and the file is newer than that
/// record.
bool isNewOnCanvas(const TFrame& frame, const QString& path) {
    return !startsAtBorder(frame) && frame.tx == frame.cx && frame.ty == frame.cy &&
           QFileInfo(path).lastModified() > QFileInfo(frame.owner->rootBase().baseFilePath()).lastModified();
}

/// True when the file has another size than the frame says. The pivot then keeps its place in the picture. Without a
/// time, a frame that shows a part of its file stays so, unless the file is the canvas from which that part was cut.
bool takeNewSize(TFrame& frame, const QDateTime& since, QSize canvas = {}) {
    const QString path = frame.filePath();
    if (since.isValid() && QFileInfo(path).lastModified() < since)
        return false;
    const QSize file = usableSize(frame);
    const bool isJpeg = isJpegName(frame.src);
    const int border = isJpeg ? 0 : frame.bs;
    const QRect shown(frame.tx, frame.ty, frame.cw, frame.ch);
    const bool fits = file == shown.size() + 2 * QSize(border, border) && (isJpeg || startsAtBorder(frame));
    if (!file.isValid() || fits)
        return false;
    const bool isPart = !since.isValid() && !shown.isEmpty() && QRect({}, file).contains(shown);
    const QRect former(frame.cx, frame.cy, frame.cw, frame.ch);
    const bool mayBeCanvas = file == canvas || (!former.topLeft().isNull() && QRect({}, file).contains(former));
    if (isPart && !(startsAtBorder(frame) && mayBeCanvas) && !isNewOnCanvas(frame, path))
        return false;

    const Result<QImage> picture = loadPicture(path);
    // It may still be being written.
    if (!picture)
        return false;
    const QRect visible = isJpeg ? QRect() : opaqueBounds(*picture);
    // One that shows nothing for now keeps its place for when it does again.
    if (!isJpeg && visible.isEmpty() && QRect({}, file).contains(shown))
        return false;
    const bool isCut = file == former.size() || former.topLeft().isNull();
    const double scale = visible.isEmpty() || former.isEmpty() || isCut ? 1 : scaleOfCanvas(former, visible);
    const std::optional<QPoint> place = visible.isEmpty() ? std::nullopt
                                        : scale != 1      ? QPoint()
                                                          : placeOnCanvas(frame, file, visible, canvas);
    if (isPart && (!place || shown.contains(visible)))
        return false;
    if (place)
        showWithinMargins(frame, *place, visible, scale);
    else
        showStretched(frame);
    return true;
}

void takeNewSizes(TAnimationResource& animation, const QDateTime& since) {
    int changed = 0;
    for (int index = 0; index < animation.frameCount(); ++index)
        changed += takeNewSize(*animation.frame(index), since, animation.sourceSize());
    if (changed == 0)
        return;
    if (const TFrame& first = *animation.frame(0); changed == animation.frameCount())
        animation.setCommonPivot({first.cx + first.px, first.cy + first.py});
    animation.save();
}

} // namespace

QSet<int> neededIds(TRootBase& base, const QList<int>& usedIds) {
    QSet<int> needed(usedIds.begin(), usedIds.end());
    // The system image, and the images of the configs that it uses.
    needed << TImageResource::kSystemImageId;
    for (const TConfigResource* config : base.all<TConfigResource>()) {
        if (!usedIds.contains(config->id()))
            continue;
        for (const QString& id : config->resIds().split(',', Qt::SkipEmptyParts))
            needed << id.toInt();
    }
    return needed;
}

void checkResourcesExist(TProject& project) {
    QString report;
    for (TBaseResource* resource : project.all<TBaseResource>()) {
        if (isMissing(*resource)) {
            report += resource->name() + " with id: " + QString::number(resource->id()) + ";\n";
            resource->mark();
        }
    }
    qDebug() << report;
    project.context().prompts.warn("Resources that doesn't exist", report.isEmpty() ? "None." : report);
}

void applyResourceUsage(TProject& project, const QList<int>& usedIds, bool deleteUnused, int newestId,
                        const QString& gameFolder) {
    TRootBase* base = project.gameBase();
    if (!base)
        return;
    const bool isGamesOwn =
        !mayServeOtherGames(gameFolder.isEmpty() ? project.folder() : gameFolder, base->directory());
    const QSet<int> used = neededIds(*base, usedIds);
    std::vector<TBaseResource*> unused;
    QStringList names;
    int files = 0;
    int inUse = 0;
    for (TBaseResource* resource : base->all<TBaseResource>()) {
        if (!resource->canEdit() || resource->id() > newestId)
            continue;
        if (!used.contains(resource->id())) {
            // The other game may have counted it.
            if (isGamesOwn)
                resource->setUse(0);
            unused.push_back(resource);
            names << resource->dir() + resource->name();
            for (const QString& file : resource->ownedFiles())
                files += isOwnedByBase(*resource, resource->directory() + '/' + file) ? 1 : 0;
            continue;
        }
        ++inUse;
        if (resource->use() < 1)
            resource->setUse(1);
    }
    Prompt outcome{.severity = Severity::Information,
                   .title = QObject::tr("Resources in use"),
                   .text = QObject::tr("Resources that the game uses: %1").arg(inUse) + '\n' +
                           QObject::tr("Unused resources: %1").arg(unused.size())};
    if (deleteUnused && !unused.empty() && !isGamesOwn) {
        outcome.text += '\n' + QObject::tr("They stay, since another game may use them:\n%1").arg(base->directory());
    } else if (deleteUnused && !unused.empty()) {
        outcome.severity = Severity::Question;
        outcome.text += '\n' + filesToDelete(files);
        outcome.answers = Answer::Yes | Answer::No;
        outcome.preferred = Answer::No;
    }
    listNames(outcome, names);
    const bool deletes = project.context().prompts.ask(outcome) == Answer::Yes && deleteUnused && isGamesOwn;
    for (TBaseResource* resource : unused) {
        if (deletes)
            deleteUnusedResource(*resource);
    }
    if (base->owesSave())
        base->autoSave(deletes ? Change::Files : Change::Values);
}

void noteRepaintedPictures(TProject& project, const QDateTime& since) {
    const TProject::Batch batch(project);
    for (TImageResource* image : project.all<TImageResource>()) {
        if (TFrame& frame = image->frame(); takeNewSize(frame, since))
            image->keepPicture({frame.px, frame.py});
    }
    for (TAnimationResource* animation : project.all<TAnimationResource>())
        takeNewSizes(*animation, since);
}

QStringList unreadablePictures(TProject& project, const QDateTime& since) {
    QStringList unreadable;
    const auto check = [&](const TFrame& frame) {
        const QFileInfo file(frame.filePath());
        if (file.exists() && file.lastModified() >= since && !isWholePngOrJpeg(file.filePath()))
            unreadable << file.filePath();
    };
    for (TImageResource* image : project.all<TImageResource>())
        check(image->frame());
    for (TAnimationResource* animation : project.all<TAnimationResource>()) {
        for (int index = 0; index < animation->frameCount(); ++index)
            check(*animation->frame(index));
    }
    return unreadable;
}

void checkAndUpdateMasks(TProject& project) {
    repairMasks(project, false);
}

void recreateMasks(TProject& project) {
    repairMasks(project, true);
}

} // namespace tessarine::assets
