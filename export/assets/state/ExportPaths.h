#pragma once

// Where the files of an export lie and what they are called.

#include "export/assets/state/ExportContext.h"

namespace tessarine::exporting {

/// The name of a build's resource base, and of the folder that it lies in.
inline constexpr char kResourceBaseName[] = "imgs";

/// Up to and including the last "/".
[[nodiscard]] QString folderPart(const QString& name);
/// What follows the last "/".
[[nodiscard]] QString namePart(const QString& name);

/// The folder of a pack's files, without a trailing "/".
[[nodiscard]] QString packFolder(const QString& resourceDir, int pack);
[[nodiscard]] QString packFilePath(const QString& resourceDir, const ExportFile& file);
/// "imgs/res.dat", or "imgsN/res.dat" for a pack above 0.
[[nodiscard]] QString getResDatPath(int pack);
[[nodiscard]] QString getPackImagePath(const QString& name, int pack);
/// The "imgs.vova" in that folder.
[[nodiscard]] QString getResourceBasePath(const QString& resourceDir);
/// The folder above the file's folder.
[[nodiscard]] QString getParentFolderPath(const QString& file);
/// Empty for a name without a ".".
[[nodiscard]] QString getMaskFileName(const QString& file);

/// The converted copy of the export folder, without a trailing "/".
[[nodiscard]] QString getIncrementalExportFolder(const ExportContext& context);
/// What `exportResourceDir` is in the converted copy.
[[nodiscard]] QString getIncrementalResourceFolder(const ExportContext& context);
/// Below the helper path, for the first checked layout; ends with "/". It holds "compressed" and "uncompressed".
[[nodiscard]] QString getExportCacheFolder(const ExportContext& context);

/// With its dot.
[[nodiscard]] QString getTextureExtension(int quality, int optimization, int platformTypeId);
/// Whether these settings make textures that the Viewer does not read, for a platform that it plays on.
[[nodiscard]] bool needsOtherPlayer(const ExportSettings& settings);

} // namespace tessarine::exporting
