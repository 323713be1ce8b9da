/*
 * Records what deleting some rows would take away, as a flat list of parts with each parent before
 * its children. The constructor first gathers the screens that go, then walks down from every row,
 * since whether a scene goes depends on all those screens. `lines` turns the list into indented
 * text, and `newsSince` compares two such lists by item id.
 */
#include "levelcomposer/tree/core/DeletionScope.h"

namespace tessarine::level {

// The two loops cannot be merged. With a scene on screens A and B, both being deleted, a walk
// through A that did not yet know of B would take the scene for one that stays.
DeletionScope::DeletionScope(Project& project, const QList<QPersistentModelIndex>& rows) : m_project(project) {
    for (const QPersistentModelIndex& row : rows) {
        const PropertyOwner* item = TreeRows::ownerOf(row);
        if (item && item->kind() == ItemKind::Folder) {
            for (const PropertyOwner* screen : project.structure().childrenOf(*item))
                m_screens << qobject_cast<const Screen*>(screen);
        } else if (const auto* screen = qobject_cast<const Screen*>(item)) {
            m_screens << screen;
        }
    }
    // The depth of -1 puts the given rows at depth 0 and gets them listed in any case. Rows that
    // have vanished since are invalid and skipped.
    for (const QPersistentModelIndex& row : rows) {
        if (row.isValid())
            add(row, {.depth = -1}, true);
    }
}

void DeletionScope::add(const QModelIndex& row, const Part& parent, bool parentGoes) {
    PropertyOwner& item = *TreeRows::ownerOf(row);
    const auto* scene = qobject_cast<const Scene*>(&item);
    // A scene decides for itself, and everything else follows its parent. The objects of a scene
    // that stays therefore stay too.
    const bool isGoing = scene ? goes(*scene) : parentGoes;
    const Part part{
        .id = item.id(),
        .path = parent.path.isEmpty() ? item.getName() : parent.path + '/' + item.getName(),
        .depth = parent.depth + 1,
        // What lies in a scene goes without saying, unless it is news. A scene that other screens show stays.
        .isListed = parent.depth < 0 || (isGoing && item.kind() != ItemKind::Object),
        .content = isGoing && m_project.isMultiUser() ? contentOf(item) : QByteArray()};
    // Stored before the children are visited; both `lines` and `newsSince` rely on this order.
    m_parts.push_back(part);
    // Keeps the first locked item in tree order. A lock on something that stays does not count.
    if (isGoing && m_lockedItem.isEmpty() && isUserLocked(item))
        m_lockedItem = part.path;
    const TreeModel& model = m_project.treeModel();
    for (int child = 0; child < model.rowCount(row); ++child)
        add(model.index(child, 0, row), part, isGoing);
}

bool DeletionScope::goes(const Scene& scene) const {
    // Without screens in the deletion, only an unshared scene goes. With them, every screen that
    // shows the scene must be among them: a scene on screens 1 and 2 survives the deletion of 1
    // alone.
    return m_screens.isEmpty() ? !scene.isShared()
                               : std::ranges::all_of(scene.getParentScreens(), [this](const Screen* screen) {
                                     return m_screens.contains(screen);
                                 });
}

QByteArray DeletionScope::contentOf(PropertyOwner& item) const {
    if (auto* screen = qobject_cast<Screen*>(&item))
        return splitFileText(*screen, m_options);
    // Stays empty for a folder, which `newsSince` can thus find new but never changed.
    QByteArray content;
    if (item.kind() == ItemKind::Scene) {
        for (const auto& layout : m_project.document().layouts()) {
            if (const Scene* twin = layout->getSceneById(item.id()))
                content += splitFileText(*twin, m_options);
        }
    } else if (item.kind() == ItemKind::Object) {
        // It goes in every layout, with what each has of its own in it.
        for (const auto& layout : m_project.document().layouts()) {
            // A layout that lacks the scene, or has no twin of the object in it, adds nothing.
            Scene* scene = layout->getSceneById(item.holdingScene()->id());
            if (const SceneObject* twin = scene ? scene->findTwin(static_cast<const SceneObject&>(item)) : nullptr)
                content += xmlText([&](Saver& saver) { ElementWriter(saver, m_options).saveObjectElement(*twin); });
        }
    }
    return content;
}

QStringList DeletionScope::lines() const {
    constexpr int kIndent = 4;
    QStringList lines;
    for (const Part& part : m_parts) {
        // The path's last section is the item's name, so a part at depth 2 gets 8 spaces and then
        // its name.
        if (part.isListed)
            lines << QString(part.depth * kIndent, ' ') + part.path.section('/', -1);
    }
    return lines;
}

// Reports only what is here now; what was in `seen` and has gone is passed over.
QStringList DeletionScope::newsSince(const DeletionScope& seen) const {
    QHash<int, QByteArray> known;
    for (const Part& part : seen.m_parts)
        known[part.id] = part.content;
    QStringList news;
    QString newItem;
    QString changedItem;
    for (const Part& part : m_parts) {
        // What came with a new item goes without saying.
        if (!newItem.isEmpty() && part.path.startsWith(newItem))
            continue;
        const auto before = known.constFind(part.id);
        const bool isNew = before == known.constEnd();
        if (!isNew && *before == part.content)
            continue;
        // The change that is deepest in the tree says it best.
        if (!changedItem.isEmpty() && part.path.startsWith(changedItem))
            news.removeLast();
        news << part.path;
        // The closing slash keeps siblings apart: "S/A/" matches "S/A/x" but not "S/AB". If screen
        // "S" and its scenes "S/A" and "S/B" have all changed, "S" is added, replaced by "S/A",
        // and then "S/B" joins it.
        newItem = isNew ? part.path + '/' : QString();
        changedItem = isNew ? QString() : part.path + '/';
    }
    return news;
}

} // namespace tessarine::level
