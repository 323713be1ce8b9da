/*
 * Turns a line of words separated by spaces into an event. The first word is looked up in
 * kEventWords, the next is its value where the table says so, and a map line goes on to readMap.
 * Events go into the round's ring, while FirstPlay and the time left are also kept in the round.
 */
#include "plugin/cabinet/ServerMessages.h"

#include "plugin/cabinet/Fields.h"
#include "plugin/cabinet/Log.h"

#include <algorithm>

namespace tessarine::plugin {

namespace {

struct EventWord {
    std::string_view word;
    RVPEventType type;
    bool hasValue;
};

constexpr EventWord kEventWords[] = {{"Cashout", RVP_EVENT_CASHOUT, false},
                                     {"TimeRemaining", RVP_EVENT_TIME_REMAINING, true},
                                     {"DesiredVolume", RVP_EVENT_DESIRED_VOLUME, true},
                                     {"SelectedCharacter", RVP_EVENT_SELECTED_CHARACTER, true},
                                     {"LoadMap", RVP_EVENT_LOAD_MAP, true},
                                     {"GameStart", RVP_EVENT_GAME_START, false},
                                     {"GameStop", RVP_EVENT_GAME_STOP, false},
                                     {"HardReset", RVP_EVENT_HARD_RESET, false}};

/// Empty when the line has no more.
std::string_view takeWord(std::string_view& line) {
    // Several spaces count as one. The line is cut behind the word, so repeated calls walk through
    // it and then give empty words.
    line.remove_prefix(std::min(line.find_first_not_of(' '), line.size()));
    const std::string_view word = line.substr(0, line.find(' '));
    line.remove_prefix(word.size());
    return word;
}

// The order of the words is fixed, and a missing one reads as 0, false or empty. After "LoadMap 3"
// the rest "250 1 A B 20" sets value2 to 250, the flag, both texts and the first option.
void readMap(RVPEvent& event, std::string_view line) {
    event.value2 = readNumber(takeWord(line));
    event.flag = takeWord(line) == "1";
    copyText(event.text1, takeWord(line));
    copyText(event.text2, takeWord(line));
    for (auto& option : event.options)
        copyText(option, takeWord(line));
}

} // namespace

void onServerMessage(Round& round, std::string_view line) {
    const std::string_view word = takeWord(line);
    if (word.empty())
        return;
    print("RVP Message: " + std::string(word) + '\n');
    // This word is not in the table, so it yields no event and the lookup below ends the call.
    // Anything but exactly "True" clears the mark.
    if (word == "FirstPlay")
        round.firstPlay = takeWord(line) == "True";
    const EventWord* known = std::ranges::find(kEventWords, word, &EventWord::word);
    if (known == std::end(kEventWords))
        return;

    RVPEvent event{.type = known->type, .value = known->hasValue ? readNumber(takeWord(line)) : 0};
    if (event.type == RVP_EVENT_LOAD_MAP) {
        readMap(event, line);
        event.firstPlay = round.firstPlay;
    } else if (event.type == RVP_EVENT_TIME_REMAINING) {
        round.countdown.setSecondsLeft(event.value);
    }
    round.events.pushEvent(event);
}

} // namespace tessarine::plugin
