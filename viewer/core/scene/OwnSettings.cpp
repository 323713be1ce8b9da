/*
 * Swaps the values of set parameters when another player takes over. note() must run before a
 * parameter changes, since it captures the design on first contact and the value from before the
 * step. endStep, run at each update and before a screen change, then credits what the step has set
 * to whoever plays by then. Other settings follow the player on the next screen, or at once if a
 * saved copy covers their object and it is in play.
 */
#include "viewer/core/scene/OwnSettings.h"

#include "viewer/core/options/GOptions.h"
#include "viewer/core/scene/DesignMark.h"
#include "viewer/core/scene/GScreen.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

/// An object that has a parameter follow a stored value keeps beside it what the designer or a script has it begin
/// with. That is what was set.
std::optional<std::string> valueAt(const GData& params, const std::string& path) {
    // The start mark goes first: beside a followed value, the plain attribute holds what the
    // object follows and not what was set.
    const std::string* start = params.findAttr(startMark(path));
    const std::string* value = start ? start : params.findValue(path);
    return value ? std::optional(*value) : std::nullopt;
}

// Mirrors valueAt, so that a value read by one can be put back by the other. Nothing removes a
// plain attribute, but empties a start mark or a path with a dot: nothing for "val" drops it,
// nothing for "a.b" writes "".
void write(GData& params, const std::string& path, const std::optional<std::string>& value) {
    if (params.findAttr(startMark(path)))
        params.setAttr(startMark(path), value.value_or(""));
    else if (value || path.find('.') != path.npos)
        params.setValue(path, value.value_or(""));
    else
        params.removeAttr(path);
}

/// Whether another player has his own there without a visit.
bool isHisAtOnce(GObject& object) {
    return object.savedCopy().hasObject() && isInPlay(object);
}

} // namespace

OwnSettings::Setting* OwnSettings::settingOf(GObject& object, const std::string& path) {
    // The options are the player's by themselves. Clones come and go, and their ids with them.
    if (object.getType() == TypeCode::Options || !m_engine.objects.isSceneId(object.id()))
        return nullptr;
    const Key key{object.id(), path};
    Setting& setting = m_settings[key];
    // A new entry has no object yet, and a known id may by now belong to another object. Both
    // start over with the present value as design, which is why this has to happen before the
    // change.
    if (setting.object != &object)
        setting = {.object = &object, .design = valueAt(object.params(), path)};
    // What the present step sets is his already.
    if (std::ranges::count(m_latest, key) == 0)
        followPlayer(setting, path);
    return &setting;
}

void OwnSettings::note(GObject& object, const std::string& path) {
    const Key key{object.id(), path};
    Setting* setting = settingOf(object, path);
    if (!setting || std::ranges::count(m_latest, key) > 0)
        return;
    // Read after settingOf, which may just have written the present player's value. A second call
    // in the same step returns above, so this stays the value from before the first change.
    setting->former = valueAt(object.params(), path);
    m_latest.push_back(key);
}

void OwnSettings::endStep() {
    const std::vector<Key> latest = m_latest;
    for (const Key& key : latest) {
        Setting& setting = m_settings[key];
        // What is set now stays. Who played as the step began gets back what he had.
        Value former = setting.former;
        // A copy goes in because follow may alter its argument, while exchange still needs
        // setting.former as it was.
        setting.values.follow(m_engine, former, {});
    }
    if (m_player.follow(m_engine)) {
        // Had the step changed a value from 3 to 5, this writes 3 and keeps 5 in former. The
        // former player's state is thus in place while changePlayer runs, and the second exchange
        // brings 5 back.
        exchange(latest);
        changePlayer();
        exchange(latest);
        for (const Key& key : latest) {
            if (GObject* object = m_settings[key].object; object && isHisAtOnce(*object))
                object->readField(key.second);
        }
    }
    m_latest.clear();
}

void OwnSettings::changePlayer() {
    std::vector<GScreen*> screens;
    for (const int id : m_engine.navigation.screenIds) {
        if (auto* screen = m_engine.getObject<GScreen>(id); screen && screen->isInPlay())
            screens.push_back(screen);
    }
    // Has to come before the two loops below: the parameters still hold the former player's
    // values, and take() has not yet moved the saved copies on to the files of the new one.
    for (GScreen* screen : screens)
        screen->sayToAll(Broadcast::Persist);
    for (auto& [key, setting] : m_settings) {
        if (setting.object && isHisAtOnce(*setting.object))
            followPlayer(setting, key.second);
    }
    for (GScreen* screen : screens) {
        for (GObject* object : screen->descendants())
            object->savedCopy().take();
    }
}

void OwnSettings::exchange(const std::vector<Key>& latest) {
    for (const Key& key : latest) {
        if (Setting& setting = m_settings[key]; setting.object) {
            GData& params = setting.object->params();
            const Value value = valueAt(params, key.second);
            write(params, key.second, std::exchange(setting.former, value));
        }
    }
}

void OwnSettings::onScreenChange() {
    // Credits the last step to its player first. This also empties m_latest, so the loop need not
    // spare any setting.
    endStep();
    for (auto& [key, setting] : m_settings) {
        if (setting.object)
            followPlayer(setting, key.second);
    }
}

void OwnSettings::followPlayer(const GObject& ancestor) {
    for (auto& [key, setting] : m_settings) {
        // What the present step sets is his already.
        if (setting.object && setting.object->isWithin(ancestor) && std::ranges::count(m_latest, key) == 0)
            followPlayer(setting, key.second);
    }
}

bool OwnSettings::isSet(const GObject& object, const std::string& path) const {
    const auto setting = m_settings.find({object.id(), path});
    // The id alone is not enough, since the entry may stem from an earlier object with the same
    // id.
    return setting != m_settings.end() && setting->second.object.get() == &object;
}

std::optional<std::string> OwnSettings::designOf(const GObject& object, const std::string& path) const {
    return isSet(object, path) ? m_settings.at({object.id(), path}).design : valueAt(object.params(), path);
}

GDataPtr OwnSettings::ownerOf(const GObject& object, const std::string& path) const {
    const Key key{object.id(), path};
    const auto setting = m_settings.find(key);
    if (setting == m_settings.end())
        return nullptr;
    GOptions* options = m_engine.options();
    // What the present step sets is his already.
    return options && std::ranges::count(m_latest, key) > 0 ? options->sharedPlayerGroup()
                                                            : setting->second.values.player();
}

void OwnSettings::onReload() {
    m_settings.clear();
    m_latest.clear();
    m_player = {};
}

void OwnSettings::followPlayer(Setting& setting, const std::string& path) const {
    GObject& object = *setting.object;
    // Goes in as what the former player leaves behind and comes out as what the present one is to
    // have, with the design to fall back on.
    Value value = valueAt(object.params(), path);
    if (!setting.values.follow(m_engine, value, setting.design))
        return;
    write(object.params(), path, value);
    // Else his next visit does.
    if (isInPlay(object))
        object.readField(path);
}

} // namespace tessarine::viewer
