/*
 * Turns a drag of texts over the button into one signal per dropped text; a drag without a text is
 * not accepted on entry.
 */
#include "levelcomposer/sceneview/ToolButtonAcceptingDrop.h"

#include "levelcomposer/properties/Drops.h"

#include <QDropEvent>

namespace tessarine::level {

ToolButtonAcceptingDrop::ToolButtonAcceptingDrop(const PanelContext& context, QWidget* parent)
    : QToolButton(parent), m_context(context) {
    setAcceptDrops(true);
}

void ToolButtonAcceptingDrop::dragEnterEvent(QDragEnterEvent* event) {
    // Qt delivers the drop only if the drag was accepted here.
    if (draggedKinds(event->mimeData()).contains(ReferenceKind::Text))
        acceptAsCopy(*event);
}

void ToolButtonAcceptingDrop::dropEvent(QDropEvent* event) {
    acceptAsCopy(*event);
    for (const DroppedItem& text : takeDroppedItems(m_context, event->mimeData(), {ReferenceKind::Text}))
        emit textDropped(text.id);
}

} // namespace tessarine::level
