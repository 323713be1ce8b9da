#pragma once

#include "viewer/base/GData.h"

#include <map>

namespace tessarine::viewer {

class Engine;

/// Whose values an object has. It asks here whether another player has taken over since, and one who starts afresh
/// counts as another. What the same step gives to the new player is already his.
class KnownPlayer {
public:
    /// False while nobody is known, and without options.
    [[nodiscard]] bool hasChanged(const Engine& engine) const;
    /// Takes the current player for the known one from now on, and tells whether he is another.
    bool follow(const Engine& engine);
    /// Whether the current player has ever been the known one.
    [[nodiscard]] bool hasMet(const Engine& engine) const;
    /// His element of the options; null while nobody is known.
    [[nodiscard]] GDataPtr element() const { return m_met.empty() ? nullptr : m_met.back(); }

private:
    /// The known one is the last. Kept, so that no later player's element takes the place of one in memory.
    std::vector<GDataPtr> m_met;
};

/// Has, until the game is closed, the values of all players but the known one. His is where it is used.
template <typename T>
class OwnValues {
public:
    /// When another player has taken over: puts the value aside for the former one, and replaces it by what the new one
    /// has had, or else by a fresh one.
    bool follow(const Engine& engine, T& value, const T& fresh) {
        const GDataPtr former = m_player.element();
        if (!m_player.follow(engine))
            return false;
        m_others[former] = std::exchange(value, fresh);
        if (auto own = m_others.extract(m_player.element()))
            value = std::move(own.mapped());
        return true;
    }
    /// Whose value is in use; null before the first one.
    [[nodiscard]] GDataPtr player() const { return m_player.element(); }

private:
    KnownPlayer m_player;
    std::map<GDataPtr, T> m_others;
};

} // namespace tessarine::viewer
