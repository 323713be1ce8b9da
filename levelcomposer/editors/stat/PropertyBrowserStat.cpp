/*
 * Edits to the shown event or param are routed by value: a name goes to the tree model, which
 * checks it, while other values go straight to the data as undoable changes. A dragged scene
 * object is taken over the whole widget while a param is shown. One lookup of the target row
 * decides both the hover and the drop, and the base browser handles what it turns down.
 */
#include "levelcomposer/editors/stat/PropertyBrowserStat.h"

#include "levelcomposer/editors/stat/TreeModelStat.h"
#include "levelcomposer/properties/Drops.h"
#include "project/model/Messages.h"

#include <QDropEvent>

namespace tessarine::level {

PropertyBrowserStat::PropertyBrowserStat(const PanelContext& context, TreeModelStat& events)
    : ExtendedPropertyBrowser(context), m_events(events) {
    setObjectName("propertyBrowserStat");
    setNested(Nested::Hidden);
    setHiddenId(kStatGroupKey);
    reachAllScreens();
}

void PropertyBrowserStat::writeValue(SpecialData& specialData, const SpecialAddress& address, const QString& id,
                                     const QString& value) {
    // The last step of the address tells which key holds the name, so the address must not be
    // empty. A name with a space is refused here with a message of its own, before the tree model
    // sees it.
    if (id != (address.last().kind == kStatEventKind ? kStatEventNameKey : kStatParamNameKey))
        specialData.setValueUndoably(address, id, value);
    else if (value.contains(' '))
        showError(context().prompts(), tr("Event and Param name can't contain spaces"));
    else
        m_events.rename(m_events.events().itemAt(address), value);
}

PropertyRow* PropertyBrowserStat::objectRowFor(const QDropEvent& event) const {
    const bool showsParam = !address().isEmpty() && address().last().kind == kStatParamKind;
    const bool takes = showsParam && isEditable() && carriesObjects(event.mimeData());
    return takes ? findRow("obj") : nullptr;
}

void PropertyBrowserStat::dragMoveEvent(QDragMoveEvent* event) {
    if (objectRowFor(*event))
        acceptAsCopy(*event);
    else
        ExtendedPropertyBrowser::dragMoveEvent(event);
}

void PropertyBrowserStat::dropEvent(QDropEvent* event) {
    if (!objectRowFor(*event))
        return ExtendedPropertyBrowser::dropEvent(event);
    acceptAsCopy(*event);
    const QList<int> ids = takeDroppedObjects(context(), event->mimeData());
    // A warning may have let the rows be rebuilt.
    if (PropertyRow* row = objectRowFor(*event); row && !ids.isEmpty())
        commitValue(*row, QString::number(ids.first()));
}

} // namespace tessarine::level
