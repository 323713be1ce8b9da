#pragma once

#include "plugin/cabinet/OfflineServer.h"
#include "plugin/cabinet/TCPClient.h"

namespace tessarine::plugin {

/// The cabinet as the game sees it: takes the game's reports to the real or the offline server, and holds the events.
class Cabinet {
public:
    static constexpr std::uint16_t kServerPort = 20027;

    explicit Cabinet(std::uint16_t port = kServerPort, Countdown::Pause pause = Countdown::waitOneSecond);

    void initialize(bool offline, const char* pickValuesPath);
    /// False when the connection could not be shut down.
    bool shutdown();

    [[nodiscard]] EventRing& events() { return m_round.events; }
    [[nodiscard]] int state() const { return m_state; }
    void setState(int state);
    void endGame();
    void addTime(int seconds);
    void stopTime(int seconds);
    /// Online, sends these words as a line.
    void report(std::string words, std::optional<int> number = {});

private:
    Round m_round;
    OfflineServer m_offlineServer{m_round};
    TCPClient m_client;
    int m_state = RVP_STATE_WAITING;
    bool m_offline = false;
};

} // namespace tessarine::plugin
