/*
 * Plays the sounds, animations and copies that answer a find or a miss, and fades in objects that
 * come out of the queue. Some effects reuse a single object of the scene, others work on copies
 * that are held in one collection until they are cleared. Copies, fades and the reminder's clock
 * move only through the regular advance. The clock runs on until it is restarted from outside or
 * the reminder fires.
 */
#include "viewer/games/hiddenobject/list/ListEffects.h"

#include "viewer/core/Engine.h"
#include "viewer/core/scene/Cloning.h"
#include "viewer/core/script/GMachine.h"
#include "viewer/games/hiddenobject/object/GHiddenObject.h"
#include "viewer/games/hiddenobject/rules/Selection.h"

#include <limits>

namespace tessarine::viewer::hidden {

void ListEffects::playFindSound(const GHiddenObject& found) const {
    // A new collectable without a sound of its own falls back to the normal one.
    const int collected = found.isNewCollectable() ? m_list.getParamInt("sndCol", kNoId) : kNoId;
    m_list.engine().playSound(collected >= 0 ? collected : m_list.getParamInt("sndNrm", kNoId));
}

// There is one animation for all finds, so a further find moves it and starts it again.
void ListEffects::showScoreAt(const GObject& found) const {
    if (auto* animation = m_list.getParamObject<GMachine>("scoreAnim")) {
        animation->isMarker = true;
        animation->setScreenPos(found, {});
        animation->state("anim", &m_list);
    }
}

void ListEffects::drawBonuses(const GObject& found) {
    const GData* bonuses = m_list.params().findChild("extraBonus");
    if (!bonuses)
        return;
    // Each kind forms its own parameter names, such as "coinsObj" for the template and "coinsProb"
    // for the chance.
    for (const std::string kind : {"coins", "exp", "energy"}) {
        auto* original = m_list.getObject<GMachine>(bonuses->getInt(kind + "Obj", kNoId));
        // The chance is rolled only when the template exists, so a kind without one uses up no
        // random number.
        GObject* copy = original && rollChance(bonuses->getFloat(kind + "Prob"), m_list.engine().random)
                            ? cloneTemplate(*original)
                            : nullptr;
        if (!copy)
            continue;
        m_copies.add(copy->ensureInit());
        copy->isMarker = true;
        original->getStage().addChild(*copy);
        copy->setScreenPos(found, {});
        startParts(*copy);
        copy->state("show", &m_list);
    }
}

void ListEffects::bringIn(GObject& object, GObject* otherSide) {
    m_appearing.push_back({&object});
    if (otherSide)
        m_appearing.push_back({otherSide});
    // A step of 0 gives the object its starting size and alpha now, before it could be seen in
    // full.
    advanceAppearing(0);
    m_list.setStateObjects("actst");
    object.setStateObjects("actst");
}

void ListEffects::advanceAppearing(float dt) {
    if (m_appearing.empty())
        return;
    const float duration = m_list.getParamFloat("acttm");
    // One that is found while it fades in belongs to its flight from then on.
    std::erase_if(m_appearing, [](const GAppearingObject& each) {
        return !each.object || !each.object->is(GHiddenObject::State::Wait);
    });
    for (GAppearingObject& each : m_appearing) {
        // With an "acttm" of 500 and an "actsc" of 0.5, the scale after 250 is 0.75 of the
        // designed one. A duration of 0 counts as done at once, which also avoids dividing by it.
        const float done = (each.elapsed += dt) < duration ? each.elapsed / duration : 1;
        const float scale = std::lerp(m_list.getParamFloat("actsc", 1), 1.0F, done);
        const GVec2f whole = each.object->designedScale();
        each.object->setScale(scale * whole.x, scale * whole.y);
        each.object->setAlpha(std::lerp(m_list.getParamFloat("actal", 1), 1.0F, done) * each.object->designedAlpha());
    }
    std::erase_if(m_appearing, [&](const GAppearingObject& each) { return each.elapsed >= duration; });
}

void ListEffects::showMiss(GVec2f point) {
    if (GObject* original = m_list.getParamObject("fl"))
        m_copies.spawnEffect(original, m_list, m_list.screenToLocal(point), original->angle);
}

bool ListEffects::showPenalty(GVec2f point) const {
    GObject* marker = m_list.getParamObject("aclnblobj");
    if (marker) {
        marker->isMarker = true;
        marker->setPosition(marker->screenToParent(point));
        marker->state("beg", &m_list);
    }
    return marker != nullptr;
}

void ListEffects::setBlockImage(std::string_view state) const {
    if (GObject* image = m_list.getParamObject("blockImg"))
        image->state(state, &m_list);
}

void ListEffects::advance(float dt) {
    m_copies.advance(dt);
    advanceAppearing(dt);
    m_sinceFind += dt;
    const GData* reminder = m_list.params().findChild("notfnd");
    // A missing "notfnd" gives a delay of 0, which turns the reminder off.
    if (const float delay = reminder ? reminder->getFloat("tm") : 0; delay <= 0 || m_sinceFind < delay)
        return;
    // Starting the clock again makes the reminder return after each further delay without a find.
    restartReminder();
    if (GObject* target = m_list.getObject(reminder->getInt("obj", kNoId)))
        target->state(reminder->getStr("st"), &m_list);
}

void ListEffects::clear() {
    m_copies.clear();
    // An endless step brings the waiting objects to their designed scale and alpha and empties the
    // list, so that none stays half faded.
    advanceAppearing(std::numeric_limits<float>::infinity());
}

} // namespace tessarine::viewer::hidden
