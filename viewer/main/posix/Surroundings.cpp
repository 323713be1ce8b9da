#include "viewer/main/Surroundings.h"

#include <clocale>

namespace tessarine::viewer {

void prepareSurroundings() {
    // Or window titles, which are UTF-8, would be taken for Latin-1.
    std::setlocale(LC_CTYPE, "C.UTF-8");
}

} // namespace tessarine::viewer
