/*
 * Answers the game's state changes with the events that a server would send. Waiting brings a map
 * and ready-to-play a game start. Playing starts the countdown, except while firstPlay is set,
 * when it only clears that mark. Every third game that ends brings a cashout, which sets the mark
 * again.
 */
#include "plugin/cabinet/OfflineServer.h"

#include "plugin/cabinet/Fields.h"
#include "plugin/cabinet/Log.h"

#include <fstream>

namespace tessarine::plugin {

namespace {

constexpr int kOptionValues[RVP_OPTION_COUNT] = {20, 100, 500, 1000, 2000, 5000};
constexpr int kMapCount = 6;
constexpr int kLargestSecondValue = 9999;
constexpr int kGamesForACashout = 3;

/// Empty beyond the end of the file.
std::string nextLine(std::istream& file) {
    std::string line;
    std::getline(file, line);
    if (line.ends_with('\r'))
        line.pop_back();
    return line.substr(0, line.find('\0'));
}

RVPEvent readPickValues(const char* path) {
    std::ifstream file(path, std::ios::binary);
    // A file that does not open is only logged. Each line then reads as empty, so the map has
    // zeros and empty texts and is not replaced by a random one.
    if (!file)
        print("Could not open pick values file.\n");
    RVPEvent map{};
    map.value = readNumber(nextLine(file));
    map.value2 = readNumber(nextLine(file));
    map.flag = readNumber(nextLine(file)) > 0;
    copyText(map.text1, nextLine(file));
    copyText(map.text2, nextLine(file));
    return map;
}

} // namespace

void OfflineServer::usePickValues(const char* path) {
    m_pickedMap = path ? std::optional(readPickValues(path)) : std::nullopt;
}

void OfflineServer::onState(int state) {
    if (state == RVP_STATE_WAITING)
        pushMap();
    else if (state == RVP_STATE_READY_TO_PLAY)
        m_round.events.pushEvent({.type = RVP_EVENT_GAME_START});
    else if (state == RVP_STATE_PLAYING && !m_round.firstPlay.exchange(false))
        m_round.countdown.start();
}

void OfflineServer::onEndGame() {
    m_round.countdown.stop();
    // The first and second game return here; the third goes on to the cashout and starts the count
    // again.
    if (++m_gamesEnded < kGamesForACashout)
        return;
    m_gamesEnded = 0;
    m_round.events.pushEvent({.type = RVP_EVENT_CASHOUT});
    m_round.firstPlay = true;
}

RVPEvent OfflineServer::randomMap() {
    // Both ends are included, so the map number is 1 to 6 and the option index below 0 to 5.
    const auto draw = [this](int least, int most) { return std::uniform_int_distribution(least, most)(m_random); };
    RVPEvent map{};
    map.value = draw(1, kMapCount);
    map.value2 = draw(0, kLargestSecondValue);
    map.flag = draw(0, 1) == 1;
    copyText(map.text1, "0");
    copyText(map.text2, std::to_string(kOptionValues[draw(0, RVP_OPTION_COUNT - 1)]));
    return map;
}

void OfflineServer::pushMap() {
    // Works on a copy, since the picked map serves again for the next round. Type, options and
    // firstPlay are filled in here for both sources.
    RVPEvent map = m_pickedMap ? *m_pickedMap : randomMap();
    map.type = RVP_EVENT_LOAD_MAP;
    for (int option = 0; option < RVP_OPTION_COUNT; ++option)
        copyText(map.options[option], std::to_string(kOptionValues[option]));
    map.firstPlay = m_round.firstPlay;
    m_round.events.pushEvent(map);
}

} // namespace tessarine::plugin
