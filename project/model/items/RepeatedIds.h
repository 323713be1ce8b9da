#pragma once

#include "project/model/items/Layout.h"

#include <map>

namespace tessarine::level {

class ProjectDocument;

/// Notes in the objects of these scenes which others their links mean. Since a merge, an id may not tell.
void noteLinks(const ProjectDocument& document, const QList<Scene*>& scenes);

/// The scenes and objects that have another item's id since a merge. The game has only one item for each.
class RepeatedIds {
public:
    /// Screens keep their ids, then what saved games know by them, then scenes and folders, and of the objects the one
    /// that the first layout has first.
    explicit RepeatedIds(ProjectDocument& document);

    /// Those in which something has to change, be it only a reference.
    [[nodiscard]] const QSet<int>& sceneIds() const { return m_sceneIds; }
    /// Gives each item an id of its own, the same in every layout, and marks the scenes. False when nothing has
    /// changed, also since no ids can be had.
    bool renumber();

private:
    struct Item {
        Layout* layout = nullptr;
        SceneObject* object = nullptr;
        /// Stands for its new id.
        int number = 0;
    };
    /// What has one of the ids in question, by layout.
    using Holders = std::map<const Layout*, QVector<SceneObject*>>;

    void add(Layout& layout, SceneObject& object, int number);
    /// A link leads to the object that it meant when it was written, as far as that is known, else to the nearest.
    void addLinks(const QHash<quint64, const SceneObject*>& known, const Holders& holders);
    void addLink(const SceneObject& object, int id, const SceneObject* linked);

    ProjectDocument& m_document;
    std::vector<Item> m_items;
    std::unordered_map<const SceneObject*, int> m_numbers;
    /// What ids mean in each object, by their numbers: one for each link, in their order.
    std::unordered_map<const SceneObject*, QMap<int, QList<int>>> m_links;
    int m_count = 0;
    /// The ids that the first layout has already, by their numbers.
    std::map<int, int> m_knownIds;
    /// The numbers of those that will be objects of their own: two clones have moved one to different places.
    QSet<int> m_doubles;
    QSet<int> m_sceneIds;
};

} // namespace tessarine::level
