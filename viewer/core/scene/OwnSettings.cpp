#include "viewer/core/scene/OwnSettings.h"

#include "viewer/core/scene/GScreen.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

std::optional<std::string> valueAt(const GData& params, const std::string& path) {
    return params.hasPath(path) ? std::optional(params.getValue(path)) : std::nullopt;
}

constexpr std::string_view kStart = "_start";

/// An object that has a parameter follow a stored value keeps beside it what the designer or a script has it begin
/// with.
std::string pathOfStart(const GData& params, const std::string& path) {
    const std::string start = path + std::string(kStart);
    return params.hasPath(start) ? start : path;
}

void write(GData& params, const std::string& path, const std::optional<std::string>& value) {
    if (value || path.find('.') != path.npos)
        params.setValue(path, value.value_or(""));
    else
        params.removeAttr(path);
}

bool isOnGlobalScreen(GObject& object) {
    const auto* screen = object.getRoot().as<GScreen>();
    return screen && screen->isGlobal();
}

} // namespace

void OwnSettings::note(GObject& object, const std::string& path) {
    // The options are the player's by themselves. Clones come and go, and their ids with them.
    if (object.getType() == TypeCode::Options || !m_engine.objects.isSceneId(object.id()) || path.ends_with(kStart))
        return;
    const Key key{object.id(), path};
    Setting& setting = m_settings[key];
    if (setting.object != &object)
        setting = {.object = &object, .design = valueAt(object.params(), pathOfStart(object.params(), path))};
    if (std::ranges::count(m_latest, key) > 0)
        return;
    followPlayer(setting, path);
    setting.former = valueAt(object.params(), pathOfStart(object.params(), path));
    m_latest.push_back(key);
}

void OwnSettings::endStep() {
    const std::vector<Key> latest = std::exchange(m_latest, {});
    const bool isAnother = m_player.follow(m_engine);
    if (isAnother) {
        exchange(latest);
        for (GScreen* screen : globalScreens())
            screen->sayToAll(Broadcast::Persist);
        exchange(latest);
    }
    for (const Key& key : latest) {
        Setting& setting = m_settings[key];
        // What is set now stays. Who played as the step began gets back what he had.
        setting.values.follow(m_engine, setting.former, {});
    }
    if (!isAnother)
        return;
    for (auto& [key, setting] : m_settings) {
        if (setting.object && setting.object->isSaved() && isOnGlobalScreen(*setting.object))
            followPlayer(setting, key.second);
    }
    for (GScreen* screen : globalScreens()) {
        for (GObject* object : screen->descendants())
            object->keepForPlayer();
    }
}

void OwnSettings::exchange(const std::vector<Key>& latest) {
    for (const Key& key : latest) {
        if (Setting& setting = m_settings[key]; setting.object) {
            GData& params = setting.object->params();
            const std::string path = pathOfStart(params, key.second);
            const Value value = valueAt(params, path);
            write(params, path, std::exchange(setting.former, value));
        }
    }
}

std::vector<GScreen*> OwnSettings::globalScreens() const {
    std::vector<GScreen*> screens;
    for (const int id : m_engine.navigation.screenIds) {
        if (auto* screen = m_engine.getObject<GScreen>(id); screen && screen->isGlobal())
            screens.push_back(screen);
    }
    return screens;
}

void OwnSettings::onScreenChange() {
    endStep();
    for (auto& [key, setting] : m_settings) {
        if (setting.object)
            followPlayer(setting, key.second);
    }
}

void OwnSettings::onReload() {
    m_settings.clear();
    m_latest.clear();
    m_player = {};
}

void OwnSettings::followPlayer(Setting& setting, const std::string& givenPath) const {
    GObject& object = *setting.object;
    const std::string path = pathOfStart(object.params(), givenPath);
    Value value = valueAt(object.params(), path);
    if (!setting.values.follow(m_engine, value, setting.design))
        return;
    write(object.params(), path, value);
    // Nobody visits a global screen.
    if (isOnGlobalScreen(object))
        object.readField(path);
}

} // namespace tessarine::viewer
