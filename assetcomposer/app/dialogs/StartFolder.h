#pragma once

#include "common/environment/Programs.h"

namespace tessarine::assets {

/// Where choosing starts while nothing better is known: beside the program's folder.
[[nodiscard]] inline QString defaultStartFolder() {
    return programFolder() + "/..";
}

} // namespace tessarine::assets
