#pragma once

#include "viewer/core/Engine.h"

#include <utility>

namespace tessarine::viewer {

/// What an object lets sound while something goes on. It stops with its owner.
class LoopingSound {
public:
    explicit LoopingSound(const Engine& engine) : m_engine(engine) {}
    ~LoopingSound() { stop(); }
    LoopingSound(const LoopingSound&) = delete;
    LoopingSound& operator=(const LoopingSound&) = delete;

    /// An id of -1 only ends the last one.
    void play(int sound) {
        stop();
        m_sound = sound;
        resume();
    }
    void stop() {
        constexpr int kFadeMs = 5;
        m_engine.stopSoundChannel(std::exchange(m_channel, kNoId), kFadeMs);
        m_sound = kNoId;
    }
    /// A change of the screen ends every loop, so one that is kept between visits is to be resumed at each.
    void resume() {
        if (!m_engine.isSoundPlaying(m_channel))
            m_channel = m_engine.playSound(m_sound, true);
    }

private:
    const Engine& m_engine;
    int m_sound = kNoId;
    int m_channel = kNoId;
};

} // namespace tessarine::viewer
