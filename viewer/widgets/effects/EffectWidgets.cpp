/*
 * Registers the two widget classes with the engine's factory, which has to happen before it can
 * make them.
 */
#include "viewer/widgets/effects/EffectWidgets.h"

#include "viewer/core/Engine.h"
#include "viewer/widgets/effects/GEffect.h"
#include "viewer/widgets/effects/GEraser.h"

namespace tessarine::viewer {

void registerEffectWidgets(Engine& engine) {
    engine.factory.Register<GEffect>();
    engine.factory.Register<GEraser>();
}

} // namespace tessarine::viewer
