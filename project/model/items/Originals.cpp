/*
 * Pairs the objects of two layouts by birthmark and keeps the pairs in two maps, one for each
 * direction. Matching runs in two rounds, so that a twin in the same place is preferred to one
 * that has moved. The first pair to claim an object keeps it, which is why the order of the calls
 * to add decides the outcome.
 */
#include "project/model/items/Originals.h"

#include <algorithm>

namespace tessarine::level {
namespace {

/// Goes all the way up, since what has moved may still lie in its former place too, with all that it holds.
bool isInSamePlace(const SceneObject& original, const SceneObject& copy) {
    const SceneObject* parent = original.parentObject();
    const SceneObject* copyParent = copy.parentObject();
    // Compares the ids of the ancestors, not of the objects themselves. It ends as soon as either
    // side has no parent, so an object without one counts as being in the same place.
    return !parent || !copyParent || (parent->id() == copyParent->id() && isInSamePlace(*parent, *copyParent));
}

} // namespace

void Originals::match(const QVector<SceneObject*>& originals, const QVector<SceneObject*>& copies) {
    std::vector<std::pair<quint64, SceneObject*>> byBirthmark;
    for (SceneObject* copy : copies)
        byBirthmark.emplace_back(copy->birthmark(), copy);
    const auto birthmarkOf = &std::pair<quint64, SceneObject*>::first;
    // Sorting allows a binary search for each original, and being stable it leaves copies with
    // equal birthmarks in the order given.
    std::ranges::stable_sort(byBirthmark, {}, birthmarkOf);
    m_originals.reserve(m_originals.size() + copies.size());
    m_copies.reserve(m_copies.size() + copies.size());
    std::vector<std::pair<const SceneObject*, SceneObject*>> moved;
    for (const SceneObject* original : originals) {
        auto next = std::ranges::lower_bound(byBirthmark, original->birthmark(), {}, birthmarkOf);
        for (; next != byBirthmark.end() && next->first == original->birthmark(); ++next) {
            SceneObject* copy = next->second;
            if (!copy->isTwinOf(*original))
                continue;
            if (isInSamePlace(*original, *copy))
                add(*original, *copy);
            else
                moved.emplace_back(original, copy);
        }
    }
    // Since a merge or a cut-short move, one that has moved can lie in two places.
    for (const auto& [original, copy] : moved)
        add(*original, *copy);
}

void Originals::add(const SceneObject& original, SceneObject& copy) {
    // Both sides must be free, and the original is checked before anything is inserted, so the
    // maps remain exact inverses of each other.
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

} // namespace tessarine::level
