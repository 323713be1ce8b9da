#pragma once

#include <QElapsedTimer>
#include <QObject>
#include <QTimer>

namespace tessarine::assets {

class TAnimationResource;
struct TFrame;

/// Steps through an animation's frame order as time passes.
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

    /// Goes on by so much time.
    void advance(int milliseconds);

signals:
    /// Null for a frame that does not exist.
    void frameDue(tessarine::assets::TFrame* frame);

private:
    /// How long the frame that is due is shown.
    [[nodiscard]] int frameTime() const;
    void waitForNextFrame();
    void showNextFrame();

    TAnimationResource* m_animation = nullptr;
    /// Runs out with the frame.
    QTimer m_timer;
    QElapsedTimer m_clock;
    /// Of the present frame's time.
    int m_passed = 0;
    int m_position = 0;
    int m_durationPercent;
};

} // namespace tessarine::assets
