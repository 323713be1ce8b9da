#include "viewer/core/options/Installation.h"

#include "viewer/base/Text.h"

#include <random>

namespace tessarine::viewer {

std::string installId(OptionsStore& options) {
    if (options.getStr(kInstallId).empty()) {
        // The game's own numbers are the same on two devices that start in the same second.
        std::random_device device;
        options.setStr(kInstallId, formatText("d%08x%08x", device(), device()));
    }
    return options.getStr(kInstallId);
}

} // namespace tessarine::viewer
