#include "assetcomposer/base/commands/ResourceChecks.h"

#include "assetcomposer/base/commands/TreeCommands.h"
#include "assetcomposer/base/resources/TImageResource.h"

#include <QDebug>
#include <QSet>

namespace tessarine::assets {

namespace {

void repairMasks(TProject& project, bool validOnesToo, Severity summary) {
    for (TImageResource* image : project.all<TImageResource>()) {
        if (image->frame().hasmask && (validOnesToo || !image->hasValidMask()))
            image->repairMask();
    }
    project.autoSaveBases();
    project.context().prompts.ask({summary, "End of update", "Img information and msk updated "});
}

} // namespace

void checkResourcesExist(TProject& project) {
    QString report;
    for (TBaseResource* resource : project.all<TBaseResource>()) {
        if (!resource->fileExists()) {
            report += resource->name() + " with id: " + QString::number(resource->id()) + ";\n";
            resource->mark();
        }
    }
    qDebug() << report;
    project.context().prompts.warn("Resources that doesn't exist", report.isEmpty() ? "None." : report);
}

void applyResourceUsage(TProject& project, const QList<int>& usedIds, bool deleteUnused) {
    const QSet<int> used(usedIds.begin(), usedIds.end());
    for (TBaseResource* resource : project.all<TBaseResource>()) {
        if (!resource->canEdit())
            continue;
        if (!used.contains(resource->id())) {
            resource->setUse(0);
            if (deleteUnused)
                deleteUnusedResource(*resource);
        } else if (resource->use() < 1) {
            resource->setUse(1);
        }
    }
    if (deleteUnused)
        project.saveBases();
    else
        project.autoSaveBases();
}

void checkAndUpdateMasks(TProject& project) {
    repairMasks(project, false, Severity::Warning);
}

void recreateMasks(TProject& project) {
    repairMasks(project, true, Severity::Critical);
}

} // namespace tessarine::assets
