/*
 * Keeps the full order of an object's children under the object's id and the ids of its
 * synchronised children in their order, and later sorts a rebuilt child list back into it.
 * `remember` descends through the whole subtree, while `restore` handles the children of one
 * parent and leaves them alone when that pair was not recorded.
 */
#include "project/model/items/SiblingOrders.h"

#include <algorithm>

namespace tessarine::level {

void SiblingOrders::remember(const SceneObject& parent) {
    std::vector<int> all;
    std::vector<int> synchronised;
    for (const auto& child : parent.childObjects()) {
        all.push_back(child->id());
        if (child->isSync())
            synchronised.push_back(child->id());
        remember(*child);
    }
    // Without any of the layout's own, the others tell the order.
    if (all.size() != synchronised.size())
        m_orders[{parent.id(), std::move(synchronised)}] = std::move(all);
}

void SiblingOrders::restore(int parentId, const std::vector<int>& synchronisedIds,
                            SceneObject::Children& children) const {
    const auto known = m_orders.find({parentId, synchronisedIds});
    if (known == m_orders.end())
        return;
    const std::vector<int>& ids = known->second;
    // A newcomer shares the place of the child before it.
    std::vector<std::pair<std::ptrdiff_t, std::unique_ptr<SceneObject>>> placed;
    // Newcomers ahead of any known child keep -1 and stay in front. With known ids 4, 7, 9 and
    // children 9, 20, 4 the places are 2, 2, 0, which gives 4, 9, 20.
    std::ptrdiff_t place = -1;
    for (auto& child : children) {
        if (const auto former = std::ranges::find(ids, child->id()); former != ids.end())
            place = former - ids.begin();
        placed.emplace_back(place, std::move(child));
    }
    std::ranges::stable_sort(placed, {}, [](const auto& entry) { return entry.first; });
    for (std::size_t i = 0; i < placed.size(); ++i)
        children[i] = std::move(placed[i].second);
}

} // namespace tessarine::level
