/*
 * Compares two states of a screen's scenes or a scene's shared objects by id, parent, preceding
 * sibling and content. One object can gather the news of several comparisons, and the sets then
 * tell the net result. The parts point to objects they do not own, which have to outlive them.
 */
#include "project/storage/multiuser/CopyNews.h"

namespace tessarine::level {

CopyParts::CopyParts(const Screen& screen) {
    int previousId = kNoId;
    // The exchange yields the id before this one and stores the current one. Scenes 3, 5, 8 give 5
    // the previous id 3; when 3 goes, 5 counts as changed too.
    for (const int id : screen.getSceneIds())
        m_parts[id] = {nullptr, screen.id(), std::exchange(previousId, id)};
}

void CopyParts::addBelow(const SceneObject& parent) {
    int previousId = kNoId;
    for (const auto& child : parent.childObjects()) {
        // An object that is not shared is passed over with all below it, and does not count as the
        // previous sibling of the next.
        if (!child->isSync())
            continue;
        m_parts[child->id()] = {child.get(), parent.id(), std::exchange(previousId, child->id())};
        addBelow(*child);
    }
}

bool CopyParts::hasSame(int id, const CopyParts& other) const {
    const Part mine = m_parts.value(id);
    const Part others = other.m_parts.value(id);
    return mine.parentId == others.parentId && mine.previousId == others.previousId &&
           (!mine.object || !others.object || mine.object->hasContentOf(*others.object));
}

void CopyParts::addNews(const CopyParts& former, CopyNews& news) const {
    for (auto part = m_parts.cbegin(); part != m_parts.cend(); ++part) {
        const int id = part.key();
        if (!former.m_parts.contains(id)) {
            news.added << id;
            // An id that an earlier comparison removed and this one brings back ends up in `added`
            // alone.
            news.removed.remove(id);
        } else if (!hasSame(id, former)) {
            news.changed << id;
        }
    }
    for (auto part = former.m_parts.cbegin(); part != former.m_parts.cend(); ++part) {
        if (m_parts.contains(part.key()))
            continue;
        news.added.remove(part.key());
        news.removed << part.key();
    }
}

bool CopyParts::differsIn(const CopyNews& news, const CopyParts& other) const {
    const auto differs = [&](int id) {
        return m_parts.contains(id) != other.m_parts.contains(id) || !hasSame(id, other);
    };
    return std::ranges::any_of(news.added, differs) || std::ranges::any_of(news.changed, differs) ||
           std::ranges::any_of(news.removed, differs);
}

} // namespace tessarine::level
