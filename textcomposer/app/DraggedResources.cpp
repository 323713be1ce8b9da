/*
 * Reads the resources out of a drag's mime data and logs what it finds, so that callers get a
 * plain list and an empty one stands for any drag without resources.
 */
#include "textcomposer/app/DraggedResources.h"

#include <QDebug>

namespace tessarine::texts {

ResourceDrag loggedResources(const QMimeData* data) {
    const QString marker = dragMarker(data);
    qDebug() << "aContentType:" << marker;
    const std::optional<ResourceDrag> drag = readResourceDrag(data);
    if (!drag) {
        // The project tree's marker is an expected kind, so only other unreadable drags have their
        // formats logged.
        if (marker != kProjectTreeDragMarker)
            qDebug() << "WTF?" << data->formats();
        return {};
    }
    qDebug() << "projectDir:" << drag->projectFolder << "aCountStr:" << drag->resources.size();
    for (const DraggedResource& resource : drag->resources) {
        qDebug() << "aBasename:" << resource.baseName << "aBaseDir:" << resource.dir << "aId:" << resource.name
                 << "aIID:" << resource.id << "aResType:" << static_cast<int>(resource.type);
    }
    return *drag;
}

} // namespace tessarine::texts
