#include "common/files/OtherComputers.h"

namespace tessarine {

// Here, a path leads only to what the user has connected.
Status checkComputer(const std::filesystem::path&, const std::filesystem::path&) {
    return {};
}

} // namespace tessarine
