#pragma once

#include "project/model/PropertyList.h"
#include "project/model/types/PropertyDef.h"

namespace tessarine::level {

/// A block as it is added, with both markers.
[[nodiscard]] PropertyList newBlock(const PropertyDef& def);

/// The setup list of this key has the blocks that a new object of the type begins with.
[[nodiscard]] inline QString firstBlocksKey(const QString& type) {
    return type + QStringLiteral(":blocks");
}

} // namespace tessarine::level
