#pragma once

namespace tessarine::viewer {

class Engine;

void registerSocialClasses(Engine& engine);

} // namespace tessarine::viewer
