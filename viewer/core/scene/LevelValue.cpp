/*
 * Lays temporary values over a parameter and takes them off again, with the bookkeeping stored in
 * the same GData under "by_" and "before_" keys. An empty "by_" entry means that this setter has
 * nothing in place.
 */
#include "viewer/core/scene/LevelValue.h"

#include <array>

namespace tessarine::viewer {
namespace {

/// Where the parameters themselves keep what was set and what was there before, since the object may outlast the game.
struct Record {
    Record(const std::string& path, Setter setter)
        : value("by_" + nameOf(setter) + path), former("before_" + nameOf(setter) + path) {}

    static std::string nameOf(Setter setter) {
        constexpr std::array kNames{"monster.", "skill.", "level."};
        return kNames[static_cast<std::size_t>(setter)];
    }

    std::string value;
    std::string former;
};

void takeBack(GData& params, const std::string& path, Setter setter) {
    const Record record(path, setter);
    const std::string value = params.getValue(record.value);
    if (value.empty())
        return;
    // If the parameter no longer holds the setter's value, somebody else has changed it, and it
    // stays.
    if (params.getValue(path) == value)
        params.setValue(path, params.getValue(record.former));
    params.setValue(record.value, "");
}

} // namespace

void setForLevel(GData& params, const std::string& path, const std::string& value, Setter setter) {
    // Undone from the top layer down. With 30 at first, 20 from Skill and 10 from Level, a new
    // Skill value of 25 restores 20, then 30, and then sets 25; the level's 10 is gone.
    for (const Setter each : {Setter::Level, Setter::Skill, Setter::Monster}) {
        if (each >= setter)
            takeBack(params, path, each);
    }
    if (value.empty())
        return;
    const Record record(path, setter);
    params.setValue(record.former, params.getValue(path));
    params.setValue(record.value, value);
    params.setValue(path, value);
}

} // namespace tessarine::viewer
