#pragma once

#include "common/formats/drag/DragPayload.h"

namespace tessarine::texts {

/// The resources that a drag carries, none for a drag of another kind. Writes them to the debug output.
[[nodiscard]] ResourceDrag loggedResources(const QMimeData* data);

} // namespace tessarine::texts
