#include "viewer/core/scene/OwnSettings.h"

#include "viewer/core/options/GOptions.h"

namespace tessarine::viewer {
namespace {

std::optional<std::string> valueAt(const GData& params, const std::string& path) {
    return params.hasPath(path) ? std::optional(params.getValue(path)) : std::nullopt;
}

/// A display that follows a stored value keeps beside it what the designer or a script has it begin with.
std::string pathOfStart(const GData& params, const std::string& path) {
    const std::string start = path + "_start";
    return params.hasPath(start) ? start : path;
}

} // namespace

GDataPtr OwnSettings::currentPlayer() const {
    GOptions* options = m_engine.singletons.options;
    return options ? options->sharedPlayerGroup() : nullptr;
}

void OwnSettings::note(GObject& object, const std::string& path) {
    // The options are the player's by themselves. Clones come and go, and their ids with them.
    if (object.getType() == TypeCode::Options || !m_engine.objects.isSceneId(object.id()))
        return;
    Setting& setting = m_settings[{object.id(), path}];
    if (setting.object != &object)
        setting = {&object, valueAt(object.params(), pathOfStart(object.params(), path)), currentPlayer()};
    else
        handOver(setting, path, currentPlayer());
    setting.visit = m_engine.navigation.visit;
    setting.press = m_engine.press.number;
}

void OwnSettings::onScreenChange() {
    const GDataPtr player = currentPlayer();
    for (auto& [key, setting] : m_settings) {
        if (setting.visit == m_engine.navigation.visit)
            setting.owner = player;
        else if (setting.object)
            handOver(setting, key.second, player);
    }
}

void OwnSettings::onPlayerGone(std::optional<int>) {
    // All that he has set goes with him, but what the same press sets is for the next one.
    for (auto& [key, setting] : m_settings) {
        if (setting.press != m_engine.press.number)
            setting.visit = kNoId;
    }
}

void OwnSettings::handOver(Setting& setting, const std::string& givenPath, const GDataPtr& player) {
    const GDataPtr former = std::exchange(setting.owner, player);
    if (!former || former == player)
        return;
    GData& params = setting.object->params();
    const std::string path = pathOfStart(params, givenPath);
    setting.others[former] = valueAt(params, path);
    const auto own = setting.others.find(player);
    const Value& value = own != setting.others.end() ? own->second : setting.design;
    if (value || path.find('.') != path.npos)
        params.setValue(path, value.value_or(""));
    else
        params.removeAttr(path);
}

} // namespace tessarine::viewer
