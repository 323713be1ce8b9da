#pragma once

#include "common/files/Result.h"
#include "viewer/core/services/IGService.h"

#include <filesystem>
#include <functional>
#include <set>
#include <string>

namespace tessarine::viewer {

class Engine;

/// For saves that cannot be read, as while another program holds them. The player may try again or quit; what he has
/// not got back then is not written over.
class SaveObstacle : public IGService {
public:
    /// Tells the player and waits. False when he would rather quit.
    using Ask = std::function<bool(const std::string& text)>;

    explicit SaveObstacle(Ask ask = [](const std::string&) { return false; }) : m_ask(std::move(ask)) {}

    /// Fails at once for a file that does not exist.
    static Result<std::string> read(Engine& engine, const std::filesystem::path& path);
    [[nodiscard]] static bool keeps(const Engine& engine, const std::filesystem::path& path);
    /// Whether it keeps the options, without which there is no game.
    [[nodiscard]] static bool stopsGame(const Engine& engine);

private:
    Ask m_ask;
    std::set<std::filesystem::path> m_kept;
};

} // namespace tessarine::viewer
