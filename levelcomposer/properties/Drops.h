#pragma once

// What the property panels and the scene view take from a drag.

#include "common/formats/drag/DragPayload.h"
#include "levelcomposer/properties/PanelContext.h"
#include "project/model/scans/PropertyWalk.h"

class QDropEvent;

namespace tessarine::level {

/// A resource or text of a drag that the project really has.
struct DroppedItem {
    ReferenceKind kind = ReferenceKind::None;
    /// What a property stores: for a font its font id.
    int id = kNoId;
    QString name;
    bool isAnimation = false;
    bool isModel = false;
};

/// The kinds of the resources or texts that a drag carries. Looks at nothing but the drag, so it suits a hover.
[[nodiscard]] QList<ReferenceKind> draggedKinds(const QMimeData* data);

/// The dragged items of the wanted kinds. Brings the project's base up to date first, and warns of a drag from
/// another base and of every item that the base lacks.
[[nodiscard]] QList<DroppedItem> takeDroppedItems(const PanelContext& context, const QMimeData* data,
                                                  const QList<ReferenceKind>& wanted);

/// Whether scene objects are dragged. Looks at nothing but the drag.
[[nodiscard]] bool carriesObjects(const QMimeData* data);
/// The ids of the dragged scene objects. Warns of those that the open project does not have.
[[nodiscard]] QList<int> takeDroppedObjects(const PanelContext& context, const QMimeData* data);

/// Accepts the drop in a way that leaves what was dragged in its source.
void acceptAsCopy(QDropEvent& event);

/// Gives the object the size of the video, if that can be measured.
void fitToVideo(const PanelContext& context, SceneObject& object, int videoId, bool toHistory);

} // namespace tessarine::level
