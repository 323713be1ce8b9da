#pragma once

#include "viewer/base/GData.h"

namespace tessarine::viewer {

/// Who has a parameter for a while, each over those before: the monster that is fought on a board, the skill level of a
/// monster, a location or a board, and a level.
enum class Setter { Monster, Skill, Level };

/// Gives a game or its battle a level's value for one of its parameters. Before that it has back what it had without
/// the last one, and so it stays when the value is empty. What somebody else has set since is left alone.
void setForLevel(GData& params, const std::string& path, const std::string& value, Setter setter = Setter::Level);
/// For a limit, which is none unless it is above 0.
inline void setForLevel(GData& params, const std::string& path, int limit, Setter setter = Setter::Level) {
    setForLevel(params, path, limit > 0 ? std::to_string(limit) : std::string(), setter);
}

} // namespace tessarine::viewer
