#pragma once

#include "assetcomposer/base/TProject.h"

#include <QStringList>

namespace tessarine::assets {

/// The sections of the analyser's report.
struct AnalyserOptions {
    bool latin = true;
    bool objects = true;
    bool dynamic = true;
    bool containerSize = true;
    /// Adds the file formats to the counts of `objects`.
    bool objectTypes = true;
};

/// The lines of the report; none for a project without a base.
[[nodiscard]] QStringList runAnalysis(TProject& project, const AnalyserOptions& options);

/// The resource that a line of the report names, or null.
[[nodiscard]] TBaseResource* resourceOfLine(TProject& project, const QString& line);

} // namespace tessarine::assets
