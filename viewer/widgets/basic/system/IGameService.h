#pragma once

#include "viewer/base/GData.h"

namespace tessarine::viewer {

/// Hears what the game service has done.
class IGameServiceListener {
public:
    virtual ~IGameServiceListener() = default;
    virtual void onSessionBegan() = 0;
    virtual void onGameBegan() = 0;
    virtual void onServiceClosed() = 0;
};

/// A game portal's account of sessions, games and levels. The desktop has none; a platform that has one registers it
/// among the engine's services.
class IGameService {
public:
    virtual ~IGameService() = default;
    virtual void addServiceListener(IGameServiceListener& listener) = 0;
    virtual void removeServiceListener(IGameServiceListener& listener) = 0;

    virtual void sessionBegin() = 0;
    virtual void sessionEnd() = 0;
    virtual void gameBegin() = 0;
    virtual void gameEnd(const GData& result) = 0;
    virtual void pause() = 0;
    virtual void resume() = 0;
    virtual void levelStart() = 0;
    /// True when the service now shows something of its own, until `onServiceClosed`.
    virtual bool levelEnd(const GData& result) = 0;
    virtual void levelReset() = 0;
    virtual void scoreBroadcast(const GData& score) = 0;
};

} // namespace tessarine::viewer
