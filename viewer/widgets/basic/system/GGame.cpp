/*
 * Turns the states that scripts set into calls to the game service, which this object also listens
 * to for as long as it lives. Score, level and time are handed over in parameters named "param_"
 * and the value's name, and are marked as spent once they are put into a record. Without a service
 * the states are still recorded, but nothing is reported and no parameter is spent.
 */
#include "viewer/widgets/basic/system/GGame.h"

#include "viewer/core/Engine.h"
#include "viewer/media/sound/ISoundManager.h"

namespace tessarine::viewer {

GGame::GGame(Engine& engine, GDataPtr params)
    : GObject(engine, std::move(params)), m_service(engine.services.find<IGameService>()) {
    if (m_service)
        m_service->addServiceListener(*this);
}

// The service was given a reference to this object, so it has to be removed before the object is
// gone.
GGame::~GGame() {
    if (m_service)
        m_service->removeServiceListener(*this);
}

StateNames GGame::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Idle, "idle"},
        {State::SessionBegin, "ses_beg", "Reports the begin of a session"},
        {State::SessionEnd, "ses_end", "Reports the end of a session"},
        {State::GameBegin, "game_beg", "Reports the begin of a game"},
        {State::GameEnd, "game_end", "Reports the end of a game, with score and level"},
        {State::Pause, "game_pause", "Reports a pause"},
        {State::Resume, "game_resume", "Reports the end of a pause"},
        {State::LevelStart, "level_start", "Reports the begin of a level"},
        {State::LevelEnd, "level_end", "Reports the end of a level, with score and level"},
        {State::LevelReset, "level_reset", "Reports a level's new start"},
        {State::ScoreBroadcast, "score_broadcast", "Reports the score and the time"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

void GGame::enterState(int code) {
    // Comes first, since the switch below reads the recorded state.
    recordState(code);
    if (!m_service)
        return;
    switch (getState<State>()) {
    case State::Idle:
        break;
    case State::SessionBegin:
        m_service->sessionBegin();
        break;
    case State::SessionEnd:
        m_service->sessionEnd();
        break;
    case State::GameBegin:
        m_service->gameBegin();
        break;
    case State::GameEnd:
        m_service->gameEnd(takeScoreAndLevel());
        break;
    case State::Pause:
        m_service->pause();
        break;
    case State::Resume:
        m_service->resume();
        break;
    case State::LevelStart:
        m_service->levelStart();
        break;
    case State::LevelEnd:
        // The service's answer decides whether the sound is muted; no other state here touches it.
        if (m_service->levelEnd(takeScoreAndLevel()))
            setMuted(true);
        break;
    case State::LevelReset:
        m_service->levelReset();
        break;
    case State::ScoreBroadcast:
        m_service->scoreBroadcast(takeScoreAndTime());
        break;
    }
}

// Copies a value only if its parameter exists and isn't negative. A "param_score" of 120 is
// reported once and becomes -1, so the next record has no score until a script sets a new one.
void GGame::take(GData& record, const std::string& name, int spent) {
    const std::string key = "param_" + name;
    if (const int number = getParamInt(key, spent); number >= 0 && params().findAttr(key)) {
        record.setValueInt(name, number);
        setParamInt(key, spent);
    }
}

// The ends of a game and of a level draw on the same parameters: a "game_end" right after a
// "level_end" reports neither score nor level unless they were set again.
GData GGame::takeScoreAndLevel() {
    GData record;
    take(record, "score", -1);
    take(record, "level", -1);
    return record;
}

GData GGame::takeScoreAndTime() {
    GData record;
    take(record, "score", -1);
    // Time is spent to 0, which still passes the check in take, so later broadcasts report a time
    // of 0 while the score is left out.
    take(record, "time", 0);
    return record;
}

void GGame::setMuted(bool muted) const {
    if (engine().sound)
        engine().sound->setMuted(muted);
}

} // namespace tessarine::viewer
