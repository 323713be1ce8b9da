#pragma once

#include "common/environment/Progress.h"
#include "common/environment/Prompts.h"

#include <QStringList>

namespace tessarine::exporting {

/// The program that an export runs in: all that the export shows and asks goes through it.
class ExportHost {
public:
    virtual ~ExportHost() = default;

    [[nodiscard]] virtual Progress& progress() = 0;
    [[nodiscard]] virtual Prompts& prompts() = 0;

    /// Whether reports go to the log alone, without a box.
    [[nodiscard]] virtual bool skipsErrors() const = 0;

    /// Each line lists resource ids that name one file.
    virtual void showDuplicates(const QStringList& /*lines*/) {}
    /// Starts AssetComposer or raises it; an empty path stands for the project's own resources.
    virtual void callAssetComposer(const QString& /*resourceProject*/, bool /*toUpdateMasks*/) {}
};

} // namespace tessarine::exporting
