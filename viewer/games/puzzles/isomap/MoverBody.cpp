/*
 * Turns the steps of a mover into its picture. A step gives a heading, the heading picks one of
 * six sectors, and the sector picks an image, the mirror image of its counterpart, or the image
 * for up. Drawing uses what the last step left, so face() has to come before draw() for a new
 * direction to show. With a model, the same heading turns the model instead.
 */
#include "viewer/games/puzzles/isomap/MoverBody.h"

#include "viewer/core/DrawScope.h"
#include "viewer/core/Engine.h"
#include "viewer/media/images/IGResImg.h"
#include "viewer/media/render/IGRender.h"

#include <algorithm>
#include <numbers>

namespace tessarine::viewer::isomap {
namespace {

constexpr float kSixthTurn = std::numbers::pi_v<float> / 3;
constexpr float kRightAngle = 90;

/// A sixth of the circle of headings.
struct Sector {
    float from;
    std::size_t direction;
    /// The direction whose mirror image can stand in; the same one where none can.
    std::size_t opposite;
};

// From the highest bound to the lowest, because the search stops at the first one that the heading
// reaches. A heading of 80 degrees fails at 120 and stops at 60, which is direction 0. Directions
// 2 and 6, straight right and left, belong to no sector.
constexpr Sector kSectors[] = {{2 * kSixthTurn, 7, 1}, {kSixthTurn, 0, 0},      {0, 1, 7},
                               {-kSixthTurn, 3, 5},    {-2 * kSixthTurn, 4, 4}, {-3 * kSixthTurn, 5, 3}};

const Sector& sectorOf(float heading) {
    // The last sector is not searched but is the fallback, so a heading that rounding puts just
    // below minus half a turn still finds one.
    return *std::find_if(std::begin(kSectors), std::end(kSectors) - 1,
                         [=](const Sector& each) { return heading >= each.from; });
}

} // namespace

MoverBody::MoverBody(GObject& mover) : m_mover(mover), m_model(mover.engine().images.models()) {}

void MoverBody::readParams() {
    static constexpr std::array<const char*, 4> kSpeedKeys{"speed_0", "speed_1", "speed_2", "speed_1"};
    m_model.setRes(m_mover.getParamInt("mdl", kNoId));
    m_modelScale = {m_mover.getParamFloat("mdlSx", 1), m_mover.getParamFloat("mdlSy", 1),
                    m_mover.getParamFloat("mdlSz", 1)};
    m_model.load();
    m_turnsClip = m_mover.getParamBool("fixangle");
    // Kept so that parameters read again during a walk can replace the shown image by the new one
    // of the same direction.
    const std::array former = m_images;
    for (std::size_t i = 0; i < kDirections; ++i) {
        m_images[i] = m_mover.getParamInt("res" + std::to_string(i), kNoId);
        m_speedFactors[i] = m_mover.getParamFloat(kSpeedKeys[i % kSpeedKeys.size()], 1);
    }
    const int shown = m_mover.clip.res();
    const auto direction = static_cast<std::size_t>(std::ranges::find(former, shown) - former.begin());
    if (direction < kDirections && m_images[direction] != shown)
        m_mover.clip.setRes(m_images[direction]);
    else if (m_mover.isGiven("res")) // which it never shows
        reset();
}

void MoverBody::reset() {
    m_heading = 0;
    m_direction = 0;
    m_mirrored = false;
    m_mover.clip.setRes(m_images[0]);
}

void MoverBody::face(GVec2f step) {
    float residualAngle = 0;
    if (step != GVec2f()) {
        m_heading = std::atan2(-step.y, step.x);
        const Sector& sector = sectorOf(m_heading);
        m_mirrored = m_images[sector.direction] < 0 && m_images[sector.opposite] >= 0;
        m_direction = m_mirrored ? sector.opposite : sector.direction;
        // The one for up stands in where both are missing.
        const bool hasImage = m_images[m_direction] >= 0;
        // What the image does not show by itself is the heading less the middle of its sector. At
        // 80 degrees the sector from 60 has its middle at 90, so 10 degrees clockwise remain.
        residualAngle = m_heading - (hasImage ? sector.from + kSixthTurn / 2 : std::numbers::pi_v<float> / 2);
        if (const int image = m_images[hasImage ? m_direction : 0]; m_mover.clip.res() != image)
            m_mover.clip.setRes(image);
    }
    m_mover.clip.stopped = false;
    // draw() mirrors before it turns, which reverses the turn, so a mirrored image needs the
    // opposite sign.
    if (m_turnsClip)
        m_mover.angle = (m_mirrored ? residualAngle : -residualAngle) / kRadiansPerDegree;
}

void MoverBody::showWalkingClip() {
    if (!m_mover.clip.hasImage() || std::ranges::find(m_images, m_mover.clip.res()) == m_images.end())
        m_mover.clip.setRes(m_images[0]);
}

void MoverBody::show(int image) {
    if (image >= 0)
        m_mover.clip.setRes(image);
    m_mover.clip.stopped = false;
}

void MoverBody::draw(IGRender& render, float pitch) {
    if (m_model.res() >= 0)
        return drawModel(render, pitch);
    render.scale(m_mover.sx(), m_mover.sy());
    const DrawScope scope(render);
    render.scale(m_mirrored ? -1 : 1, 1);
    if (m_turnsClip)
        render.rotate(m_mover.angle);
    m_mover.clip.draw(render);
}

void MoverBody::drawModel(IGRender& render, float pitch) {
    // The heading is one on the screen, where the ground is foreshortened by the pitch.
    float onGround =
        std::atan(std::tan(m_heading) / std::cos((kRightAngle - pitch) * kRadiansPerDegree)) / kRadiansPerDegree;
    // The arc tangent covers just the right half, so a heading to the left needs half a turn more.
    // At a pitch of 90, a heading of 135 degrees first gives -45 and then 135.
    if (std::cos(m_heading) <= 0)
        onGround += 2 * kRightAngle;
    m_modelRotation = {pitch, 3 * kRightAngle - (std::isnan(onGround) ? 0 : onGround), 0};
    const DrawScope scope(render);
    render.rotate3(m_modelRotation.x, m_modelRotation.y, m_modelRotation.z);
    render.scale(m_modelScale.x, m_modelScale.y, m_modelScale.z);
    m_model.draw(render);
}

// The model is tested as it was last drawn, even if the heading has changed since.
bool MoverBody::hitsModelOrBox(GVec2f local) const {
    return m_model.res() >= 0 ? m_model.hitTest(local, m_modelRotation, m_modelScale) : m_mover.box().contains(local);
}

} // namespace tessarine::viewer::isomap
