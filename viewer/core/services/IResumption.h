#pragma once

namespace tessarine::viewer {

/// A service that lets a player go on with what he was doing when the game ended.
class IResumption {
public:
    virtual ~IResumption() = default;
    /// The first screen is chosen and not yet built. Tells whether the player had stopped there.
    virtual void onStart(bool goesOn) = 0;
};

} // namespace tessarine::viewer
