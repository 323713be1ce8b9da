#pragma once

// The steps that bring the selected resources into the export's resource folder and make the build's records.

#include "export/assets/state/ExportContext.h"

namespace tessarine::exporting {

/// Empties the export's "common" folder but for "res" and "app.icf". Reports nothing.
[[nodiscard]] bool cleanCommonFolder(const QString& exportFolder);

[[nodiscard]] bool initResourcesForExport(ExportContext& context);
/// Warns of the selected texts that the texts base lacks.
[[nodiscard]] bool checkTexts(ExportContext& context);
/// Images, animations and the textures of 3D models.
[[nodiscard]] bool exportImages(ExportContext& context);
[[nodiscard]] bool exportHitMasks(ExportContext& context);
[[nodiscard]] bool exportSounds(ExportContext& context);
[[nodiscard]] bool exportConfigs(ExportContext& context);
[[nodiscard]] bool exportVideos(ExportContext& context);
[[nodiscard]] bool exportFonts(ExportContext& context);
[[nodiscard]] bool exportParticles(ExportContext& context);

} // namespace tessarine::exporting
