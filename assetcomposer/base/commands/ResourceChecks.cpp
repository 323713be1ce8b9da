/*
 * Compares what the bases record with the files on disk and with the ids that the game uses. The
 * checks for missing files, use counts and masks end in a prompt, while the pass over repainted
 * pictures corrects the records without one and unreadablePictures() hands its findings back.
 * NewVersions carries the time limits for repainted pictures and has to be built before a change
 * is saved. Use counts and deletion rest on neededIds(), which widens the plain list of ids first.
 */
#include "assetcomposer/base/commands/ResourceChecks.h"

#include "assetcomposer/base/FilesInUse.h"
#include "assetcomposer/base/TRootBase.h"
#include "assetcomposer/base/commands/TreeCommands.h"
#include "assetcomposer/base/resources/Pictures.h"
#include "assetcomposer/base/resources/T3DModelResource.h"
#include "assetcomposer/base/resources/TAnimationResource.h"
#include "assetcomposer/base/resources/TConfigResource.h"
#include "assetcomposer/base/resources/TImageResource.h"
#include "common/environment/OtherGames.h"
#include "common/environment/Questions.h"
#include "common/files/Entries.h"
#include "common/files/qt/QtFiles.h"
#include "common/formats/pictures/PictureFile.h"

#include <QDebug>
#include <QHash>

namespace tessarine::assets {

namespace {

/// What only shows an export has no file of its own.
bool isMissing(const TBaseResource& resource) {
    // For a resource without a file of its own, fileExists() alone decides. The others must also
    // have something at filePath().
    const bool hasFile = resource.canDrag() && !resource.fileName().isEmpty();
    return !resource.fileExists() || (hasFile && !QFileInfo::exists(resource.filePath()));
}

// Images without a hit mask are passed over in either mode, so this never gives a mask to an image
// that had none.
void repairMasks(TProject& project, bool validOnesToo) {
    int repaired = 0;
    for (TImageResource* image : project.all<TImageResource>()) {
        if (!image->frame().hasmask || (!validOnesToo && image->hasValidMask()))
            continue;
        image->repairMask();
        // Adds 1 only if the mask is valid afterwards, so a repair that failed does not count as
        // an update.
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
    // A file that cannot be read as a picture has an invalid size and is not converted.
    const bool isForeign = size.isValid() && format != "png" && format != "jpeg";
    if (isForeign && pictureIconName(frame.src) != "image" && loadNewPicture(path))
        std::ignore = frame.storeTexture({path, frame.src});
    // This is the size measured before the conversion.
    return size;
}

/// When another program has put this version there, which may be a copy of an older file.
QDateTime arrivalOf(const QString& path) {
    // Cut down to whole milliseconds, which is what QDateTime holds: 12.3459 s becomes 12.345 s.
    // Callers compare with >=, so an arrival in the same millisecond as their limit still counts.
    const auto time = arrivalTimeAt(toPath(path)).time_since_epoch();
    return QDateTime::fromMSecsSinceEpoch(std::chrono::floor<std::chrono::milliseconds>(time).count(), Qt::UTC);
}

/// Tells which frames may show another picture than their records say. Times only spare it reading all pictures.
class NewVersions {
public:
    /// Without a time, everything since the bases were saved.
    NewVersions(TProject& project, const QDateTime& since) : m_since(since) {
        for (const TRootBase* base : project.bases())
            m_saved.insert(base, QFileInfo(base->baseFilePath()).lastModified());
    }

    /// Also true for each picture of a project that was copied since.
    [[nodiscard]] bool hasArrived(const TFrame& frame) const {
        // A given time is the limit for all frames. Otherwise each frame is held against the save
        // time of its own base, since bases are saved at different times.
        return arrivalOf(frame.filePath()) >= (m_since.isValid() ? m_since : m_saved.value(&frame.owner->rootBase()));
    }

    /// Whether to read its sizes anew. `canvas` is invalid for old records, which may show any part of their file: they
    /// have to stay when a project is copied.
    [[nodiscard]] bool mayHave(TFrame& frame, QSize canvas) const {
        // The time is tested first because usableSize() has to open the file.
        if (m_since.isValid() && !hasArrived(frame))
            return false;
        const QSize size = usableSize(frame);
        // In a file that changed after the save, the picture may differ at an equal size, so being
        // readable is enough. For an older file only a different size counts.
        if (m_since.isValid() || QFileInfo(frame.filePath()).lastModified() > m_saved.value(&frame.owner->rootBase()))
            return size.isValid();
        // An old record that shows 50x50 at 10,10 of a 256x256 file lies inside it: the file size
        // is noted, the comparison below finds no difference, and the record stays. Were the shown
        // part 300 wide, it would not fit, and the sizes would decide.
        const QRect shown(frame.tx, frame.ty, frame.cw, frame.ch);
        const bool isPart = !canvas.isValid() && !shown.isEmpty() && QRect({}, size).contains(shown);
        if (isPart)
            frame.fileSize = size;
        return size.isValid() && size != frame.fileSize;
    }

private:
    QDateTime m_since;
    /// Read before the first change is saved.
    QHash<const TRootBase*, QDateTime> m_saved;
};

} // namespace

// With `usedIds` of 5 and a config 5 that lists "7,9", the result is 5, 7, 9 and the system image.
// A config that is not in `usedIds` adds nothing.
QSet<int> neededIds(TRootBase& base, const QList<int>& usedIds) {
    QSet<int> needed(usedIds.begin(), usedIds.end());
    // The system image, and the images of the configs that it uses.
    needed << TImageResource::kSystemImageId;
    for (const TConfigResource* config : base.all<TConfigResource>()) {
        if (!usedIds.contains(config->id()))
            continue;
        // Without skipping empty parts, an empty list or "7,,9" would add the id 0, which toInt()
        // gives for empty text.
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
            // Marked as well as listed, so that the resources can be found in the tree after the
            // prompt is closed.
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
        // These count neither as used nor as unused, so they are missing from both totals and are
        // never deleted here.
        if (!resource->canEdit() || resource->id() > newestId)
            continue;
        if (!used.contains(resource->id())) {
            // The other game may have counted it.
            if (isGamesOwn)
                resource->setUse(0);
            // Only collected for now, because the question needs the totals and names before
            // anything may go.
            unused.push_back(resource);
            names << resource->dir() + resource->name();
            // Counts just the files that belong to the base, for the number in the question.
            for (const QString& file : resource->ownedFiles())
                files += isOwnedByBase(*resource, resource->directory() + '/' + file) ? 1 : 0;
            continue;
        }
        ++inUse;
        // A higher count is kept: 3 stays 3, while 0 becomes 1.
        if (resource->use() < 1)
            resource->setUse(1);
    }
    Prompt outcome{.severity = Severity::Information,
                   .title = QObject::tr("Resources in use"),
                   .text = QObject::tr("Resources that the game uses: %1").arg(inUse) + '\n' +
                           QObject::tr("Unused resources: %1").arg(unused.size())};
    // There are three outcomes: a base that may serve other games explains why its resources stay,
    // the game's own base leads to a question that prefers No, and the remaining cases only
    // inform.
    if (deleteUnused && !unused.empty() && !isGamesOwn) {
        outcome.text += '\n' + QObject::tr("They stay, since another game may use them:\n%1").arg(base->directory());
    } else if (deleteUnused && !unused.empty()) {
        outcome.severity = Severity::Question;
        outcome.text += '\n' + filesToDelete(files);
        outcome.answers = Answer::Yes | Answer::No;
        outcome.preferred = Answer::No;
    }
    listNames(outcome, names);
    // ask() stands first in the condition so that the outcome is shown even when nothing can be
    // deleted.
    const bool deletes = project.context().prompts.ask(outcome) == Answer::Yes && deleteUnused && isGamesOwn;
    for (TBaseResource* resource : unused) {
        if (deletes)
            deleteUnusedResource(*resource);
    }
    if (base->owesSave())
        base->autoSave(deletes ? Change::Files : Change::Values);
}

void noteRepaintedPictures(TProject& project, const QDateTime& since) {
    // Built before the loops, since their changes may lead to a save that would move the time
    // limits.
    const NewVersions versions(project, since);
    const TProject::Batch batch(project);
    for (TImageResource* image : project.all<TImageResource>()) {
        TFrame& frame = image->frame();
        const bool mayHave = versions.mayHave(frame, image->canvas());
        const bool isNew = mayHave && image->takeNewVersion();
        // A mask can be outdated although the picture's size is unchanged, so a recent arrival is
        // enough to have it checked.
        if (isNew || (frame.hasmask && (mayHave || versions.hasArrived(frame)) && image->hasOutdatedMask()))
            image->keepPicture(image->pivot());
    }
    for (TAnimationResource* animation : project.all<TAnimationResource>()) {
        // The animation's source size serves as the canvas; while it is invalid, the rule for old
        // records applies to its frames.
        animation->takeNewVersions([&](TFrame& frame) { return versions.mayHave(frame, animation->sourceSize()); });
    }
    for (T3DModelResource* model : project.all<T3DModelResource>())
        model->noteNewTexture();
}

QStringList unreadablePictures(TProject& project, const QDateTime& since) {
    QStringList unreadable;
    const auto check = [&](const TFrame& frame) {
        const QString path = frame.filePath();
        // A missing file is not reported as unreadable. The time is compared before the content is
        // checked, which spares opening pictures that did not change.
        if (QFileInfo::exists(path) && arrivalOf(path) >= since && !isWholePngOrJpeg(path))
            unreadable << path;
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
