#include "viewer/core/options/Installation.h"

#include "viewer/base/Text.h"
#include "viewer/core/Engine.h"

#include <random>

namespace tessarine::viewer {
namespace {

struct Run : IGService {
    std::string id;
};

std::string newId() {
    // The game's own numbers are the same on two devices that start in the same second.
    std::random_device device;
    return formatText("d%08x%08x", device(), device());
}

} // namespace

std::string installId(OptionsStore& options) {
    if (options.getStr(kInstallId).empty())
        options.setStr(kInstallId, newId());
    return options.getStr(kInstallId);
}

std::string runId(Engine& engine) {
    std::string& id = engine.services.registerService<Run>().id;
    if (id.empty())
        id = newId();
    return id;
}

void forgetRunId(Engine& engine) {
    engine.services.registerService<Run>().id.clear();
}

} // namespace tessarine::viewer
