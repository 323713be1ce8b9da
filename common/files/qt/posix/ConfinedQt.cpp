#include "common/files/qt/ConfinedQt.h"

namespace tessarine {

void confineQt() {}

} // namespace tessarine
