#pragma once

#include "project/model/items/Layout.h"

#include <memory_resource>

namespace tessarine::level {

/// Tells which object of one layout is which of another.
///
/// Twins are what the layouts have of one object. They share its birthmark, whatever their ids and values are.
/// Where a layout follows another, the other's twin is the original, and its own is the copy.
/// The first layout is the first in the project's list. It leads: in the end, all others follow it.
class Originals {
public:
    Originals(const QVector<SceneObject*>& originals, const QVector<SceneObject*>& copies) { match(originals, copies); }

    /// Adds to what is known.
    void match(const QVector<SceneObject*>& originals, const QVector<SceneObject*>& copies);
    /// For a copy that has just been made. Changes nothing of what is known.
    void add(const SceneObject& original, SceneObject& copy);
    /// Null for what the other layout lacks.
    [[nodiscard]] const SceneObject* originalOf(const SceneObject& copy) const;
    [[nodiscard]] SceneObject* copyOf(const SceneObject& original) const;

private:
    std::pmr::monotonic_buffer_resource m_memory;
    std::pmr::unordered_map<const SceneObject*, const SceneObject*> m_originals{&m_memory};
    std::pmr::unordered_map<const SceneObject*, SceneObject*> m_copies{&m_memory};
};

} // namespace tessarine::level
