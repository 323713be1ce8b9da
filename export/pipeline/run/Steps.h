#pragma once

// An export is tables of steps.

#include "export/assets/state/ExportContext.h"

#include <functional>

namespace tessarine::exporting {

/// What the setting `exportType` asks for.
namespace export_type {
inline constexpr int kMainPartAndPacks = 2;
inline constexpr int kPacksOnly = 3;
} // namespace export_type

[[nodiscard]] inline bool hasMainPart(const ExportSettings& settings) {
    return settings.exportType < export_type::kPacksOnly;
}
[[nodiscard]] inline bool hasAdditionalPacks(const ExportSettings& settings) {
    return settings.exportType >= export_type::kMainPartAndPacks;
}

struct Step {
    using Action = std::function<bool(ExportContext&)>;

    /// Null for a step that the log does not name.
    const char* logLine;
    Action action;
    bool wanted = true;
};

/// Logs and takes the wanted steps, until one fails or the user cancels.
[[nodiscard]] bool runSteps(ExportContext& context, std::initializer_list<Step> steps);

/// A step that works on this file or folder.
[[nodiscard]] Step::Action stepOn(bool (*step)(ExportContext&, const QString&), const QString& path);
[[nodiscard]] Step::Action atlasStep(bool colorCorrosion);

/// Reports a failure at the critical level, with its reason below `text`.
bool succeeded(ExportContext& context, const Status& status, const QString& text);
/// Writes a file of the build and reports a failure.
[[nodiscard]] bool writeBuildFile(ExportContext& context, const QString& path, const QByteArray& bytes);

} // namespace tessarine::exporting
