#pragma once

namespace tessarine::viewer {

class Engine;

void registerBasicWidgets(Engine& engine);

} // namespace tessarine::viewer
