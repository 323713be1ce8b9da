#pragma once

#include "project/storage/StorageContext.h"

namespace tessarine::level {

/// For the user, the items of an opened project that had their ids in common. Empty when there were none.
[[nodiscard]] inline QString duplicateIdsText(const StoredProject& project) {
    QString list;
    for (auto layout = project.duplicateIds.cbegin(); layout != project.duplicateIds.cend(); ++layout) {
        list += "Layout: " + layout.key() + '\n';
        for (const NamedId& item : *layout)
            list += QString("Name: %1 , ID: %2\n").arg(item.name, QString::number(item.id));
    }
    return list;
}

} // namespace tessarine::level
