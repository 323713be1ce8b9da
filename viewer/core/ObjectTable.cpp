/*
 * Keeps the ownership of objects apart from finding them by id. `adopt` takes ownership and
 * `place` enters the id. `retire` undoes both but leaves the object alive until `collect`, so that
 * code still running in it can finish.
 */
#include "viewer/core/ObjectTable.h"

#include "viewer/core/GObject.h"

#include <algorithm>

namespace tessarine::viewer {

ObjectTable::ObjectTable() = default;

ObjectTable::~ObjectTable() = default;

void ObjectTable::reset(int size) {
    while (!m_living.empty()) {
        m_living.begin()->second->getRoot().destroy();
        collect();
    }
    collect();
    m_sceneIds = m_size = m_lowestFreeCloneId = size;
}

GObject* ObjectTable::at(int id) const {
    const auto found = m_byId.find(id);
    return found != m_byId.end() ? found->second : nullptr;
}

int ObjectTable::freeCloneId(int after) {
    while (at(m_lowestFreeCloneId))
        ++m_lowestFreeCloneId;
    // The search above `after` leaves the lower bound alone: with 100 to 102 taken and `after` at
    // 105, it starts from 106 while the bound stays at 103. Nothing is reserved until `place`.
    int id = std::max(m_lowestFreeCloneId, after + 1);
    while (at(id))
        ++id;
    return id;
}

void ObjectTable::adopt(std::unique_ptr<GObject> object) {
    const GObject* key = object.get();
    m_living.emplace(key, std::move(object));
}

void ObjectTable::place(GObject& object) {
    if (object.id() < 0)
        return;
    m_byId[object.id()] = &object;
    m_size = std::max(m_size, object.id() + 1);
}

void ObjectTable::retire(GObject& object) {
    // Another object may have been placed on this id since, and its entry must stay.
    if (at(object.id()) == &object) {
        m_byId.erase(object.id());
        if (object.id() >= m_sceneIds)
            m_lowestFreeCloneId = std::min(m_lowestFreeCloneId, object.id());
    }
    if (auto entry = m_living.extract(&object))
        m_retired.push_back(std::move(entry.mapped()));
}

void ObjectTable::collect() {
    // A destructor may destroy further objects.
    while (!m_retired.empty())
        std::exchange(m_retired, {}).clear();
}

} // namespace tessarine::viewer
