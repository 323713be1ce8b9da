/*
 * Moves, fades and draws one piece and keeps a flyer at its place. A slide set by moveTo runs in
 * advance until finishMove lands it; a match asked for meanwhile waits for the landing. Fading
 * then lowers the alpha until hasFaded tells the owner that the item is done.
 */
#include "viewer/games/gemslider/view/GGemSliderItem.h"

#include "viewer/core/DrawScope.h"
#include "viewer/core/Engine.h"
#include "viewer/media/render/IGRender.h"

#include <algorithm>

namespace tessarine::viewer::gemslider {
namespace {

constexpr float kFadeTime = 200;
/// Each flyer is a scene object. In a huge chain the gems beyond these go without, which nobody could see.
constexpr std::size_t kMostFlyers = 300;

/// A copy of a game of this kind would make copies in its turn, without end.
bool holdsGame(GObject& original, const GObject& game) {
    const auto isGame = [&](const GObject* each) { return each->getType() == game.getType(); };
    return isGame(&original) || std::ranges::any_of(original.descendants(), isGame);
}

} // namespace

GGemSliderItem::GGemSliderItem(GObject& layer, const KindLook& look, GVec2f position, int lock)
    : m_layer(layer), m_look(look), m_clip(layer.engine().images), m_position(position), m_lock(lock) {
    m_clip.setRes(look.imageAtRest(lock));
}

void GGemSliderItem::moveTo(Slide slide) {
    m_slide = slide;
    m_clip.setRes(m_look.moving);
    attachFlyer(Moment::Launch);
}

void GGemSliderItem::finishMove() {
    if (!m_slide)
        return;
    // The slide is cleared before startMatch is called, which would otherwise return early and
    // never show the match.
    m_position = std::exchange(m_slide, std::nullopt)->target;
    removeFlyer();
    if (m_fading)
        startMatch();
}

void GGemSliderItem::startMatch() {
    m_fading = true;
    if (m_slide)
        return;
    m_clip.setRes(m_look.matching);
    attachFlyer(Moment::Match);
}

void GGemSliderItem::unlockStep() {
    // The lock is lowered first, so a gem with lock 2 now shows the image for 1.
    m_clip.setRes(m_look.imageAtRest(--m_lock));
    attachFlyer(Moment::Unlock);
}

void GGemSliderItem::attachFlyer(Moment moment) {
    if (m_look.flyer(moment) == kNoId || m_layer.children().size() >= kMostFlyers || !m_layer.parent())
        return;
    GObject* original = m_layer.getObject(m_look.flyer(moment));
    if (!original || holdsGame(*original, *m_layer.parent()))
        return;
    // The old flyer goes only once a new template is found, so a moment without one leaves it in
    // place.
    removeFlyer();
    m_flyer = m_layer.addClone(*original);
    if (!m_flyer)
        return;
    m_flyer->isMarker = true;
    m_flyer->setPosition(m_position);
    m_flyer->state("beg");
}

void GGemSliderItem::removeFlyer() {
    if (m_flyer)
        m_flyer->destroy();
}

void GGemSliderItem::advance(float dt) {
    if (m_slide) {
        if (m_slide->advance(m_position, dt))
            finishMove();
    } else if (m_fading) {
        // A step of 50 milliseconds takes off 0.25, so four of them fade the item out. The step
        // that ends a slide does not fade yet.
        m_alpha -= dt / kFadeTime;
    }
    if (m_flyer)
        m_flyer->setPosition(m_position);
    m_clip.timer(dt);
}

void GGemSliderItem::draw(IGRender& render) const {
    const DrawScope scope(render);
    render.translate(m_position.x, m_position.y);
    // Multiplied, so that the fade comes on top of an alpha already set on the render.
    render.setAlpha(render.alpha() * m_alpha);
    m_clip.draw(render);
}

} // namespace tessarine::viewer::gemslider
