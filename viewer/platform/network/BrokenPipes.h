#pragma once

namespace tessarine::viewer {

/// From now on writing to a connection that the server has closed fails on this thread, and does not end the program.
void ignoreBrokenPipes();

} // namespace tessarine::viewer
