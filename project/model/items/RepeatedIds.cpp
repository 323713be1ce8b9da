#include "project/model/items/RepeatedIds.h"

#include "project/model/ProjectDocument.h"
#include "project/model/ValueCodec.h"
#include "project/model/scans/ReferenceRemap.h"
#include "project/model/scans/ReferenceScans.h"

#include <algorithm>
#include <functional>
#include <map>
#include <span>

namespace tessarine::level {
namespace {

/// A layout's own object may have been made in another clone than the one that all share.
bool mayBeSame(const SceneObject& one, const SceneObject& other) {
    return one.kind() == other.kind() && (one.getName() == other.getName() || one.isLocal() == other.isLocal());
}

/// Higher where more speaks for it that two objects with one id are the same.
std::tuple<bool, bool, int, bool, int> likeness(const SceneObject& one, const SceneObject& other) {
    const SceneObject* parent = one.parentObject();
    const SceneObject* otherParent = other.parentObject();
    const bool haveParents = parent && otherParent;
    const int own = one.likenessTo(other);
    return {own > 0, haveParents && parent->id() == otherParent->id(), own, one.isLocal() == other.isLocal(),
            haveParents ? parent->likenessTo(*otherParent) : 0};
}

bool areOnOneScreen(const Scene& one, const Scene& other) {
    return std::ranges::any_of(one.getParentScreens(),
                               [&](Screen* screen) { return other.getParentScreens().contains(screen); });
}

using ObjectWithId = std::pair<int, SceneObject*>;

std::vector<ObjectWithId> sortedById(const QVector<SceneObject*>& objects) {
    std::vector<ObjectWithId> sorted;
    for (SceneObject* object : objects)
        sorted.emplace_back(object->id(), object);
    std::ranges::stable_sort(sorted, {}, &ObjectWithId::first);
    return sorted;
}

std::span<const ObjectWithId> withId(int id, const std::vector<ObjectWithId>& sorted) {
    return {std::ranges::lower_bound(sorted, id, {}, &ObjectWithId::first),
            std::ranges::upper_bound(sorted, id, {}, &ObjectWithId::first)};
}

/// The one with the id that is meant in `root`, if the nearest place with any has only one: what lies below it, the
/// scenes on its screens, or the layout.
const SceneObject* nearestOf(int id, const SceneObject& root, const QVector<SceneObject*>& holders) {
    const Scene& scene = *root.holdingScene();
    const std::function<bool(const SceneObject&)> places[] = {
        [&](const SceneObject& holder) { return &holder == &root || root.isAncestorOf(holder); },
        [&](const SceneObject& holder) { return areOnOneScreen(scene, *holder.holdingScene()); },
        [](const SceneObject&) { return true; },
    };
    for (const auto& isNear : places) {
        QVector<SceneObject*> near;
        std::ranges::copy_if(holders, std::back_inserter(near),
                             [&](const SceneObject* holder) { return holder->id() == id && isNear(*holder); });
        if (!near.isEmpty())
            return near.size() == 1 ? near.first() : nullptr;
    }
    return nullptr;
}

} // namespace

void Originals::match(const QVector<SceneObject*>& originals, const QVector<SceneObject*>& copies) {
    struct Pair {
        std::tuple<bool, bool, int, bool, int> likeness;
        const SceneObject* original = nullptr;
        SceneObject* copy = nullptr;
    };
    const std::vector<ObjectWithId> sortedOriginals = sortedById(originals);
    const std::vector<ObjectWithId> sortedCopies = sortedById(copies);
    m_originals.reserve(m_originals.size() + copies.size());
    m_copies.reserve(m_copies.size() + copies.size());
    std::vector<Pair> pairs;
    for (std::size_t next = 0; next < sortedOriginals.size();) {
        const int id = sortedOriginals[next].first;
        const auto sameOriginals = withId(id, sortedOriginals);
        const auto sameCopies = withId(id, sortedCopies);
        next += sameOriginals.size();
        const bool isRepeated = sameOriginals.size() > 1 || sameCopies.size() > 1;
        pairs.clear();
        for (const auto& [originalId, original] : sameOriginals) {
            for (const auto& [copyId, copy] : sameCopies) {
                if (mayBeSame(*original, *copy))
                    pairs.push_back(
                        {isRepeated ? likeness(*original, *copy) : decltype(Pair::likeness)(), original, copy});
            }
        }
        std::ranges::stable_sort(pairs, std::greater(), &Pair::likeness);
        for (const Pair& pair : pairs)
            add(*pair.original, *pair.copy);
    }
}

void Originals::add(const SceneObject& original, SceneObject& copy) {
    if (!m_copies.contains(&original) && m_originals.try_emplace(&copy, &original).second)
        m_copies[&original] = &copy;
}

const SceneObject* Originals::originalOf(const SceneObject& copy) const {
    const auto found = m_originals.find(&copy);
    return found == m_originals.end() ? nullptr : found->second;
}

SceneObject* Originals::copyOf(const SceneObject& original) const {
    const auto found = m_copies.find(&original);
    return found == m_copies.end() ? nullptr : found->second;
}

RepeatedIds::RepeatedIds(ProjectDocument& document) : m_document(document) {
    const ProjectDocument::Layouts& layouts = document.layouts();
    QSet<int> screenIds;
    for (const auto& layout : layouts) {
        for (const int id : layout->getScreenIds())
            screenIds << id;
    }
    QSet<int> taken = screenIds;
    for (const ProjectFolder* folder : document.folderTree().folders())
        taken << folder->id();
    QSet<int> repeated;
    std::map<int, int> sceneNumbers;
    for (const auto& layout : layouts) {
        for (Scene* scene : layout->getScenes()) {
            taken << scene->id();
            if (!screenIds.contains(scene->id()))
                continue;
            repeated << scene->id();
            add(*layout, *scene, sceneNumbers.try_emplace(scene->id(), m_count).first->second);
        }
    }
    for (const auto& layout : layouts) {
        QSet<int> met = taken;
        for (const SceneObject* object : layout->allObjects()) {
            if (object->parentObject() && met.contains(object->id()))
                repeated << object->id();
            met << object->id();
        }
    }

    if (repeated.isEmpty())
        return;

    QVector<SceneObject*> originals;
    for (const auto& layout : layouts) {
        QVector<SceneObject*> holders = layout->allObjects();
        holders.erase(std::remove_if(holders.begin(), holders.end(),
                                     [&](const SceneObject* object) { return !repeated.contains(object->id()); }),
                      holders.end());
        const Originals known(originals, holders);
        for (SceneObject* object : std::as_const(holders)) {
            if (!object->parentObject())
                continue;
            if (const SceneObject* original = known.originalOf(*object)) {
                if (const auto number = m_numbers.find(original); number != m_numbers.end())
                    add(*layout, *object, number->second);
                continue;
            }
            originals << object;
            if (taken.contains(object->id()))
                add(*layout, *object, m_count);
            taken << object->id();
        }
        for (Scene* scene : layout->getScenes())
            addLinks(*scene, holders);
    }
    // Beside another with its id, an object and its parts still mean themselves.
    for (const Item& item : m_items) {
        QVector<SceneObject*> parts;
        item.object->collectObjects(parts);
        addLinks(*item.object, parts);
    }
}

void RepeatedIds::add(Layout& layout, SceneObject& object, int number) {
    m_items.push_back({&layout, &object, number});
    m_numbers[&object] = number;
    m_count = std::max(m_count, number + 1);
    m_sceneIds << object.holdingScene()->id();
}

void RepeatedIds::addLinks(SceneObject& root, const QVector<SceneObject*>& holders) {
    QList<int> ids;
    getObjectIds(root, ids);
    Links links{&root, {}};
    for (const int id : QSet<int>(ids.begin(), ids.end())) {
        if (const auto number = m_numbers.find(nearestOf(id, root, holders)); number != m_numbers.end())
            links.numbers[id] = number->second;
    }
    if (links.numbers.isEmpty())
        return;
    m_links.push_back(links);
    m_sceneIds << root.holdingScene()->id();
}

bool RepeatedIds::renumber() {
    std::vector<int> newIds;
    for (int number = 0; number < m_count; ++number) {
        newIds.push_back(m_document.context().createID());
        if (newIds.back() == kNoId)
            return false;
    }
    for (const Links& links : m_links) {
        IdMap ids;
        for (auto link = links.numbers.cbegin(); link != links.numbers.cend(); ++link)
            ids[link.key()] = newIds[*link];
        if (updateObjectIdProps(*links.root, ids))
            links.root->holdingScene()->flagChanged();
    }
    for (const Item& item : m_items) {
        const int formerId = item.object->id();
        item.layout->renumber(*item.object, newIds[item.number]);
        if (item.object->kind() == ItemKind::Scene && m_sceneIds.remove(formerId))
            m_sceneIds << item.object->id();
    }
    return !m_items.empty();
}

} // namespace tessarine::level
