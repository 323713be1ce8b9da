#pragma once

namespace tessarine::plugin {

/// Lets a game unload this library while its threads run. Where none of them could end during that, the library stays
/// until the game exits.
void prepareForUnloading();

} // namespace tessarine::plugin
