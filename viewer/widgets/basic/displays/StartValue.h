#pragma once

#include "viewer/core/GObject.h"
#include "viewer/core/scene/DesignMark.h"

namespace tessarine::viewer {

/// What a parameter was designed as that follows a player's value. It would hand what one player has on to the next.
class StartValue {
public:
    explicit StartValue(std::string_view key) : m_key(key) {}
    [[nodiscard]] std::string_view key() const { return m_key; }

    void write(GObject& object, const std::string& value) {
        // Beside the value, since the object's saved copy and its clones begin with what a player has.
        if (!object.params().findAttr(startMark(m_key)))
            object.params().setAttr(startMark(m_key), object.getParamStr(m_key));
        object.params().setValue(m_key, value);
        m_last = value;
    }
    /// Whether something else has written the parameter since.
    [[nodiscard]] bool isGiven(const GObject& object) const {
        return !m_last.empty() && object.getParamStr(m_key) != m_last;
    }
    /// Puts it back, unless something else has written it.
    void restore(GObject& object) {
        if (!isGiven(object) && object.params().findAttr(startMark(m_key)))
            write(object, object.getParamStr(startMark(m_key)));
    }
    /// Puts it back and forgets it. What is set from now on is the next start.
    void end(GObject& object) {
        restore(object);
        object.params().removeAttr(startMark(m_key));
        m_last.clear();
    }
    /// Puts it back for another player. True when the player is another.
    bool followPlayer(GObject& object) {
        if (!m_player.follow(object.engine()) || !object.params().findAttr(startMark(m_key)))
            return false;
        restore(object);
        return true;
    }

private:
    std::string_view m_key;
    std::string m_last;
    KnownPlayer m_player;
};

} // namespace tessarine::viewer
