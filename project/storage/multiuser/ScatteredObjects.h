#pragma once

#include "project/storage/multiuser/LayoutTwins.h"

#include <set>

namespace tessarine::level {

/// What has been switched to "Synchronised" in a scene while another layout has it in a different one: somebody moved
/// it there when it was not. In a shared project it comes back once that other scene is locked too.
class ScatteredObjects {
public:
    ScatteredObjects(StorageContext& context, const Twin<Scene>& lead);

    /// The layouts that lack something here.
    [[nodiscard]] std::vector<const Layout*> layouts() const;
    /// The scenes in which these layouts have it.
    [[nodiscard]] std::set<int> scenes() const;
    /// Brings what lies in that scene into the layouts' copies of the lead, where `LayoutTwins::follow` sees to the
    /// rest. Gives the ids, without those that lie in one another.
    QSet<int> gather(int sceneId);
    /// What lies in that scene stays there, and is not synchronised. Gives the names.
    QStringList leave(int sceneId);

private:
    [[nodiscard]] std::vector<SceneObject*> strays(const Layout& layout) const;

    StorageContext& m_context;
    Twin<Scene> m_lead;
    std::map<const Layout*, QSet<quint64>> m_missing;
};

} // namespace tessarine::level
