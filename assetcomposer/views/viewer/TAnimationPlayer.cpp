/*
 * Shows an animation's frames in time by emitting frameDue. A timer is set for what is left of the
 * present frame, and when it fires, the clock tells how much time has really passed. advance adds
 * that up, moves on by a frame when it is due and sets the timer again while playing.
 */
#include "assetcomposer/views/viewer/TAnimationPlayer.h"

#include "assetcomposer/base/resources/TAnimationResource.h"

#include <algorithm>

namespace tessarine::assets {

namespace {

constexpr int kMillisecondsPerSecond = 1000;

} // namespace

TAnimationPlayer::TAnimationPlayer(QObject* parent)
    : QObject(parent), m_durationPercent(TAnimationResource::kNormalDuration) {
    m_timer.setTimerType(Qt::PreciseTimer);
    connect(&m_timer, &QTimer::timeout, this, [this] { advance(static_cast<int>(m_clock.restart())); });
}

void TAnimationPlayer::setAnimation(TAnimationResource* animation) {
    stop();
    m_animation = animation;
}

void TAnimationPlayer::start() {
    m_passed = 0;
    m_position = 0;
    m_clock.start();
    waitForNextFrame();
}

void TAnimationPlayer::setCurrentFrame(int index) {
    if (!m_animation || index < 0)
        return;
    m_durationPercent = m_animation->frameDuration(index);
    emit frameDue(m_animation->frame(index));
}

int TAnimationPlayer::frameTime() const {
    // At 25 fps a frame lasts 40 ms, and 80 ms at twice kNormalDuration. The result is at least 1,
    // even without a frame rate.
    const qint64 usual = m_animation->fps() > 0 ? kMillisecondsPerSecond / m_animation->fps() : 0;
    return static_cast<int>(std::max(usual * m_durationPercent / TAnimationResource::kNormalDuration, qint64{1}));
}

void TAnimationPlayer::waitForNextFrame() {
    if (m_animation)
        m_timer.start(std::max(frameTime() - m_passed, 1));
}

void TAnimationPlayer::advance(int milliseconds) {
    if (!m_animation)
        return;
    m_passed += milliseconds;
    // One frame at most: what a busy program has missed is not made up for in a rush.
    if (m_passed >= frameTime()) {
        // Time beyond the frame is carried over, up to one frame: with 40 ms frames, 130 ms passed
        // leave 40 and not 90.
        m_passed = std::min(m_passed - frameTime(), frameTime());
        showNextFrame();
    }
    // Showing the frame may have stopped the timer at the end of the order, and setting it again
    // would resume playing.
    if (playing())
        waitForNextFrame();
}

void TAnimationPlayer::showNextFrame() {
    if (++m_position >= static_cast<int>(m_animation->order().size())) {
        if (m_animation->loop())
            m_position = 0;
        else
            stop();
    }
    m_durationPercent = m_animation->frameDuration(m_position);
    if (TFrame* frame = m_animation->frameAtPosition(m_position))
        emit frameDue(frame);
}

} // namespace tessarine::assets
