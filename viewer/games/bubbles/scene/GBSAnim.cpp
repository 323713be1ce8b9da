/*
 * Gives the special bubbles' animations their common tools: numbers and pictures from their own
 * block of the game's parameters, and access to the field, sounds and effects.
 */
#include "viewer/games/bubbles/scene/GBSAnim.h"

#include "viewer/core/Engine.h"
#include "viewer/games/bubbles/scene/Scenery.h"
#include "viewer/games/bubbles/scene/ShooterSettings.h"

namespace tessarine::viewer::bubbles {

// Only the pointer to the block's name is kept, so the text must outlive the animation, as a
// literal does.
GBSAnim::GBSAnim(Stage stage, const char* block)
    : m_field(stage.field), m_scenery(stage.scenery), m_resources(stage.resources), m_block(block) {}

int GBSAnim::number(const char* key, int fallback) const {
    return blockOf(m_scenery.game().params(), m_block).getInt(key, fallback);
}

int GBSAnim::duration(const char* key) const {
    constexpr int kHourMs = 3'600'000;
    // A missing key gives 0, and a negative time becomes 0 too.
    return std::clamp(number(key), 0, kHourMs);
}

GClip GBSAnim::clipOf(const char* key) const {
    GClip clip(m_scenery.game().engine().images);
    clip.setRes(number(key, kNoId));
    return clip;
}

GBSBubble GBSAnim::lift(Cell cell) const {
    GBSBubble bubble{.position = m_field.at(cell).position};
    // The copy has to be made before clear() empties the cell.
    m_field.copyBubble(bubble, m_field.at(cell));
    bubble.setState(GBSBubble::State::Shown);
    m_field.clear(cell);
    return bubble;
}

void GBSAnim::playSound(BSFunc kind) const {
    m_scenery.game().engine().playSound(m_resources.groupOf(kind).sound);
}

void GBSAnim::startEffect(BSFunc kind, Cell cell, std::optional<int> lifeMs) const {
    // Placed at the cell's resting point, not where its bubble is at the moment.
    m_scenery.spawn(m_resources.groupOf(kind).effect, m_field.mesh().node(cell).rest, lifeMs.value_or(duration("tlf")));
}

} // namespace tessarine::viewer::bubbles
