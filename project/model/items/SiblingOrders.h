#pragma once

#include "project/model/items/SceneObject.h"

#include <map>

namespace tessarine::level {

/// The orders in which a layout has had the children of its objects, one for each order that the synchronised ones have
/// had among them. What an undo brings back so returns to its place among those that only this layout has.
class SiblingOrders {
public:
    /// Of the object and all below it.
    void remember(const SceneObject& parent);
    /// Gives the children the order that they had with these synchronised ones. Any that have come since stay behind
    /// those that they follow now.
    void restore(int parentId, const std::vector<int>& synchronisedIds, SceneObject::Children& children) const;

private:
    std::map<std::pair<int, std::vector<int>>, std::vector<int>> m_orders;
};

} // namespace tessarine::level
