#pragma once

#include "export/assets/packing/AtlasPacker.h"

#include <QSet>

namespace tessarine::exporting {

/// Packs frames that `selecting` has passed so that each resource of `onePageIds` has all its frames on one page.
/// Fails when one of them cannot have that even on a page of its own.
Result<std::vector<AtlasPage>> layOutPages(const AtlasPacker& packer, std::vector<AtlasFrame> frames, PackMode mode,
                                           const QSet<int>& onePageIds);

} // namespace tessarine::exporting
