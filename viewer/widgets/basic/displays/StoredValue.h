#pragma once

#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"

namespace tessarine::viewer {

/// The place in the options that a display's "game", "level" and "prof" name. Without a "level" or an options object
/// there is none: nothing is stored, and all reads as empty.
class StoredValue {
public:
    enum class Scope { Global, Player };

    /// `gameSuffix` follows a key that names a game.
    StoredValue(const GObject& display, Scope usualScope, std::string_view gameSuffix = {}) {
        const std::string game = display.getParamStr("game");
        const std::string level = display.getParamStr("level");
        m_options = level.empty() ? nullptr : display.engine().options();
        m_path = game.empty() ? level : game + '.' + level + std::string(gameSuffix);
        if (m_options && display.getParamBool("prof", usualScope == Scope::Player)) {
            m_path = m_options->playerPath(m_path);
            m_isPlayers = true;
        }
    }

    /// Whether there is such a place.
    explicit operator bool() const { return m_options != nullptr; }
    [[nodiscard]] bool isPlayers() const { return m_isPlayers; }
    /// As scripts name it, whoever plays.
    [[nodiscard]] std::string name() const {
        if (!m_options)
            return {};
        return m_isPlayers ? "p" + m_path.substr(m_path.find('.')) : m_path;
    }

    [[nodiscard]] std::string load(const std::string& suffix = {}) const {
        return m_options ? m_options->getStr(m_path + suffix) : std::string();
    }
    void save(std::string_view value, const std::string& suffix = {}) const {
        if (m_options)
            m_options->setStr(m_path + suffix, value);
    }

private:
    GOptions* m_options;
    std::string m_path;
    bool m_isPlayers = false;
};

} // namespace tessarine::viewer
