#pragma once

#include "export/assets/conversion/TextureSettings.h"

#include <QSize>
#include <QStringList>

namespace tessarine::exporting {

/// What the user has asked of an export. The defaults are those of Export's command line.
struct ExportSettings {
    QString exportRoot;
    int mode = 0;
    bool releaseMode = true;
    int platformTypeId = platform::kIos;
    bool packResources = true;
    bool makeTextures = true;
    /// Invalid unless one was asked for: a page then grows with its largest picture.
    QSize textureSize;
    int textureQuality = kBestQuality;
    int textureOptimization = kOptimizeForSize;
    bool convertToPvr = false;
    /// -1 for the usual.
    int jpegQuality = -1;
    QStringList checkedLayoutNames;
    /// The root of the cache of incremental exports.
    QString helperPath;
    int packProfileIndex = -1;
    bool forceContainerSettings = false;
    int preloadProfileIndex = -1;
    bool packDynamicResources = true;
    bool incrementalExport = false;
    bool expressExport = false;
    bool imgColorCorrosion = false;
    bool assetComposerReadMode = false;
    bool exportCurrentLayoutOnly = false;
    bool updateImgMasks = false;
    int exportType = 0;
    QStringList checkedPackNames;
    bool dontUseForIncrementalExport = true;
    /// In megabytes; 0 or less for no limit.
    int datMaxSize = 5;
    bool addPacksResourcesExclude = false;
    int textsExportType = 1;
    bool dontPackExternalResources = true;

    float scaleX = 1;
    float scaleY = 1;
    /// How long one run of a texture encoder may take.
    int textureTimeLimitMinutes = 30;

    /// A texture's quality and optimisation, with the export's own in place of -1.
    [[nodiscard]] std::pair<int, int> orOwn(int quality, int optimization) const {
        return {quality == -1 ? textureQuality : quality, optimization == -1 ? textureOptimization : optimization};
    }
    [[nodiscard]] bool isForBrowser() const {
        return platformTypeId == platform::kFlash || platformTypeId == platform::kWeb;
    }
};

} // namespace tessarine::exporting
