#pragma once

#include "viewer/core/Engine.h"

#include <map>

namespace tessarine::viewer {

/// What scripts have set belongs to who leaves the screen on which they did. From then on each player finds his own
/// again, and else what the designer wrote, until the game is closed or he starts afresh.
class OwnSettings : public IGService {
public:
    explicit OwnSettings(const Engine& engine) : m_engine(engine) {}
    /// Before a script sets a parameter.
    void note(GObject& object, const std::string& path);
    void onScreenChange() override;
    void onPlayerGone(std::optional<int> player) override;
    void onReload() override { m_settings.clear(); }

private:
    /// Nothing where there is no such parameter.
    using Value = std::optional<std::string>;
    struct Setting {
        Handle<GObject> object;
        Value design;
        GDataPtr owner;
        /// The visit in which it was set last.
        int visit = kNoId;
        int press = 0;
        std::map<GDataPtr, Value> others;
    };

    [[nodiscard]] GDataPtr currentPlayer() const;
    static void handOver(Setting& setting, const std::string& givenPath, const GDataPtr& player);

    const Engine& m_engine;
    /// By the object's id and the parameter's path.
    std::map<std::pair<int, std::string>, Setting> m_settings;
};

} // namespace tessarine::viewer
