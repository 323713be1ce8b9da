#pragma once

// Turning packed pages into pictures. Nothing here touches shared state, so pages may be done on several threads.

#include "common/files/Result.h"
#include "export/assets/packing/AtlasPage.h"

#include <QImage>

namespace tessarine::exporting {

/// What a fully transparent pixel holds, so that filtering at a sprite's edge pulls in neither black nor white.
inline constexpr QRgb kNeutralTransparent = qRgba(127, 127, 127, 0);

/// Whether the three rings of transparent pixels around a picture take on the colour of their neighbours.
enum class ColorCorrosion : bool { Off, On };

/// Gives the fully transparent pixels of an ARGB picture such colours. They stay transparent.
void colourTransparentPixels(QImage& picture, ColorCorrosion corrosion);

/// Fails, naming the file, when a frame's picture cannot be read.
Result<QImage> renderPage(const AtlasPage& page, ColorCorrosion corrosion);

/// "<atlas name>_<four digits>.png".
[[nodiscard]] QString pageFileName(const QString& atlasName, int pageNumber);

/// Renders the pages and writes each under its file name.
Status savePages(const std::vector<AtlasPage>& pages, const QString& folder, const QString& atlasName,
                 ColorCorrosion corrosion);

/// Writes a picture of the export in the format that its suffix names.
Status savePicture(const QImage& picture, const QString& path, int quality = -1);
Status savePictureAs(const char* format, const QImage& picture, const QString& path, int quality);

} // namespace tessarine::exporting
