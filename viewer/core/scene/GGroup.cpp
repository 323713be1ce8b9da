/*
 * Gathers objects, each once, and lets a caller pick one of them by its own test.
 */
#include "viewer/core/scene/GGroup.h"

#include "viewer/core/Engine.h"

#include <algorithm>

namespace tessarine::viewer {

void GGroup::add(GObject& member) {
    std::erase(m_members, nullptr);
    if (std::ranges::find(m_members, &member, &Handle<GObject>::get) == m_members.end())
        m_members.emplace_back(&member);
}

GObject* GGroup::pick(bool (*accepts)(GObject&)) const {
    GObject* first = nullptr;
    for (GObject* member : m_members) {
        if (!member || !accepts(*member))
            continue;
        if (member->getRoot().id() == engine().navigation.currentScreenId)
            return member;
        // Only a fallback: the search goes on, since a later member may lie on the current screen.
        if (!first)
            first = member;
    }
    return first;
}

} // namespace tessarine::viewer
