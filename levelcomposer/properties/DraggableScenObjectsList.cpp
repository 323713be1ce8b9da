/*
 * Lists the objects of one scene and packs the selected ones into a drag, as their ids and the
 * project folder. While the list is hidden, setScene only remembers the owner; showEvent makes up
 * for that by refilling before the list appears.
 */
#include "levelcomposer/properties/DraggableScenObjectsList.h"

#include "common/formats/drag/DragPayload.h"
#include "levelcomposer/properties/ObjectIcons.h"
#include "levelcomposer/properties/PanelHost.h"
#include "project/model/items/Scene.h"

#include <QMimeData>

namespace tessarine::level {

DraggableScenObjectsList::DraggableScenObjectsList(const PanelHost& host, QWidget* parent)
    : QListWidget(parent), m_host(host) {
    setObjectName("draggableListWidget");
    setDragDropMode(DragOnly);
    setSelectionMode(ExtendedSelection);
    setUniformItemSizes(true);
}

void DraggableScenObjectsList::setScene(PropertyOwner* owner) {
    m_owner = owner;
    // Its dock is closed most of the time, and a large scene should not slow down every click then.
    if (isVisible())
        refill();
}

void DraggableScenObjectsList::showEvent(QShowEvent* event) {
    refill();
    QListWidget::showEvent(event);
}

void DraggableScenObjectsList::refill() {
    clear();
    QVector<SceneObject*> objects;
    // The owner is held weakly: one destroyed since setScene reads as null and leaves the list
    // empty.
    if (const Scene* scene = m_owner ? m_owner->holdingScene() : nullptr)
        scene->collectChildren(objects, false);
    for (const SceneObject* object : objects)
        addItem(createObjectItem(*object));
}

QMimeData* DraggableScenObjectsList::mimeData(QList<QListWidgetItem*> items) const {
    QList<int> ids;
    for (const QListWidgetItem* item : items)
        ids << item->data(Qt::UserRole).toInt();
    // Qt takes ownership of the returned data, hence the release. The folder lets the drop refuse
    // ids of another project.
    return dragMimeData(encodeDrag(ObjectsDrag{m_host.projectFolder(), ids})).release();
}

} // namespace tessarine::level
