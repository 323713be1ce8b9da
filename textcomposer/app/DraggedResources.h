#pragma once

#include "common/formats/drag/DragPayload.h"

namespace tessarine::texts {

/// The resources that a drag carries, none for a drag of another kind. Writes them to the debug output.
[[nodiscard]] ResourceDrag loggedResources(const QMimeData* data);

/// Whether the texts can show the resource. The id of another kind would mean some picture to them.
[[nodiscard]] inline bool isPicture(const DraggedResource& resource) {
    return resource.type == DraggedType::Image || resource.type == DraggedType::Animation;
}

} // namespace tessarine::texts
