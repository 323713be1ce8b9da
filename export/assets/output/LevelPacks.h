#pragma once

#include "export/assets/state/ExportContext.h"

namespace tessarine::exporting {

/// Names the "res.dat" of a downloadable pack after its digest, zips it or, for a browser, slices it, and appends its
/// "pack" element. A pack without a container below `baseFolder` is left out. A failure keeps the container.
Status writeLevelPack(const ExportContext& context, XmlElement& downloadables, int pack, const QString& packName,
                      const QString& baseFolder);

} // namespace tessarine::exporting
