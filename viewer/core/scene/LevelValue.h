#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer {

/// Gives a game or its battle a level's value for one of its parameters. With none above 0 it has its own again.
void setForLevel(GObject& game, const std::string& key, int value);

} // namespace tessarine::viewer
