#pragma once

#include "viewer/core/GObject.h"

#include <optional>

namespace tessarine::viewer {

/// What a parameter was designed as that follows a player's value. It would hand what one player has on to the next.
class StartValue {
public:
    explicit StartValue(std::string_view key) : m_key(key) {}
    [[nodiscard]] std::string_view key() const { return m_key; }

    void write(GObject& object, const std::string& value) {
        if (!m_start)
            m_start = object.getParamStr(m_key);
        object.params().setValue(m_key, value);
        m_last = value;
    }
    /// Puts it back, unless something else has written the parameter since.
    void restore(GObject& object) const {
        if (m_start && object.getParamStr(m_key) == m_last)
            object.params().setValue(m_key, *m_start);
    }
    /// Puts it back for another player. True when the player is another.
    bool followPlayer(GObject& object) {
        if (!m_player.follow(object.engine()) || !m_start)
            return false;
        restore(object);
        return true;
    }

private:
    std::string_view m_key;
    std::optional<std::string> m_start;
    std::string m_last;
    KnownPlayer m_player;
};

} // namespace tessarine::viewer
