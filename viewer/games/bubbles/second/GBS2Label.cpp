/*
 * Manages two cloned objects, an effect and a counter, along with the count that the counter shows
 * and a clip. showEffect() and startCounting() clone templates that a block of the game's
 * parameters names. Nothing but follow() moves the copies, so it has to be called again whenever
 * their point moves. Work that needs a started copy is posted to the scenery, and the destructor
 * destroys both copies.
 */
#include "viewer/games/bubbles/second/GBS2Label.h"

#include "viewer/core/Engine.h"
#include "viewer/core/scene/Cloning.h"
#include "viewer/games/bubbles/scene/ShooterSettings.h"
#include "viewer/widgets/basic/displays/GCounter.h"
#include "viewer/widgets/motion/flyer/GFlyer.h"

namespace tessarine::viewer::bubbles {
namespace {

void remove(GObject* copy) {
    if (copy)
        copy->destroy();
}

} // namespace

GBS2Label::GBS2Label(Scenery& scenery, const char* block)
    : m_scenery(scenery), m_block(block), m_clip(scenery.game().engine().images) {
    // Without this-> the name would mean the constructor's parameter, which is a plain string.
    m_clip.setRes(this->block().getInt("clp", kNoId));
}

GBS2Label::~GBS2Label() {
    remove(m_effect);
    remove(m_counter);
}

const GData& GBS2Label::block() const {
    return blockOf(m_scenery.game().params(), m_block);
}

GObject* GBS2Label::makeCopy(const char* templateKey) const {
    GObject* original = m_scenery.game().getObject(block().getInt(templateKey, kNoId));
    // Another type, or a template without a parent, gives null, and the callers carry on without a
    // copy.
    const bool usable =
        original && original->parent() &&
        (original->as<GFlyer>() || original->as<GCounter>() || original->getType() == TypeCode::Machine);
    GObject* copy = usable ? cloneTemplate(*original) : nullptr;
    if (copy) {
        original->parent()->addChild(*copy);
        // A counter whose own value is out of its range has hidden itself.
        copy->ensureInit().visible = true;
        copy->isMarker = true;
        // The copy may be destroyed before this runs, so the handle is tested then and not now.
        m_scenery.post([begun = Handle<GObject>(copy)] {
            if (begun)
                startParts(*begun);
        });
    }
    return copy;
}

void GBS2Label::showEffect() {
    m_effect = makeCopy("eff");
    m_scenery.post([effect = m_effect] {
        if (effect && effect->findStateName("beg"))
            effect->state("beg");
    });
}

void GBS2Label::hideEffect() {
    remove(m_effect);
}

void GBS2Label::startCounting() {
    // A second call while counting keeps the counter and lets the clip run on; it only fills the
    // count up again.
    if (!std::exchange(m_counting, true)) {
        m_counter = makeCopy("cnt");
        m_clip.restart();
    }
    m_count = std::max(block().getInt("num"), 0);
    showCount();
}

void GBS2Label::stopCounting() {
    m_counting = false;
    remove(m_counter);
}

void GBS2Label::countDown() {
    m_count = std::max(m_count - 1, 0);
    showCount();
}

void GBS2Label::showCount() {
    m_scenery.post([counter = m_counter, count = m_count] { setObjectValue(counter, count); });
}

void GBS2Label::follow(GVec2f point) {
    for (const auto& [copy, offsetKey] : {std::pair{m_effect.get(), "effoff"}, {m_counter.get(), "cntoff"}}) {
        m_scenery.place(copy, point);
        // The copy has just been placed on the point, so the offset starts from there and does not
        // add up from call to call.
        if (copy)
            copy->y += readFloat(block(), offsetKey, 0, -kFurthest, kFurthest);
    }
}

} // namespace tessarine::viewer::bubbles
