#pragma once

#include "viewer/base/Math.h"
#include "viewer/widgets/motion/GModel.h"

#include <array>

namespace tessarine::viewer {
class GClip;
class GObject;
} // namespace tessarine::viewer

namespace tessarine::viewer::isomap {

/// What a mover itself looks like: the clip of its direction, mirrored where one is missing, or a turned model.
class MoverBody {
public:
    explicit MoverBody(GObject& mover);

    void readParams();
    void reset();
    /// Turns toward a step that the mover has made.
    void face(GVec2f step);
    /// Shows "res0" unless the clip is one of a direction.
    void showWalkingClip();
    /// Shows an image, if it is one, in place of the clip of a direction.
    void show(int image);
    /// How much faster the mover is in its direction.
    [[nodiscard]] float speedFactor() const { return m_speedFactors[m_direction]; }

    /// At the mover's position. It leaves the renderer scaled for what the mover carries.
    void draw(IGRender& render, float pitch);
    /// For a mover whose clip has no image.
    [[nodiscard]] bool hitsModelOrBox(GVec2f local) const;

private:
    /// Counted clockwise from straight up.
    static constexpr std::size_t kDirections = 8;

    void drawModel(IGRender& render, float pitch);

    GObject& m_mover;
    std::array<int, kDirections> m_images{};
    std::array<float, kDirections> m_speedFactors{};
    std::size_t m_direction = 0;
    /// In radians, counter-clockwise from the right.
    float m_heading = 0;
    bool m_mirrored = false;
    bool m_turnsClip = false;
    GModel m_model;
    IGVector3 m_modelScale;
    /// As it was last drawn.
    IGVector3 m_modelRotation;
};

} // namespace tessarine::viewer::isomap
