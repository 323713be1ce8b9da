#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer {

/// Binds keys to states: `<btn key obj st/>` on a press, `<btnUp key obj st/>` on a release.
class GControls : public GObject {
public:
    static constexpr ClassInfo kClass{"GControls", "controls", TypeCode::Any};
    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }

    void onLoaded() override;
    /// True when the key is bound.
    bool onKeyDown(Key key) { return runBindings("btn", key); }
    bool onKeyUp(Key key) { return runBindings("btnUp", key); }

private:
    bool runBindings(std::string_view group, Key key);
};

} // namespace tessarine::viewer
