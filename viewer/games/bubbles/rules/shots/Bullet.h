#pragma once

#include "viewer/games/bubbles/rules/field/GBSField.h"

namespace tessarine::viewer::bubbles {

struct BulletSettings {
    /// In pixels a millisecond.
    float speed = 1;
    /// Off the walls; as many as it takes to reach the top when negative.
    int bounces = -1;
};

/// The bomb that zigzags through the field and pops whatever it passes.
class Bullet {
public:
    enum class Outcome { Flying, Blocked, Spent };
    struct Step {
        Outcome outcome = Outcome::Flying;
        int popped = 0;
    };

    /// `random` staggers the pops.
    Bullet(GBSField& field, GBSBubble& bubble, Random& random) : m_field(field), m_bubble(bubble), m_random(random) {}

    void begin(GVec2f target, const BulletSettings& settings);
    Step step();
    void stop();

    [[nodiscard]] bool isFlying() const { return m_flying; }
    /// From the gun to where it ends if nothing is in its way.
    [[nodiscard]] const std::vector<GVec2f>& path() const { return m_path; }

private:
    void layPath(GVec2f direction, int bounces);
    void hit(GVec2f point, Step& step);

    GBSField& m_field;
    GBSBubble& m_bubble;
    Random& m_random;
    std::vector<GVec2f> m_path;
    std::size_t m_nextPoint = 0;
    float m_stepLength = 0;
    bool m_flying = false;
};

} // namespace tessarine::viewer::bubbles
