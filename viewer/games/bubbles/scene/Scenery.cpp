/*
 * Queues the shooter's changes to the scene as closures and runs them, first in, first out, once
 * the step is over. Playing a sound and placing an object act at once. The closures made here look
 * their object up when they run, so one that has gone by then is not reached through an old
 * pointer.
 */
#include "viewer/games/bubbles/scene/Scenery.h"

#include "viewer/core/Engine.h"
#include "viewer/widgets/basic/displays/CounterValue.h"
#include "viewer/widgets/basic/displays/GCounter.h"

namespace tessarine::viewer::bubbles {

void Scenery::deliver() {
    // An action may come back here through the game, and then carries on with the same queue.
    while (!m_pending.empty()) {
        // Taken out of the queue before it runs, because the action may itself deliver or clear,
        // and a reference to the front would then dangle.
        const std::function<void()> action = std::move(m_pending.front());
        m_pending.pop_front();
        action();
    }
}

void Scenery::clear() {
    m_pending.clear();
    m_effects.clear();
}

void Scenery::play(std::string_view key) const {
    m_game.engine().playSound(m_game.getParamInt(key, kNoId));
}

void Scenery::fire(const char* groups) {
    // Only the pointer is kept until delivery, so the text must live that long, as a literal does.
    post([this, groups] { m_game.setStateObjects(groups); });
}

void Scenery::setState(const char* key, std::string state) {
    post([this, key, state = std::move(state)] {
        if (GObject* object = m_game.getParamObject(key))
            object->state(state);
    });
}

void Scenery::showOn(GObject* display, int value) const {
    if (m_generation == Generation::First)
        setCounterValue(display, value);
    else
        setObjectValue(display, value);
}

void Scenery::show(const char* key, int value) {
    post([this, key, value] { showOn(m_game.getParamObject(key), value); });
}

void Scenery::reset(const char* key) {
    post([this, key] {
        if (auto* counter = m_game.getParamObject<GCounter>(key))
            counter->beginAnew();
    });
}

void Scenery::showScore(int score) {
    for (const GDataPtr& display : m_game.params().findGroup("tsv"))
        post([this, id = display->getInt("o", kNoId), score] { showOn(m_game.getObject(id), score); });
}

void Scenery::place(GObject* object, GVec2f point) const {
    if (!object)
        return;
    object->isMarker = true;
    // With the origin at (300, 200), the field's point (340, 260) becomes (40, 60).
    object->setScreenPos(m_game, point - origin);
}

void Scenery::playAt(const char* key, GVec2f point, const char* state) {
    // Posted ahead of the state, so that the object is in place when the state begins.
    post([this, key, point] { place(m_game.getParamObject(key), point); });
    setState(key, state);
}

void Scenery::spawn(int templateId, GVec2f point, int lifeMs) {
    post([this, templateId, point, lifeMs] {
        if (GObject* original = m_game.getObject(templateId))
            m_effects.spawnEffect(original, m_game, point - origin, original->angle, static_cast<float>(lifeMs));
    });
}

} // namespace tessarine::viewer::bubbles
