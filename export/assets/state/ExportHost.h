#pragma once

#include "common/environment/Progress.h"
#include "common/environment/Prompts.h"

#include <QStringList>

namespace tessarine::exporting {

enum class ReportLevel { Critical = 1, Warning, Information };

/// The program that an export runs in: all that the export shows and asks goes through it.
class ExportHost {
public:
    virtual ~ExportHost() = default;

    [[nodiscard]] virtual Progress& progress() = 0;
    /// For the boxes that are shown even when reports are skipped.
    [[nodiscard]] virtual Prompts& prompts() = 0;

    /// Whether reports go to the log alone.
    [[nodiscard]] virtual bool skipsErrors() const = 0;
    /// A box of that level. A warning has Ignore and Cancel, and gives false for Cancel; the others have Ok.
    virtual bool showReport(ReportLevel level, const QString& title, const QString& text) = 0;

    /// A plain box with Ok.
    virtual void tell(const QString& text, const QString& informativeText) = 0;
    /// A plain box with Ok, which is the default, and Cancel.
    [[nodiscard]] virtual bool ask(const QString& text, const QString& informativeText) = 0;

    /// Each line lists resource ids that name one file.
    virtual void showDuplicates(const QStringList& /*lines*/) {}
    /// Starts AssetComposer or raises it; an empty path stands for the project's own resources.
    virtual void callAssetComposer(const QString& /*resourceProject*/, bool /*toUpdateMasks*/) {}
};

} // namespace tessarine::exporting
