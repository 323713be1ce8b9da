#pragma once

namespace tessarine::viewer {

class Engine;

void registerSocialClasses(Engine& engine);
/// The analytics and the statistics. They come with the layout, so that any which the program has given the engine by
/// then are found before them.
void registerReportingServices(Engine& engine);

} // namespace tessarine::viewer
