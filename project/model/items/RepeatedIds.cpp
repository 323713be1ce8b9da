/*
 * Finds items that share an id since a merge and gives them new ones, while links go on leading to
 * what they meant. `noteLinks` stores beside a link the birthmark of its target, as long as that
 * is clear. The constructor only plans: it finds the ids in question, gives numbers to the scenes
 * and objects that must change, then to the links that lead to them. `renumber` turns the numbers
 * into ids, rewrites the links and then the items. The plan is held by object pointer, so the tree
 * must not change between construction and `renumber`.
 */
#include "project/model/items/RepeatedIds.h"

#include "project/model/ProjectDocument.h"
#include "project/model/ValueCodec.h"
#include "project/model/items/Originals.h"
#include "project/model/scans/ReferenceRemap.h"
#include "project/model/scans/ReferenceScans.h"

#include <algorithm>
#include <functional>

namespace tessarine::level {
namespace {

/// In place of a number, for a link that keeps its id.
constexpr int kStays = -1;

bool areOnOneScreen(const Scene& one, const Scene& other) {
    return std::ranges::any_of(one.getParentScreens(),
                               [&](Screen* screen) { return other.getParentScreens().contains(screen); });
}

/// The one with the id that is meant in `object`, if the nearest place with any has only one: the object itself, each
/// that holds it, the scenes on its screens, or the layout.
const SceneObject* nearestOf(int id, const SceneObject& object, const QVector<SceneObject*>& holders) {
    // The places run from the narrowest to the widest, and the first one with a match decides.
    // With two matches the answer is null, as a wider place could not tell them apart either. The
    // link then keeps its id.
    std::vector<std::function<bool(const SceneObject&)>> places;
    for (const SceneObject* place = &object; place; place = place->parentObject())
        places.emplace_back(
            [place](const SceneObject& holder) { return &holder == place || place->isAncestorOf(holder); });
    places.emplace_back([scene = object.holdingScene()](const SceneObject& holder) {
        return areOnOneScreen(*scene, *holder.holdingScene());
    });
    places.emplace_back([](const SceneObject&) { return true; });
    for (const auto& isNear : places) {
        QVector<SceneObject*> near;
        std::ranges::copy_if(holders, std::back_inserter(near),
                             [&](const SceneObject* holder) { return holder->id() == id && isNear(*holder); });
        if (!near.isEmpty())
            return near.size() == 1 ? near.first() : nullptr;
    }
    return nullptr;
}

/// The ids that are taken, or do not stand for one object everywhere, or for one that has another elsewhere.
QSet<int> ambiguousIds(const ProjectDocument::Layouts& layouts, const QSet<int>& taken) {
    QSet<int> ambiguous;
    const auto firstOf = [](auto& values, const auto& key, const auto& value) {
        const auto known = values.constFind(key);
        return known == values.constEnd() ? *values.insert(key, value) : *known;
    };
    QHash<int, quint64> birthmarks;
    QHash<quint64, int> ids;
    for (const auto& layout : layouts) {
        QSet<quint64> met;
        for (const SceneObject* object : layout->allObjects()) {
            const int id = object->id();
            const quint64 birthmark = object->birthmark();
            const int firstId = firstOf(ids, birthmark, id);
            // A scene just leaves its birthmark's id for the link check below. The constructor
            // judges the ids of scenes itself.
            if (!object->parentObject())
                continue;
            // If birthmark 7 has id 12 in one layout and 15 in another, both 12 and 15 go in. If
            // birthmarks 7 and 9 both have id 12, 12 goes in. `met` starts empty for each layout,
            // so a birthmark counts as doubled only within one.
            if (firstId != id || firstOf(birthmarks, id, birthmark) != birthmark || taken.contains(id) ||
                met.contains(birthmark))
                ambiguous << id << firstId;
            met << birthmark;
        }
    }
    // Another clone may have given an object its new id before this one's link to it came.
    for (const auto& layout : layouts) {
        for (const SceneObject* object : layout->allObjects()) {
            const LinkedBirthmarks& linked = object->linkedBirthmarks();
            for (auto link = linked.cbegin(); link != linked.cend(); ++link) {
                for (const quint64 birthmark : *link) {
                    // Say a link to 12 was noted for birthmark 7, and that object now has id 15:
                    // then 15 goes in, which makes the object a candidate when links are resolved.
                    // A birthmark that nothing has falls back on the link's own id and adds
                    // nothing.
                    if (const int id = ids.value(birthmark, link.key()); id != link.key())
                        ambiguous << id;
                }
            }
        }
    }
    return ambiguous;
}

/// Of these ids, those by which saved games know an object, and the birthmark of the first such one. They also know by
/// its id what such an object has acted on, what lies in that, and what these have acted on in turn.
QHash<int, quint64> idsInSavedGames(const ProjectDocument::Layouts& layouts, const QSet<int>& ids) {
    QMultiHash<quint64, SceneObject*> objects;
    QVector<SceneObject*> known;
    for (const auto& layout : layouts) {
        for (SceneObject* object : layout->allObjects()) {
            objects.insert(object->birthmark(), object);
            if (object->isInSavedGames())
                known << object;
        }
    }
    QHash<int, quint64> saved;
    // `known` grows inside the loop, so it is walked by index. `object` refers to the scene
    // object, not to a slot of the vector, and so outlasts that growth.
    for (int next = 0; next < known.size(); ++next) {
        const SceneObject& object = *known[next];
        if (ids.contains(object.id()) && !saved.contains(object.id()))
            saved.insert(object.id(), object.birthmark());
        QList<int> links;
        getObjectIds(object, links, {.withChildren = false});
        // A copy, since `take` uses up the notes from link to link.
        LinkedBirthmarks birthmarks = object.linkedBirthmarks();
        for (const int id : std::as_const(links)) {
            // What is older than birthmarks has its id instead.
            const quint64 birthmark = birthmarks.take(id);
            const quint64 linked = birthmark == 0 ? static_cast<quint64>(id) : birthmark;
            for (SceneObject* each : objects.values(linked))
                each->collectObjects(known);
            // A birthmark is followed once. Without this, two objects that link to each other
            // would be appended again and again, and the loop would not end.
            objects.remove(linked);
        }
    }
    return saved;
}

} // namespace

void noteLinks(const ProjectDocument& document, const QList<Scene*>& scenes) {
    std::vector<std::pair<SceneObject*, QList<int>>> links;
    QHash<int, QSet<quint64>> birthmarks;
    for (Scene* scene : scenes) {
        QVector<SceneObject*> objects;
        scene->collectObjects(objects);
        for (SceneObject* object : std::as_const(objects)) {
            QList<int>& ids = links.emplace_back(object, QList<int>()).second;
            getObjectIds(*object, ids, {.withChildren = false});
            // Creates an empty entry, so that the next pass gathers birthmarks just for the ids
            // that some link uses.
            for (const int id : std::as_const(ids))
                birthmarks[id];
        }
    }
    for (const auto& layout : document.layouts()) {
        for (const SceneObject* object : layout->allObjects()) {
            if (const auto linked = birthmarks.find(object->id()); linked != birthmarks.end())
                *linked << object->birthmark();
        }
    }
    for (const auto& [object, ids] : links) {
        LinkedBirthmarks known = object->linkedBirthmarks();
        LinkedBirthmarks linked;
        for (const int id : ids) {
            const QSet<quint64>& holders = birthmarks[id];
            if (holders.isEmpty())
                continue;
            const quint64 birthmark = known.take(id);
            // An earlier note wins over the present state, in which the id may have become
            // unclear. Without one, and with two birthmarks for the id, 0 is stored: it means
            // unknown, and keeps the notes of later links with the same id in step.
            linked[id] << (birthmark == 0 && holders.size() == 1 ? *holders.begin() : birthmark);
        }
        object->setLinkedBirthmarks(linked);
    }
}

RepeatedIds::RepeatedIds(ProjectDocument& document) : m_document(document) {
    const ProjectDocument::Layouts& layouts = document.layouts();
    QSet<int> screenIds;
    for (const auto& layout : layouts) {
        for (const int id : layout->getScreenIds())
            screenIds << id;
    }
    // The ids that an object must give up, unless saved games know it by them. Scenes and the
    // objects already passed are added further down.
    QSet<int> taken = screenIds;
    for (const ProjectFolder* folder : document.folderTree().folders())
        taken << folder->id();
    QSet<int> repeated;
    for (const auto& layout : layouts) {
        for (const int id : layout->getSceneIds()) {
            taken << id;
            if (screenIds.contains(id))
                repeated << id;
        }
    }
    repeated += ambiguousIds(layouts, taken);
    if (repeated.isEmpty())
        return;

    // Screens keep their ids in any case, so saved games have no say over those.
    const QHash<int, quint64> saved = idsInSavedGames(layouts, repeated - screenIds);
    std::map<int, int> sceneNumbers;
    for (const auto& layout : layouts) {
        for (Scene* scene : layout->getScenes()) {
            // A former scene id has one number in all layouts, so copies of a scene stay alike.
            // With scene 5 in two layouts, the first gets number 0 and `add` raises `m_count` to
            // 1; for the second, `try_emplace` finds 0 again.
            if (screenIds.contains(scene->id()) || saved.value(scene->id(), scene->birthmark()) != scene->birthmark())
                add(*layout, *scene, sceneNumbers.try_emplace(scene->id(), m_count).first->second);
        }
    }
    QVector<SceneObject*> originals;
    QHash<quint64, const SceneObject*> met;
    Holders holdersIn;
    for (const auto& layout : layouts) {
        QVector<SceneObject*>& holders = holdersIn[layout.get()];
        holders = layout->allObjects();
        holders.erase(std::remove_if(holders.begin(), holders.end(),
                                     [&](const SceneObject* object) { return !repeated.contains(object->id()); }),
                      holders.end());
        const Originals known(originals, holders);
        for (SceneObject* object : std::as_const(holders)) {
            if (!object->parentObject())
                continue;
            if (const SceneObject* original = known.originalOf(*object)) {
                // A copy follows its original: it gets the same number, or, if the original keeps
                // 12 while the copy has 15, a new number that `m_knownIds` ties to 12. If the
                // original stays and the ids agree, nothing is to be done.
                if (const auto number = m_numbers.find(original); number != m_numbers.end()) {
                    add(*layout, *object, number->second);
                } else if (object->id() != original->id()) {
                    // A clone without this layout has given it another.
                    m_knownIds[m_count] = original->id();
                    add(*layout, *object, m_count);
                }
                continue;
            }
            originals << object;
            // The birthmark was met before, yet no original was found, so this becomes an object
            // of its own. The number noted is the one that `add` gets below, since `m_count` does
            // not change in between.
            if (met.contains(object->birthmark()))
                m_doubles << m_count;
            const auto keeper = saved.constFind(object->id());
            // If saved games have no claim, the first to come keeps the id. Otherwise the
            // birthmark decides: with 12 known for birthmark 9, an object with birthmark 7 must
            // change even if it comes first.
            const bool isTaken = keeper == saved.cend() ? taken.contains(object->id()) : *keeper != object->birthmark();
            if (isTaken || met.contains(object->birthmark()))
                add(*layout, *object, m_count);
            taken << object->id();
            met.insert(object->birthmark(), met.value(object->birthmark(), object));
        }
    }

    addLinks(met, holdersIn);
}

void RepeatedIds::addLinks(const QHash<quint64, const SceneObject*>& known, const Holders& holders) {
    const ProjectDocument::Layouts& layouts = m_document.layouts();
    QHash<quint64, const SceneObject*> scenes;
    // There is a first layout, since without any no id could have been repeated.
    for (const Scene* scene : layouts.front()->getScenes())
        scenes.insert(scene->birthmark(), scene);
    for (const auto& layout : layouts) {
        const QVector<SceneObject*> objects = layout->allObjects();
        const Originals shared(layouts.front()->allObjects(), objects);
        for (const SceneObject* object : objects) {
            // What all layouts share means the same in each, whatever one has for itself.
            const SceneObject* original = object->isLocal() ? nullptr : shared.originalOf(*object);
            if (layout != layouts.front() && original) {
                m_links[object] = m_links[original];
                continue;
            }
            QList<int> ids;
            getObjectIds(*object, ids, {.withChildren = false});
            LinkedBirthmarks birthmarks = object->linkedBirthmarks();
            for (const int id : std::as_const(ids)) {
                const quint64 birthmark = birthmarks.take(id);
                const SceneObject* linked = known.value(birthmark);
                if (!linked)
                    linked = scenes.value(birthmark);
                // The noted target comes first, and nearness is the last resort. The holders have
                // just the ids in question, so a link to some other id finds none and stays as it
                // is.
                addLink(*object, id, linked ? linked : nearestOf(id, *object, holders.at(layout.get())));
            }
        }
    }
}

void RepeatedIds::add(Layout& layout, SceneObject& object, int number) {
    m_items.push_back({&layout, &object, number});
    m_numbers[&object] = number;
    m_count = std::max(m_count, number + 1);
    // This is the former id. `renumber` exchanges it if the scene itself gets another.
    m_sceneIds << object.holdingScene()->id();
}

void RepeatedIds::addLink(const SceneObject& object, int id, const SceneObject* linked) {
    const auto number = m_numbers.find(linked);
    // A link that stays gets an entry too. `renumber` uses up one entry per link, so a gap would
    // shift the targets of the links behind it.
    QList<int>& numbers = m_links[&object][id];
    if (number == m_numbers.end() && (!linked || linked->id() == id)) {
        numbers << kStays;
        return;
    }
    // The target keeps its id, but the link names another: for a link to 12 whose object has 15, a
    // new number is tied to 15.
    if (number == m_numbers.end())
        m_knownIds[m_count] = linked->id();
    numbers << (number == m_numbers.end() ? m_count++ : number->second);
    m_sceneIds << object.holdingScene()->id();
}

bool RepeatedIds::renumber() {
    std::vector<int> newIds;
    // The ids are gathered before anything is rewritten, so running out of them leaves links and
    // items as they were.
    for (int number = 0; number < m_count; ++number) {
        const auto known = m_knownIds.find(number);
        newIds.push_back(known == m_knownIds.end() ? m_document.context().createID() : known->second);
        if (newIds.back() == kNoId)
            return false;
    }
    for (const auto& layout : m_document.layouts()) {
        for (SceneObject* object : layout->allObjects()) {
            QMap<int, QList<int>>& links = m_links[object];
            const auto newIdOf = [&](int id) {
                // Entries are used in the order of the visit, so `updateLinks` must go through the
                // links as `getObjectIds` did.
                const int number = links[id].isEmpty() ? kStays : links[id].takeFirst();
                return number == kStays ? id : newIds[number];
            };
            if (links.isEmpty() || !updateLinks(*object, newIdOf))
                continue;
            object->holdingScene()->flagChanged();
            // The next save notes them anew, since each id then stands for one object.
            object->setLinkedBirthmarks({});
        }
    }
    for (const Item& item : m_items) {
        const int formerId = item.object->id();
        item.layout->renumber(*item.object, newIds[item.number]);
        // The birthmark is made from the new id, so this has to follow the renumbering.
        if (m_doubles.contains(item.number))
            item.object->setBirthmark(m_document.context().birthmarkFor(item.object->id()));
        // Of two copies of a scene, the first exchanges the entry. The second finds the former id
        // gone, which does no harm, as both have the same new id.
        if (item.object->kind() == ItemKind::Scene && m_sceneIds.remove(formerId))
            m_sceneIds << item.object->id();
    }
    return m_count > 0;
}

} // namespace tessarine::level
