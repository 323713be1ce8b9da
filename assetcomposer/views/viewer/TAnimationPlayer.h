#pragma once

#include <QObject>
#include <QTimer>

namespace tessarine::assets {

class TAnimationResource;
struct TFrame;

/// Steps through an animation's frame order, one tick a millisecond.
class TAnimationPlayer : public QObject {
    Q_OBJECT

public:
    explicit TAnimationPlayer(QObject* parent = nullptr);

    /// Stops playing. Null lets go of the animation.
    void setAnimation(TAnimationResource* animation);

    [[nodiscard]] bool playing() const { return m_timer.isActive(); }
    void start();
    void stop() { m_timer.stop(); }
    void StartStop() { playing() ? stop() : start(); }

    /// By the index of a frame, not by a position of the order.
    void setCurrentFrame(int index);
    // These also store the value in the animation.
    void setFPS(int fps);
    void setLooped(bool loop);

    /// One tick.
    void Update();

signals:
    /// Null for a frame that does not exist.
    void frameDue(tessarine::assets::TFrame* frame);

private:
    TAnimationResource* m_animation = nullptr;
    QTimer m_timer;
    int m_ticks = 0;
    int m_position = 0;
    int m_durationPercent;
};

} // namespace tessarine::assets
