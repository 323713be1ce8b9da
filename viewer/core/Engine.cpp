/*
 * Sets up what the objects of a game share and gives them short ways to reach it. The constructor
 * registers the core classes, so that the factory can build them when a layout is read. Lookups,
 * sounds, texts and analytics pass through here, and a missing sound manager, text table or
 * analytics service leads to a neutral result instead of a failure.
 */
#include "viewer/core/Engine.h"

#include "viewer/base/Log.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/core/scene/GControls.h"
#include "viewer/core/scene/GGlobalTimer.h"
#include "viewer/core/scene/GGroup.h"
#include "viewer/core/scene/GStage.h"
#include "viewer/core/scene/GStatesManager.h"
#include "viewer/core/script/GMachine.h"
#include "viewer/media/resources/GResTxt.h"
#include "viewer/media/sound/ISoundManager.h"

namespace tessarine::viewer {

Engine::Engine(Host& host, GameClock& clock, const GameConfig& config, GRes& resources, IGResImg& images,
               IGFontManager& fonts)
    : host(host), clock(clock), config(config), resources(resources), images(images), fonts(fonts), cursor(images),
      programStartTime(clock.now()), activeSinceTime(programStartTime) {
    factory.Register<GStage>();
    factory.Register<GMachine>();
    factory.Register<GMachine>("mwindow");
    factory.Register<GGroup>();
    factory.Register<GControls>();
    factory.Register<GGlobalTimer>();
    factory.Register<GStatesManager>();
    factory.Register<GOptions>();
}

Engine::~Engine() {
    // Left to the member destructors, the objects would outlive `singletons`, `navigation`,
    // `cursor` and the rest declared after them. Here they go while the whole engine still stands,
    // services included.
    objects.reset(0);
    services.destroyAll();
}

GObject* Engine::getObject(int id, bool (*accepts)(GObject&)) const {
    if (id < kNoId || id >= objects.size())
        logMessage("\nGObject::getObject ERROR: id=%d incorrect. Possible memory leak\n!!!", id);
    GObject* object = objects.at(id);
    // A group's id stands for its members, so the group itself is not put to the test.
    if (const auto* group = dynamic_cast<GGroup*>(object))
        return group->pick(accepts);
    return object && accepts(*object) ? object : nullptr;
}

GOptions* Engine::options() const {
    GOptions* options = singletons.options;
    if (options)
        options->ensureInit();
    return options;
}

void Engine::setHovered(GObject* object) {
    // The new object is stored before the former one is told, so `onHoverLost` already finds it in
    // `hovered()`.
    if (GObject* former = std::exchange(m_hovered, object); former && former != object)
        former->onHoverLost();
}

int Engine::playSound(int id, bool loop) const {
    // What is merely done again, for the player to find it so, makes no sound.
    return sound && id >= 0 && !telling.isAgain ? sound->playSound(id, {.loop = loop}) : ISoundManager::kNoChannel;
}

bool Engine::isSoundPlaying(int channel) const {
    return sound && sound->isPlaying(channel);
}

void Engine::stopSoundChannel(int channel, int fadeMs) const {
    if (sound && channel >= 0)
        sound->stopSound(channel, fadeMs);
}

std::string Engine::getText(int row, int part) const {
    return texts ? texts->getText(row, part) : std::string();
}

void Engine::logEvent(const std::string& name, const IAnalytics::Parameters& parameters, EventTargets targets) const {
    if (auto* analytics = services.find<IAnalytics>())
        analytics->logEvent(name, parameters, targets, false);
}

} // namespace tessarine::viewer
