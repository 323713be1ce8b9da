/*
 * Declares the registration of the table widgets, with Engine only forward-declared.
 */
#pragma once

namespace tessarine::viewer {

class Engine;

void registerTableWidgets(Engine& engine);

} // namespace tessarine::viewer
