#pragma once

#include "viewer/core/GObject.h"

#include <optional>

namespace tessarine::viewer {

/// A parameter that follows a stored value. It knows what it was designed as, which it goes back to for a player who
/// has none yet, and what was last seen in the store: another display, a script, a patch or a deletion may change that.
class StartValue {
public:
    explicit StartValue(std::string_view key) : m_key(key) {}
    [[nodiscard]] std::string_view key() const { return m_key; }

    void write(GObject& object, const std::string& value) {
        // Beside the value, since the object's saved copy and its clones begin with what a player has.
        if (!object.params().findAttr(startKey()))
            object.params().setAttr(startKey(), object.getParamStr(m_key));
        object.params().setValue(m_key, value);
        m_last = value;
    }
    /// Whether something else has written the parameter since.
    [[nodiscard]] bool isGiven(const GObject& object) const {
        return !m_last.empty() && object.getParamStr(m_key) != m_last;
    }
    /// Puts it back, unless something else has written it.
    void restore(GObject& object) {
        if (!isGiven(object) && object.params().findAttr(startKey()))
            write(object, object.getParamStr(startKey()));
    }
    /// Puts it back for another player. True when the player is another.
    bool followPlayer(GObject& object) {
        if (!m_player.follow(object.engine()) || !object.params().findAttr(startKey()))
            return false;
        restore(object);
        return true;
    }

    void noteStored(std::string stored) { m_stored = std::move(stored); }
    /// What somebody else has stored since, or the start when that was deleted.
    [[nodiscard]] std::optional<std::string> news(const GObject& object, const std::string& stored) const {
        if (!m_stored || *m_stored == stored)
            return std::nullopt;
        return stored.empty() ? object.getParamStr(startKey()) : stored;
    }

private:
    [[nodiscard]] std::string startKey() const { return std::string(m_key) + "_start"; }

    std::string_view m_key;
    std::optional<std::string> m_stored;
    std::string m_last;
    KnownPlayer m_player;
};

} // namespace tessarine::viewer
