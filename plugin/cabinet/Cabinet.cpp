/*
 * Takes the game's calls to the offline server or, as lines of text, to the TCP client. Whichever
 * plays the server's part puts its events into the shared round, where the game finds them.
 */
#include "plugin/cabinet/Cabinet.h"

#include "plugin/cabinet/ServerMessages.h"

namespace tessarine::plugin {

// The handler refers to m_round, which is declared before m_client and so outlives it.
Cabinet::Cabinet(std::uint16_t port, Countdown::Pause pause)
    : m_round(std::move(pause)), m_client(port, [this](std::string_view line) { onServerMessage(m_round, line); }) {}

void Cabinet::initialize(bool offline, const char* pickValuesPath) {
    // The receiving thread and the countdown both push events, so both end before the ring is
    // cleared. Otherwise a late event could survive into the new session.
    m_client.disconnect();
    m_round.countdown.stop();
    m_round.events.clear();
    m_round.firstPlay = true;
    m_state = RVP_STATE_WAITING;
    m_offline = offline;
    if (offline)
        m_offlineServer.usePickValues(pickValuesPath);
    else
        m_client.connect();
}

bool Cabinet::shutdown() {
    m_round.countdown.stop();
    return m_offline || m_client.close();
}

void Cabinet::setState(int state) {
    // The order must match RVPGameState, whose values are the indexes: state 2 is sent as
    // "GameState ReadyToPlay".
    static constexpr const char* kNames[] = {"Waiting", "CharacterSelect", "ReadyToPlay", "Info", "Playing"};
    m_state = state;
    if (m_offline)
        m_offlineServer.onState(state);
    else if (state >= 0 && state < std::ssize(kNames))
        report(std::string("GameState ") + kNames[state]);
}

void Cabinet::endGame() {
    if (m_offline)
        m_offlineServer.onEndGame();
    else
        report("EndGame");
}

void Cabinet::addTime(int seconds) {
    m_round.countdown.addSeconds(seconds);
    report("AddTime", seconds);
}

void Cabinet::stopTime(int seconds) {
    m_round.countdown.addStopSeconds(seconds);
    report("StopTime", seconds);
}

void Cabinet::report(std::string words, std::optional<int> number) {
    if (m_offline)
        return;
    if (number)
        words += ' ' + std::to_string(*number);
    m_client.send(words + '\n');
}

} // namespace tessarine::plugin
