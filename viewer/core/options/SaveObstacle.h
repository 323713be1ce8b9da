#pragma once

#include "viewer/core/services/IGService.h"

#include <functional>
#include <string>

namespace tessarine::viewer {

/// For a saved game that cannot be read, as while another program holds it. Once the player has chosen to quit, nothing
/// is written over it.
class SaveObstacle : public IGService {
public:
    /// Tells the player and waits. False when he would rather quit.
    using Ask = std::function<bool(const std::string& text)>;

    explicit SaveObstacle(Ask ask = [](const std::string&) { return false; }) : m_ask(std::move(ask)) {}

    [[nodiscard]] bool isRemoved(const std::string& text) {
        m_stopsGame = !m_ask(text);
        return !m_stopsGame;
    }
    [[nodiscard]] bool stopsGame() const { return m_stopsGame; }

private:
    Ask m_ask;
    bool m_stopsGame = false;
};

} // namespace tessarine::viewer
