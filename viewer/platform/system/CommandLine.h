#pragma once

#include "common/files/Result.h"
#include "viewer/media/GameConfig.h"

#include <cstdint>
#include <optional>
#include <span>
#include <string>

namespace tessarine::viewer {

/// What the editor passes to try a project out. A player's copy gets no arguments.
struct CommandLine {
    /// Options are "--name value" or "--name=value".
    static Result<CommandLine> parse(std::span<const std::string> arguments);
    [[nodiscard]] static const char* usage();

    /// Replaces the settings that have an option of their own.
    void applyTo(GameConfig& config) const;

    /// Where the device file and the project lie.
    std::string folder;
    /// Positions, from 0.
    std::optional<int> screen;
    std::optional<int> layout;
    std::optional<int> width;
    std::optional<int> height;
    /// Where the game's clock starts, in seconds since 1970.
    std::optional<std::int64_t> time;
    std::string debuggerHost;
    std::optional<int> debuggerPort;
    bool help = false;
};

} // namespace tessarine::viewer
