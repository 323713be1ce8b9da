#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer {

/// Which board a game has, by the parameters from which it was made. One that is kept between visits asks here whether
/// they name another by now: "Level 2" on a map must not lead to the half-done level 1.
class KnownLevel {
public:
    KnownLevel(const GObject& game, std::vector<std::string_view> keys) : m_game(game), m_keys(std::move(keys)) {}

    /// False without a board.
    [[nodiscard]] bool hasChanged() const { return !m_values.empty() && m_values != values(); }
    /// A new board has been made.
    void follow() { m_values = values(); }
    void forget() { m_values.clear(); }

private:
    [[nodiscard]] std::vector<std::string> values() const {
        std::vector<std::string> all;
        for (const std::string_view key : m_keys)
            all.push_back(m_game.params().getValue(key));
        return all;
    }

    const GObject& m_game;
    std::vector<std::string_view> m_keys;
    std::vector<std::string> m_values;
};

} // namespace tessarine::viewer
