#pragma once

#include "plugin/cabinet/Round.h"

#include <optional>
#include <random>

namespace tessarine::plugin {

/// Plays the server's part on a machine that has none. Its random maps and its count of games go on across
/// initialisations.
class OfflineServer {
public:
    explicit OfflineServer(Round& round) : m_round(round) {}

    /// Every map comes from this file; with null each is random.
    void usePickValues(const char* path);
    void onState(int state);
    void onEndGame();

private:
    [[nodiscard]] RVPEvent randomMap();
    void pushMap();

    Round& m_round;
    std::optional<RVPEvent> m_pickedMap;
    std::mt19937 m_random;
    int m_gamesEnded = 0;
};

} // namespace tessarine::plugin
