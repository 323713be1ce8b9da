#include "viewer/core/scene/LevelValue.h"

namespace tessarine::viewer {
namespace {

/// Where the parameters themselves keep what was set and what was there before, since the object may outlast the game.
struct Record {
    Record(const std::string& path, Setter setter)
        : value((setter == Setter::Level ? "by_level." : "by_skill.") + path),
          former((setter == Setter::Level ? "before_level." : "before_skill.") + path) {}

    std::string value;
    std::string former;
};

void takeBack(GData& params, const std::string& path, Setter setter) {
    const Record record(path, setter);
    const std::string value = params.getValue(record.value);
    if (value.empty())
        return;
    if (params.getValue(path) == value)
        params.setValue(path, params.getValue(record.former));
    params.setValue(record.value, "");
}

} // namespace

void setForLevel(GData& params, const std::string& path, const std::string& value, Setter setter) {
    takeBack(params, path, Setter::Level);
    if (setter == Setter::Skill)
        takeBack(params, path, setter);
    if (value.empty())
        return;
    const Record record(path, setter);
    params.setValue(record.former, params.getValue(path));
    params.setValue(record.value, value);
    params.setValue(path, value);
}

} // namespace tessarine::viewer
