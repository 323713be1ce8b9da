/*
 * Plays what popped bubbles leave behind: image animations and moving score numbers. The
 * constructor reads the templates from the game's parameters, show() copies them into running
 * effects for each outcome, advance() ages those and drops the finished ones, and draw() paints
 * the rest. All score numbers share one private counter, which gets the points of each pop-up just
 * before it is painted.
 */
#include "viewer/games/tapthebubble/PopEffects.h"

#include <algorithm>

namespace tessarine::viewer::tapbubble {

PopEffects::PopEffects(const GObject& game)
    : m_blast(readAnim(game, "anim_bomb")), m_removal(readAnim(game, "anim_remove")) {
    for (const GDataPtr& element : game.params().findGroup("machine_add_score"))
        readPopup(game, *element);
}

// Takes the first element whose image loads. When none does, the template stays empty and
// spawnAnim() leaves the effect out. The time to live is one pass through the frames: 12 frames of
// 50 each last 600.
std::optional<PopEffects::Anim> PopEffects::readAnim(const GObject& game, std::string_view group) {
    for (const GDataPtr& element : game.params().findGroup(group)) {
        if (GClip clip(game.engine().images); clip.setRes(element->getInt("res", kNoId))) {
            return Anim{clip,
                        {element->getFloat("dx"), element->getFloat("dy")},
                        std::max(element->getFloat("scale"), 0.0F),
                        static_cast<float>(clip.getFrameCount()) * clip.frameTime};
        }
    }
    return std::nullopt;
}

void PopEffects::readPopup(const GObject& game, const GData& element) {
    const int scriptId = element.getInt("mobj", kNoId);
    const int counterId = element.getInt("cobj", kNoId);
    auto* script = game.getObject<GMachine>(scriptId);
    auto* counter = game.getObject<GCounter>(counterId);
    if (!script)
        return game.log("GTapTheBubble::init() wrong machine=%d", scriptId);
    if (script->params().findChild("obj"))
        return game.log("GTapTheBubble::init() wrong machine: should not include children");
    if (!counter)
        return game.log("GTapTheBubble::init() wrong counter=%d", counterId);
    // As if designed so, for it stays hidden at each beginning and from every player.
    counter->params().setValueInt("vis", 0);
    counter->visible = false;
    // Only the first valid element becomes the template, but the counters of later ones have been
    // hidden by now as well.
    if (m_script)
        return;
    m_script = script;
    m_counter = PrivateCopy<XCounter>(*counter);
    m_counter->setPosition({});
    m_counter->visible = true;
    // A time of 0 or less is raised to 1.
    m_popupTime = static_cast<float>(std::max(element.getInt("time", 1000), 1));
}

void PopEffects::show(const Outcome& outcome) {
    if (outcome.blast)
        spawnAnim(m_blast, *outcome.blast);
    for (const Outcome::Pop& pop : outcome.pops) {
        spawnAnim(m_removal, pop.position);
        spawnPopup(pop);
    }
}

void PopEffects::spawnAnim(const std::optional<Anim>& kind, GVec2f position) {
    if (kind)
        m_anims.emplace_back(*kind).position = position + kind->position;
}

void PopEffects::spawnPopup(const Outcome::Pop& pop) {
    if (!m_script)
        return;
    // Each pop-up runs its own copy of the script, so that several can be under way at once from
    // different places.
    PrivateCopy<GMachine> script(*m_script);
    script->setPosition(pop.position);
    script->state("anim");
    m_popups.push_back({std::move(script), pop, m_popupTime});
}

void PopEffects::advance(float dt) {
    for (Anim& anim : m_anims) {
        anim.clip.timer(dt);
        anim.timeLeft -= dt;
    }
    std::erase_if(m_anims, [](const Anim& anim) { return anim.clip.stopped || anim.timeLeft <= 0; });
    for (Popup& popup : m_popups) {
        popup.script->timer(dt);
        popup.timeLeft -= dt;
    }
    std::erase_if(m_popups, [](const Popup& popup) { return popup.timeLeft <= 0; });
}

void PopEffects::draw(IGRender& render) {
    for (const Anim& anim : m_anims) {
        const DrawScope scope(render);
        render.translate(anim.position.x, anim.position.y);
        render.scale(anim.scale, anim.scale);
        anim.clip.draw(render);
    }
    for (const Popup& popup : m_popups) {
        // A pop-up exists only after readPopup() has set m_counter, so the drawing below needs no
        // check for it. One that its script hides is not painted but still ages in advance().
        const GMachine& script = *popup.script.get();
        if (!script.visible)
            continue;
        const DrawScope scope(render);
        render.translate(script.x, script.y);
        render.scale(script.sx(), script.sy());
        render.setAlpha(script.alpha());
        // The shared counter still holds the numbers of the pop-up painted before, so both are set
        // anew each time.
        m_counter->value = popup.pop.points;
        m_counter->multiplier = popup.pop.multiplier;
        m_counter->draw(render);
    }
}

} // namespace tessarine::viewer::tapbubble
