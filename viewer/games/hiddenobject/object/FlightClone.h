#pragma once

#include "viewer/core/GObject.h"
#include "viewer/games/hiddenobject/rules/FlightPath.h"

namespace tessarine::viewer::hidden {

/// A copy of the list's actor that carries the picture of a found object along the designer's own script.
class FlightClone {
public:
    explicit FlightClone(GObject& object) : m_object(object) {}

    /// The copy starts in "fly", where the object is. False for no actor, or one that cannot be copied into a scene.
    bool startCloneFlight(GObject* actor);
    /// Rewrites the copy's state "fly_final" to lead from where the copy is to a point of the screen.
    void prepareFinalFlight(GVec2f screenTarget) const;
    /// A copy whose script never ends the flight goes by itself.
    void age(float dt);
    /// True when there was one.
    bool remove();

private:
    void takeOver(GObject& clone) const;

    GObject& m_object;
    Handle<GObject> m_clone;
    /// The curves of "fly_final" as they were drawn.
    std::vector<FlightPath> m_paths;
    float m_life = 0;
};

} // namespace tessarine::viewer::hidden
