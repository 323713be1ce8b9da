/*
 * Judges and repairs names for files that must work on every system, and recognises the folders of
 * version controls. Repair and check share the same tests for characters and devices, so what
 * `portableName` makes of a text that is not empty passes `isPortableName`. All of it compares
 * bytes and keeps no state.
 */
#include "common/files/Names.h"

#include <algorithm>
#include <array>

namespace tessarine {

namespace {

bool isForbidden(char letter) {
    // Where `char` is signed, the bytes of "é" are negative; without the lower bound they would
    // count as control characters.
    return (0 <= letter && letter < ' ') || std::string_view("<>:\"/\\|?*").find(letter) != std::string_view::npos;
}

std::string inCapitals(std::string_view text) {
    std::string capitals(text);
    std::ranges::transform(capitals, capitals.begin(),
                           [](char letter) { return 'a' <= letter && letter <= 'z' ? letter - 'a' + 'A' : letter; });
    return capitals;
}

/// Of a device, with any ending: "CON", "nul.txt".
bool isDeviceName(std::string_view name) {
    std::string stem = inCapitals(name.substr(0, name.find_first_of(".:")));
    // So "nul .txt" is a device too: its stem "NUL " loses the space.
    stem.erase(stem.find_last_not_of(' ') + 1);
    constexpr std::array<std::string_view, 6> kDevices{"CON", "PRN", "AUX", "NUL", "CONIN$", "CONOUT$"};
    constexpr std::array<std::string_view, 13> kPorts{"0", "1", "2", "3", "4", "5", "6", "7", "8", "9", "¹", "²", "³"};
    return std::ranges::count(kDevices, stem) > 0 ||
           ((stem.starts_with("COM") || stem.starts_with("LPT")) && std::ranges::count(kPorts, stem.substr(3)) > 0);
}

} // namespace

bool isPortableName(std::string_view name) {
    return !name.empty() && !name.ends_with('.') && !name.ends_with(' ') && std::ranges::none_of(name, isForbidden) &&
           !isDeviceName(name);
}

std::string portableName(std::string_view text) {
    std::string name(text);
    std::ranges::replace_if(name, isForbidden, '_');
    if (name.empty())
        return name;
    // One that starts with a dot would be hidden.
    for (char* end : {&name.front(), &name.back()}) {
        if (*end == '.' || *end == ' ')
            *end = '_';
    }
    // Comes last, because the replacements may already have undone a device name: "con:" is "con_"
    // by now and stays so, while "con.txt" becomes "_con.txt".
    return isDeviceName(name) ? '_' + name : name;
}

bool isVersionControl(std::string_view name) {
    constexpr std::array<std::string_view, 3> kFolders{".GIT", ".HG", ".SVN"};
    return std::ranges::count(kFolders, inCapitals(name)) > 0;
}

} // namespace tessarine
