#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer {

/// One id for several objects, such as the score counters of different screens. Members join through "gr".
class GGroup : public GObject {
public:
    static constexpr ClassInfo kClass{"GGroup", "group", TypeCode::Group};
    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }

    void add(GObject& member);
    /// The first member that is accepted, one of the current screen before any other.
    [[nodiscard]] GObject* pick(bool (*accepts)(GObject&)) const;

private:
    std::vector<Handle<GObject>> m_members;
};

} // namespace tessarine::viewer
