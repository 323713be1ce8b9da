/*
 * Works off a first-in, first-out queue in which each entry names an object and a state.
 * AddStateLast appends an entry, and Next takes out the front one and sets its state. Both call
 * m_queues.follow before they touch m_queue, which keeps the entries of different players apart.
 */
#include "viewer/core/scene/GStatesManager.h"

#include "viewer/core/scene/OnceTold.h"

namespace tessarine::viewer {

StateNames GStatesManager::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Idle, "idle"},
        {State::AddStateLast, "add_state_last", "Queues the state \"st\" for the object \"obj\""},
        {State::Next, "next", "Sets the next queued state"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

void GStatesManager::enterState(int code) {
    recordState(code);
    if (is(State::AddStateLast))
        add({getParamInt("obj", kNoId), getParamStr("st")});
    else if (is(State::Next))
        runNext();
}

void GStatesManager::add(StateTarget target) {
    (void)m_queues.follow(engine(), m_queue, {});
    m_queue.push_back(std::move(target));
}

void GStatesManager::runNext() {
    (void)m_queues.follow(engine(), m_queue, {});
    // A Next that comes while an entry's state is being set is counted and made up for afterwards,
    // so entries are never set inside one another.
    if (m_running) {
        ++m_nextsWaiting;
        return;
    }
    if (m_queue.empty())
        return;
    // Taken out before the target is called, since its state may add entries to the same deque.
    const StateTarget entry = std::move(m_queue.front());
    m_queue.pop_front();
    m_running = true;
    if (GObject* target = getObject(entry.objectId); target && OnceTold::of(*this).isDue(*this, *target, entry.state))
        target->ensureInit().state(entry.state, this);
    // Cleared before the loop, or the waiting calls would merely be counted again.
    m_running = false;
    // Through `state`, so that an entry that queues itself for ever is stopped like any other loop.
    for (int waiting = std::exchange(m_nextsWaiting, 0); waiting > 0; --waiting)
        state(State::Next);
}

} // namespace tessarine::viewer
