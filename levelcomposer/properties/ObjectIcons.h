#pragma once

#include <QIcon>

class QListWidgetItem;

namespace tessarine::level {

class PropertyOwner;

/// The picture of an object type in the system folder's "objecticons", or else one of the shared set.
[[nodiscard]] QIcon typeIcon(const QString& type);
/// The type's icon for a scene object, the item's own icon for anything else.
[[nodiscard]] QIcon itemIcon(const PropertyOwner& item);

/// How lists and choices name an item or a resource: "door (id=12)".
[[nodiscard]] QString nameWithId(const QString& name, int id);
/// A list row with the item's icon, name and id; the id is also its user data.
[[nodiscard]] QListWidgetItem* createObjectItem(const PropertyOwner& item);

} // namespace tessarine::level
