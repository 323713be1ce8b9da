#pragma once

#include "viewer/core/GObject.h"

#include <map>
#include <set>

namespace tessarine::viewer {

/// Binds keys to states: `<btn key obj st/>` on a press, `<btnUp key obj st/>` on a release.
class GControls : public GObject {
public:
    static constexpr ClassInfo kClass{"GControls", "controls", TypeCode::Any};
    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }

    void onLoaded() override;
    /// True when the key is bound.
    bool onKeyDown(Key key);
    /// On another visit than the press only those hear the release that have heard that too.
    void onKeyUp(Key key, bool isSameVisit);

private:
    [[nodiscard]] std::vector<GDataPtr> bindings(std::string_view group, Key key) const;

    /// By key, the objects that have heard it go down last.
    std::map<Key, std::set<int>> m_told;
};

} // namespace tessarine::viewer
