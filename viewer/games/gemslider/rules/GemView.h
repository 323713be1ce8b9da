#pragma once

#include "viewer/games/gemslider/rules/Gems.h"

namespace tessarine::viewer::gemslider {

/// The moments in a piece's life that may have a sound and a flyer.
enum class Moment { Idle, Launch, Bump, Match, Unlock };

/// Shows what happens on the board. It never calls back: the rules wait until it is no longer busy.
class GemView {
public:
    enum class Feedback { WrongPlace, FutileUsage };

    virtual ~GemView() = default;
    /// Replaces the item that is there.
    virtual void addItem(Kind kind, GridPos at, int lock) = 0;
    virtual void removeItem(GridPos at) = 0;
    virtual void moveItem(GridPos from, GridPos to) = 0;
    /// Without a slide.
    virtual void shiftItem(GridPos from, GridPos to) = 0;
    /// The item fades out.
    virtual void matchItem(GridPos at) = 0;
    virtual void unlockItem(GridPos at) = 0;
    /// A piece flies over the board and fades out where it arrives.
    virtual void launchFlying(Kind kind, GridPos from, GridPos to) = 0;
    /// A placed bonus that lies on a gem.
    virtual void addMarker(Kind kind, GridPos at) = 0;
    virtual void removeMarker() = 0;
    virtual void showCross(GridPos at) = 0;
    virtual void showFeedback(Feedback feedback, GridPos at) = 0;
    virtual void playSound(Moment moment, Kind kind) = 0;

    /// Whether anything slides, flies or fades.
    [[nodiscard]] virtual bool isBusy() const = 0;
    /// Puts whatever slides at its target.
    virtual void finishMoves() = 0;
};

} // namespace tessarine::viewer::gemslider
