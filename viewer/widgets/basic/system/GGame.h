#pragma once

#include "viewer/core/GObject.h"
#include "viewer/widgets/basic/system/IGameService.h"

namespace tessarine::viewer {

/// Lets scripts tell the game service, where there is one, how the play goes.
class GGame : public GObject, public IGameServiceListener {
public:
    static constexpr ClassInfo kClass{"GGame", "game", TypeCode::Any};
    enum class State {
        Idle,
        SessionBegin,
        SessionEnd,
        GameBegin,
        GameEnd,
        Pause,
        Resume,
        LevelStart,
        LevelEnd,
        LevelReset,
        ScoreBroadcast
    };

    GGame(Engine& engine, GDataPtr params);
    ~GGame() override;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void onSessionBegan() override { setStateObjects("cbsesbeg"); }
    void onGameBegan() override { setStateObjects("cbgamebeg"); }
    void onServiceClosed() override { setMuted(false); }

protected:
    void enterState(int code) override;

private:
    /// Moves a parameter that is not negative into the record, and leaves `spent` in its place.
    void take(GData& record, const std::string& name, int spent);
    [[nodiscard]] GData takeScoreAndLevel();
    [[nodiscard]] GData takeScoreAndTime();
    void setMuted(bool muted) const;

    IGameService* m_service;
};

} // namespace tessarine::viewer
