#pragma once

#include "project/model/ValueCodec.h"
#include "project/model/items/Originals.h"

#include <map>

namespace tessarine::level {

/// What a layout has got, and the id of the screen or scene in whose file it belongs.
struct AddedItem {
    QString name;
    int holderId = kNoId;
};

/// Gives a layout what it lacks and another shares. Nothing that it has is moved, changed or taken away.
class MissingItems {
public:
    /// Where the target leads, it lacks no object whose id it has anywhere: that object has moved.
    MissingItems(Layout& target, const Layout& source, bool targetLeads = false)
        : m_target(target), m_source(source), m_targetLeads(targetLeads) {}

    /// All that the source's screens show.
    void add();
    /// One that the target lacks. It comes with all that its scenes hold, as a new layout takes over everything.
    void addScreen(const Screen& source);

    /// Of what was added, but not of what came with it.
    [[nodiscard]] const std::vector<AddedItem>& added() const { return m_added; }

private:
    /// What is new comes whole.
    void addScenes(Screen& target, const Screen& source, bool isNew);
    Scene& addScene(const Scene& source);
    void addObjects(SceneObject& target, const SceneObject& source, bool isNew);

    Layout& m_target;
    const Layout& m_source;
    const bool m_targetLeads;
    std::vector<AddedItem> m_added;
    Originals m_originals{m_source.allObjects(), m_target.allObjects()};
};

/// The layouts of a project that no program has held in line, as after a merge of two versions, in an older copy or
/// after a save that was cut short. There, "this one lacks it" does not mean that somebody has deleted it.
class LayoutUnion {
public:
    /// Gives each layout what it lacks and another shares, and then has it follow the one before it. So the first that
    /// has an object tells whether it is shared: a later one may have missed that it was switched.
    explicit LayoutUnion(const std::vector<std::unique_ptr<Layout>>& layouts);

    /// By the name of the layout.
    [[nodiscard]] const std::map<QString, std::vector<AddedItem>>& added() const { return m_added; }
    /// Those that were not in line.
    [[nodiscard]] const QSet<int>& screens() const { return m_screens; }
    [[nodiscard]] const QSet<int>& scenes() const { return m_scenes; }

private:
    void add(Layout& target, const Layout& source, bool targetLeads);

    std::map<QString, std::vector<AddedItem>> m_added;
    QSet<int> m_screens;
    QSet<int> m_scenes;
};

} // namespace tessarine::level
