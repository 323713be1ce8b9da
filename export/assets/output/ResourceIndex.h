#pragma once

#include "export/assets/state/ExportContext.h"

namespace tessarine::exporting {

enum class IndexStyle {
    /// With the time stamps that a later export compares.
    ExportFolder,
    /// With the alpha file of each texture, and the assets.
    ConvertedCopy
};

/// Gives the root element of a build's resource base its counters, its list of files and its records.
void writeResourceIndex(const ExportContext& context, IndexStyle style, XmlElement& root);

} // namespace tessarine::exporting
