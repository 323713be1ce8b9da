#include "viewer/economy/EconomyClasses.h"

namespace tessarine::viewer {

void registerEconomyClasses(Engine&) {}

} // namespace tessarine::viewer
