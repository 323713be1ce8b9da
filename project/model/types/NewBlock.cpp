/*
 * Turns a definition into the pairs of a new block, framed by its begin and end markers.
 */
#include "project/model/types/NewBlock.h"

namespace tessarine::level {

PropertyList newBlock(const PropertyDef& def) {
    PropertyList block{{def.id, kBlockBegin}};
    for (const PropertyDef& member : def.children) {
        // A group is left out together with its members, since only direct children are visited.
        if (!member.dis && member.code != PropertyTypeCode::Group)
            block.append({member.id, member.start.isEmpty() ? member.value : member.start});
    }
    block.append({def.id, kBlockEnd});
    return block;
}

} // namespace tessarine::level
