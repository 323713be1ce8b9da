/*
 * Makes GVideo known to the engine's factory, which keeps the widget classes.
 */
#include "viewer/widgets/video/VideoWidgets.h"

#include "viewer/core/Engine.h"
#include "viewer/widgets/video/GVideo.h"

namespace tessarine::viewer {

void registerVideoWidgets(Engine& engine) {
    engine.factory.Register<GVideo>();
}

} // namespace tessarine::viewer
