/*
 * Takes a particle effect through its states and leaves the particles to a performer for images or
 * text. Entering Begin marks a restart; the timer waits for the start delay, moves on to Run and
 * launches, and later ticks in Run update the performer. Births can be switched on and off without
 * a change of state. A type that is neither image nor text leaves no performer, so its users check
 * for one first.
 */
#include "viewer/widgets/motion/flyer/GFlyer.h"

#include "viewer/core/Engine.h"
#include "viewer/widgets/motion/flyer/Performers.h"

namespace tessarine::viewer {

StateNames GFlyer::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Begin, "beg", "Starts anew from the first moment"},
        {State::Run, "run", "Goes on"},
        {State::StartBirth, "start_birth", "Makes particles again"},
        {State::StopBirth, "stop_birth", "Makes no more particles and lets the last ones fly out"},
        {State::End, "end", "Stops and hides it"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

void GFlyer::readParams() {
    m_sound = getParamInt("snd", kNoId);
    m_soundLoop = getParamInt("s_loop") != 0;
    m_startDelay = static_cast<float>(getParamInt("begTime"));
    emitOffset = {};
    // The old performer lives until this method returns, so the new one can carry on from it. For
    // an unknown type it is dropped and none takes its place.
    const std::unique_ptr<GPerformer> former = std::move(m_performer);
    if (const auto kind = static_cast<Kind>(getParamInt("fltype")); kind == Kind::Image)
        m_performer = std::make_unique<GImagePerformer>(*this);
    else if (kind == Kind::Text)
        m_performer = std::make_unique<GTextPerformer>(*this);
    if (!m_performer)
        return;
    if (former)
        m_performer->goOnFrom(*former);
    m_performer->reset();
}

void GFlyer::reset() {
    if (m_performer) {
        m_performer->setBirths(true);
        m_performer->countAnew();
    }
    if (params().has("state"))
        state(getParamStr("state"));
    else
        state(State::Begin);
}

void GFlyer::start() {
    if (m_performer)
        m_performer->reset();
    // A change of the screen ends every loop.
    if (!begins() && m_soundLoop && is(State::Run) && !engine().isSoundPlaying(m_channel))
        m_channel = engine().playSound(m_sound, true);
}

void GFlyer::getResources(ResourceLists& lists) {
    for (const GDataPtr& element : params().findGroup("img"))
        lists.addImage(*element, "res");
    GObject::getResources(lists);
}

void GFlyer::enterState(int code) {
    const auto next = static_cast<State>(code);
    // Begin and StartBirth turn births on and StopBirth turns them off, while Run and End leave
    // them as they were.
    if (m_performer && next != State::Run && next != State::End)
        m_performer->setBirths(next != State::StopBirth);
    // These two act as commands: they are not recorded, so a running flyer stays in Run and its
    // last particles go on being updated and drawn.
    if (next == State::StartBirth || next == State::StopBirth)
        return;
    recordState(code);
    if (next == State::Begin)
        m_restartPending = true;
    else if (next == State::End)
        stopSound();
}

void GFlyer::stopSound() {
    // The channel is forgotten as it is stopped, so a second call does nothing.
    if (m_channel != kNoId)
        engine().stopSoundChannel(std::exchange(m_channel, kNoId), 0);
}

void GFlyer::timer(float dt) {
    if (!visible || is(State::End))
        return;
    GObject::timer(dt);
    if (!m_performer)
        return;
    if (is(State::Run)) {
        m_performer->update(dt);
    } else if (is(State::Begin) && stateTime >= m_startDelay) {
        state(State::Run);
        // The mark is used up here, so one entry into Begin launches once.
        if (std::exchange(m_restartPending, false))
            launch(dt);
    }
}

void GFlyer::launch(float dt) {
    m_performer->reset();
    m_performer->countAnew();
    // Only the newest channel is remembered, so an older loop could never be stopped.
    if (m_soundLoop)
        stopSound();
    if (m_sound >= 0)
        m_channel = engine().playSound(m_sound, m_soundLoop);
    // The first update comes in the same tick, since the timer's own update runs only when the
    // tick finds the flyer already in Run.
    m_performer->update(dt);
}

void GFlyer::draw(IGRender& render) {
    if (visible && m_performer && is(State::Run))
        m_performer->draw(render);
}

void GFlyer::sayToAll(Broadcast message) {
    if (message == Broadcast::Leave && m_performer)
        m_performer->clear();
    GObject::sayToAll(message);
}

void GFlyer::setText(std::string_view text) {
    if (m_performer)
        m_performer->setText(text);
}

} // namespace tessarine::viewer
