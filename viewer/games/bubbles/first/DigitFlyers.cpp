/*
 * Copies template objects that the game's parameters name and lets the copies fly with a number on
 * them. launch posts a flyer for each source and queues the sum, and showSum later takes one sum
 * from the front of the queue per call. Both leave the work to fly, which finishes the copy's
 * commands before it starts the copy and enters "fly".
 */
#include "viewer/games/bubbles/first/DigitFlyers.h"

#include "viewer/core/scene/Cloning.h"
#include "viewer/widgets/basic/displays/GCounter.h"

namespace tessarine::viewer::bubbles {
namespace {

// Whole numbers are written without decimals, others with two: 12 gives "12" and 12.5 gives
// "12.50".
std::string coordinate(float value) {
    return formatFixed(value, value == std::trunc(value) ? 0 : 2);
}

void setDestination(GData& copy, GVec2f point) {
    for (const GDataPtr& state : copy.findGroup("st")) {
        for (const GDataPtr& command : state->children()) {
            if (state->getStr("id") == "fly_final" && (command->tag() == "move" || command->tag() == "phys")) {
                command->setAttr("tx", coordinate(point.x));
                command->setAttr("ty", coordinate(point.y));
            }
        }
    }
}

} // namespace

void DigitFlyers::launch(std::span<const GVec2f> sources, GVec2f landing, int number, int sum) {
    // No script may ever ask for them.
    constexpr std::size_t kMostSums = 100;
    if (!m_scenery.game().getParamObject("effdigsc"))
        return;
    // Only the first flyer addresses the game, so commands meant for the game run once per launch
    // and not once per source.
    for (const GVec2f& source : sources)
        m_scenery.post([=, this, first = &source == sources.data()] {
            fly({"effdigsc", source, landing, number, first});
        });
    if (m_sums.size() == kMostSums)
        m_sums.pop_front();
    m_sums.push_back({landing, sum});
}

void DigitFlyers::showSum() {
    if (m_sums.empty() || !m_scenery.game().getParamObject("effdigsc2"))
        return;
    // The sum is captured by value, so it can leave the queue before the posted work runs.
    m_scenery.post([this, sum = m_sums.front()] { fly({"effdigsc2", sum.point, std::nullopt, sum.value, true}); });
    m_sums.pop_front();
}

void DigitFlyers::fly(const Flyer& flyer) {
    GObject& game = m_scenery.game();
    GObject* original = game.getParamObject(flyer.templateKey);
    // A copy of a shooter would play, and copy itself in turn.
    const bool usable = original && original->parent() && original->getType() != game.getType();
    GObject* copy = usable ? cloneTemplate(*original) : nullptr;
    if (!copy)
        return;
    m_scenery.keepAwhile(*copy);
    original->parent()->addChild(*copy);
    if (flyer.addressesGame)
        aimOpenCommands(copy->params(), game.id());
    // Takes the point from the field to the game, to the screen and to the copy's parent, so the
    // copy must have been added to that parent by now.
    if (flyer.to)
        setDestination(copy->params(), copy->screenToParent(game.localToScreen(*flyer.to - m_scenery.origin)));
    copy->ensureInit().start();
    m_scenery.place(copy, flyer.from);
    if (const std::vector<GCounter*> counters = copy->findByType<GCounter>(); !counters.empty())
        setObjectValue(counters.front(), flyer.value);
    copy->state("fly", &game);
}

} // namespace tessarine::viewer::bubbles
