#include "project/model/items/ObjectSync.h"

#include <unordered_map>

namespace tessarine::level {
namespace {

using Children = SceneObject::Children;

/// A child of the target, with the position of its counterpart among the source's children that take part.
struct Slot {
    std::unique_ptr<SceneObject> object;
    int sourcePosition = -1;
};

/// Unsynchronised children keep their places. A synchronised one pulls in those that precede it in the source.
Children inSourceOrder(std::vector<Slot> places) {
    Children bySource(places.size());
    for (Slot& place : places) {
        if (place.sourcePosition >= 0)
            bySource[place.sourcePosition] = std::move(place.object);
    }
    Children ordered;
    int next = 0;
    for (Slot& place : places) {
        if (place.object)
            ordered.push_back(std::move(place.object));
        while (next <= place.sourcePosition)
            ordered.push_back(std::move(bySource[next++]));
    }
    return ordered;
}

Children inOwnOrder(std::vector<Slot> places) {
    Children ordered;
    for (Slot& place : places)
        ordered.push_back(std::move(place.object));
    return ordered;
}

std::vector<int> childIds(const SceneObject& object) {
    std::vector<int> ids;
    for (const auto& child : object.childObjects())
        ids.push_back(child->id());
    return ids;
}

bool syncChildren(SceneObject& target, const SceneObject& source, bool full) {
    const std::vector<int> idsBefore = childIds(target);
    std::vector<Slot> places;
    std::unordered_multimap<int, std::size_t> unmatched;
    for (auto& child : target.exchangeChildren({})) {
        unmatched.emplace(child->id(), places.size());
        places.push_back({std::move(child)});
    }

    bool changed = false;
    int position = 0;
    CopyIds sameIds{.keepIds = true};
    for (const auto& sourceChild : source.childObjects()) {
        if (!full && !sourceChild->isSync())
            continue;
        const auto match = unmatched.extract(sourceChild->id());
        Slot& place = match ? places[match.mapped()] : places.emplace_back(Slot{sourceChild->clone(sameIds)});
        place.sourcePosition = position++;
        changed |= syncWith(*place.object, *sourceChild, full);
    }

    std::erase_if(places,
                  [&](const Slot& place) { return place.sourcePosition < 0 && (full || place.object->isSync()); });
    target.exchangeChildren(full ? inOwnOrder(std::move(places)) : inSourceOrder(std::move(places)));
    return changed || childIds(target) != idsBefore;
}

} // namespace

bool syncWith(SceneObject& target, const SceneObject& source, bool full) {
    const bool takesContent = target.kind() != ItemKind::Scene && (full || target.isSync());
    const bool contentChanged = takesContent && target.copyContentFrom(source);
    const bool hasChildren = target.childCount() > 0 || source.childCount() > 0;
    return (hasChildren && syncChildren(target, source, full)) || contentChanged;
}

} // namespace tessarine::level
