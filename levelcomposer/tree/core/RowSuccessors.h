#pragma once

#include "project/model/items/SceneObject.h"

#include <QMultiHash>
#include <QSet>

namespace tessarine::level {

/// What the rows below an item show once that has been re-read: as a rule the item with the same id. Since a merge
/// several objects may have one id, and then a colleague's program gives some of them another.
class RowSuccessors {
public:
    /// `items` are those that the parent has now. The rows of `formerIds`, and the items in `rowless`, need each other.
    RowSuccessors(const QList<PropertyOwner*>& items, const QSet<PropertyOwner*>& rowless, const QSet<int>& formerIds);

    /// Null when the item has gone. `former` may be null, and `previousId` is the id in the row above.
    [[nodiscard]] PropertyOwner* take(ItemKind kind, int id, const PropertyOwner* former, int previousId);

private:
    [[nodiscard]] PropertyOwner* likestOf(ItemKind kind, int id, const SceneObject* former) const;
    [[nodiscard]] PropertyOwner* renumbered(const SceneObject& former, int previousId,
                                            const PropertyOwner& namesake) const;

    const QList<PropertyOwner*>& m_items;
    QMultiHash<std::pair<int, int>, PropertyOwner*> m_byId;
    /// The places of the objects whose ids no row has had.
    QList<int> m_newcomers;
};

} // namespace tessarine::level
