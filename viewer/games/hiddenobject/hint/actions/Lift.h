#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer::hidden {

/// Draws some objects at another depth for a while, and then puts depths and order back as they were.
class Lift {
public:
    /// Ends the lift before it. The children of `container` are the ones that are sorted.
    void raise(const std::vector<GObject*>& objects, float depth, GObject& container);
    void lower();
    [[nodiscard]] bool isUp() const { return !m_lifted.empty(); }

private:
    struct GObjectInfo {
        Handle<GObject> object;
        float z;
    };

    std::vector<GObjectInfo> m_lifted;
    std::vector<Handle<GObject>> m_order;
    Handle<GObject> m_container;
    float m_depth = 0;
};

} // namespace tessarine::viewer::hidden
