#include "assetcomposer/views/viewer/TAnimationPlayer.h"

#include "assetcomposer/base/resources/TAnimationResource.h"

namespace tessarine::assets {

namespace {

constexpr int kTicksPerSecond = 1000;

} // namespace

TAnimationPlayer::TAnimationPlayer(QObject* parent)
    : QObject(parent), m_durationPercent(TAnimationResource::kNormalDuration) {
    m_timer.setInterval(1);
    connect(&m_timer, &QTimer::timeout, this, &TAnimationPlayer::Update);
}

void TAnimationPlayer::setAnimation(TAnimationResource* animation) {
    stop();
    m_animation = animation;
}

void TAnimationPlayer::start() {
    m_ticks = 0;
    m_position = 0;
    m_timer.start();
}

void TAnimationPlayer::setCurrentFrame(int index) {
    if (!m_animation || index < 0)
        return;
    m_durationPercent = m_animation->frameDuration(index);
    emit frameDue(m_animation->frame(index));
}

void TAnimationPlayer::setFPS(int fps) {
    if (m_animation && fps > 0)
        m_animation->setFps(fps);
}

void TAnimationPlayer::setLooped(bool loop) {
    if (m_animation)
        m_animation->setLoop(loop);
}

void TAnimationPlayer::Update() {
    if (!m_animation)
        return;
    const qint64 frameTime = m_animation->fps() > 0 ? kTicksPerSecond / m_animation->fps() : 0;
    if (++m_ticks < frameTime * m_durationPercent / TAnimationResource::kNormalDuration)
        return;

    m_ticks = 0;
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
