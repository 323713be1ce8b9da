#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer {

/// The parameters that a game makes its board from. A script that changes one of them wants the new board at once; any
/// other leaves the game in play as it is.
class BoardParams {
public:
    /// Since the last call.
    [[nodiscard]] bool haveChanged(const GObject& game, std::initializer_list<std::string_view> keys) {
        std::string values;
        for (const std::string_view key : keys)
            values.append(game.getParamStr(key)).append("\n");
        return std::exchange(m_values, values) != values;
    }

private:
    std::string m_values;
};

} // namespace tessarine::viewer
