#pragma once

#include "viewer/core/Engine.h"
#include "viewer/core/options/KnownPlayer.h"

namespace tessarine::viewer {

class GScreen;

/// What scripts and objects have set belongs to who plays as the step ends in which they did. From the next screen on
/// each player finds his own again, and else what the designer wrote, until the game is closed or he starts afresh. The
/// screen on which he was chosen stays as it is, since its scripts may count on what they have set. Only what is kept
/// when the game is closed is his at once, there and on global screens, or the former player would get what he does
/// now.
class OwnSettings : public IGService {
public:
    explicit OwnSettings(const Engine& engine) : m_engine(engine) {}
    /// Before a parameter is set.
    void note(GObject& object, const std::string& path);
    /// Before one gets what its player has had as the game was closed. It stays his, whoever plays as the step ends.
    void noteKept(GObject& object, const std::string& path) { (void)settingOf(object, path); }
    /// Gives an object and all in it to who plays now, before the next screen does.
    void followPlayer(const GObject& ancestor);
    /// Whether anything has set a parameter since the game was loaded.
    [[nodiscard]] bool isSet(const GObject& object, const std::string& path) const;
    /// What a parameter was before anything has set it. Nothing where there was none.
    [[nodiscard]] std::optional<std::string> designOf(const GObject& object, const std::string& path) const;
    /// Whose value a parameter has; null when nothing has set it since the game was loaded.
    [[nodiscard]] GDataPtr ownerOf(const GObject& object, const std::string& path) const;
    void update(int) override { endStep(); }
    void onScreenChange() override;
    void onReload() override;

private:
    /// Nothing where there is no such parameter.
    using Value = std::optional<std::string>;
    /// An object's id and the parameter's path.
    using Key = std::pair<int, std::string>;
    struct Setting {
        Handle<GObject> object;
        Value design;
        OwnValues<Value> values;
        /// As the present step found it.
        Value former;
    };

    /// Null for what belongs to nobody.
    Setting* settingOf(GObject& object, const std::string& path);
    void endStep();
    /// Gives to another player what is kept for him when the game is closed.
    void changePlayer();
    void followPlayer(Setting& setting, const std::string& path) const;
    /// Each of what the step has set becomes what it was before, or the other way round.
    void exchange(const std::vector<Key>& latest);

    const Engine& m_engine;
    KnownPlayer m_player;
    std::map<Key, Setting> m_settings;
    /// What the present step has set.
    std::vector<Key> m_latest;
};

} // namespace tessarine::viewer
