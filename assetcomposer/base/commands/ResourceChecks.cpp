#include "assetcomposer/base/commands/ResourceChecks.h"

#include "assetcomposer/base/FilesInUse.h"
#include "assetcomposer/base/TRootBase.h"
#include "assetcomposer/base/commands/TreeCommands.h"
#include "assetcomposer/base/resources/TAnimationResource.h"
#include "assetcomposer/base/resources/TConfigResource.h"
#include "assetcomposer/base/resources/TImageResource.h"
#include "common/environment/Questions.h"
#include "common/files/qt/QtFiles.h"
#include "common/formats/ImageLength.h"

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

int stretched(int place, int oldLength, int newLength) {
    return clampedImageLength(static_cast<int>(static_cast<qint64>(place) * newLength / oldLength));
}

/// True when the picture has another size than the frame says. The pivot then keeps its place in it.
bool takeNewSize(TFrame& frame, const QDateTime& since) {
    if (since.isValid() && QFileInfo(frame.filePath()).lastModified() < since)
        return false;
    const QSize old(frame.cw, frame.ch);
    frame.refreshSizes();
    if (old == QSize(frame.cw, frame.ch))
        return false;
    if (!old.isEmpty()) {
        frame.px = stretched(frame.px, old.width(), frame.cw);
        frame.cx = stretched(frame.cx, old.width(), frame.cw);
        frame.py = stretched(frame.py, old.height(), frame.ch);
        frame.cy = stretched(frame.cy, old.height(), frame.ch);
    }
    return true;
}

void takeNewSizes(TAnimationResource& animation, const QDateTime& since) {
    int changed = 0;
    for (int index = 0; index < animation.frameCount(); ++index)
        changed += takeNewSize(*animation.frame(index), since);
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
    const bool isGamesOwn = isWithinFolder(gameFolder.isEmpty() ? project.folder() : gameFolder, base->directory());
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
        outcome.text += '\n' + QObject::tr("They stay, since they lie outside the game's folder and may be another "
                                           "game's:\n%1")
                                   .arg(base->directory());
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

void checkAndUpdateMasks(TProject& project) {
    repairMasks(project, false);
}

void recreateMasks(TProject& project) {
    repairMasks(project, true);
}

} // namespace tessarine::assets
