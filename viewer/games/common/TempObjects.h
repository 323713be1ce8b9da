#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer {

/// The copies of templates that a game has put on the stage for a while: bursts, flying scores, letters.
///
/// They are no children of the game, so its owner calls `clear` when the screen is left and in `onDestroy`.
class TempObjects {
public:
    static constexpr float kUsualLifeMs = 10'000;

    /// Destroys the object when that much time has passed, unless something else has by then.
    void add(GObject& object, float lifeMs = kUsualLifeMs);
    /// Plays a copy of a flyer or a machine on the template's stage, at a point in the coordinates of `game`. Any other
    /// template, or none, gives null.
    GObject* spawnEffect(GObject* original, const GObject& game, GVec2f point, float angle = 0,
                         float lifeMs = kUsualLifeMs);
    /// The same for a template of any class.
    GObject* spawn(GObject& original, const GObject& game, GVec2f point, float angle = 0, float lifeMs = kUsualLifeMs);
    void advance(float dt);
    void clear();

    [[nodiscard]] bool empty() const { return m_objects.empty(); }
    [[nodiscard]] std::size_t size() const { return m_objects.size(); }

private:
    struct GTempObject {
        Handle<GObject> object;
        float lifeMs;
    };

    static void destroy(const std::vector<GTempObject>& ended);

    std::vector<GTempObject> m_objects;
};

} // namespace tessarine::viewer
