/*
 * Ties actions to the player's visits by putting small helper objects on a screen as its children.
 * The screen starts them and runs their timers, and they call a stored act or pass the call on to
 * an object elsewhere. Acts that must run on whichever screen the player is go into a service of
 * the engine instead. Which screen an object belongs to can be read from the stages' parameters,
 * so it is known even before the object stands in a tree.
 */
#include "viewer/economy/common/Screens.h"

#include "viewer/core/Engine.h"

#include <list>

namespace tessarine::viewer::economy {
namespace {

/// Lies on a screen until the player has seen that for a moment.
class Visitor : public GObject {
public:
    Visitor(Engine& engine, GDataPtr params, std::function<void()> act)
        : GObject(engine, std::move(params)), m_act(std::move(act)) {}

    // Takes no touch, so that it does not get in the way of the screen's own objects.
    bool hitTest(GVec2f) override { return false; }

    void timer(float dt) override {
        constexpr float kDelayMs = 300;
        // Frame times add up in milliseconds: with frames of 100 ms it acts in the third.
        m_time += dt;
        if (m_time < kDelayMs)
            return;
        destroy();
        m_act();
    }

private:
    const std::function<void()> m_act;
    float m_time = 0;
};

/// Stands on a screen for an object that is on none.
class Proxy : public GObject {
public:
    Proxy(Engine& engine, GDataPtr params, GObject& object) : GObject(engine, std::move(params)), m_object(&object) {
        // Above the stages, so that their objects have started before.
        z = std::numeric_limits<float>::max();
    }

    bool hitTest(GVec2f) override { return false; }

    void start() override {
        // The handle is asked at each call, since the object may be gone before the screen is.
        if (m_object)
            m_object->start();
    }

    void timer(float dt) override {
        if (m_object)
            m_object->timer(dt);
    }

private:
    const Handle<GObject> m_object;
};

/// Stands on a screen to hear of each visit.
class Greeter : public GObject {
public:
    Greeter(Engine& engine, GDataPtr params, std::function<void()> act)
        : GObject(engine, std::move(params)), m_act(std::move(act)) {
        z = std::numeric_limits<float>::max();
    }

    bool hitTest(GVec2f) override { return false; }
    void start() override { m_act(); }

private:
    const std::function<void()> m_act;
};

/// Lets objects go on while the player is on a screen without them.
class EachFrame : public IGService {
public:
    void add(GObject& object, std::function<void()> act) { m_acts.emplace_back(&object, std::move(act)); }
    void onReload() override { m_acts.clear(); }
    void update(int) override {
        // Appending to a list leaves the running iterator valid, and what an act adds is reached
        // in this same pass.
        for (const auto& [object, act] : m_acts) {
            if (object)
                act();
        }
    }

private:
    /// An act may add others.
    std::list<std::pair<Handle<GObject>, std::function<void()>>> m_acts;
};

void addListedIds(const GData& element, std::set<int>& ids) {
    // Objects nest, so each child is searched for further ones. A child without an id puts kNoId
    // into the set.
    for (const GDataPtr& child : element.findGroup("obj")) {
        ids.insert(child->getInt("id", kNoId));
        addListedIds(*child, ids);
    }
}

} // namespace

std::set<int> objectsOf(const GScreen& screen) {
    std::set<int> ids;
    for (const int stageId : screen.stageIds()) {
        if (const GObject* stage = screen.engine().objects.at(stageId))
            addListedIds(stage->params(), ids);
    }
    return ids;
}

GScreen* screenOf(GObject& object) {
    const Engine& engine = object.engine();
    // The tree answers first. An object that is in none yet, or under a global screen, is looked
    // for in the layout, and the first screen that lists it wins.
    if (auto* root = object.getRoot().as<GScreen>(); root && !root->isGlobal())
        return root;
    for (const int screenId : engine.navigation.screenIds) {
        auto* screen = engine.getObject<GScreen>(screenId);
        if (screen && !screen->isGlobal() && objectsOf(*screen).contains(object.id()))
            return screen;
    }
    return nullptr;
}

void whenSeen(GScreen& screen, std::function<void()> act) {
    screen.addChild(screen.engine().create<Visitor>(nullptr, std::move(act)));
}

void atEachVisit(GScreen& screen, std::function<void()> act) {
    screen.addChild(screen.engine().create<Greeter>(nullptr, std::move(act)));
}

void accompany(GScreen& screen, GObject& object) {
    screen.addChild(screen.engine().create<Proxy>(nullptr, object));
}

void inEachFrame(GObject& object, std::function<void()> act) {
    object.engine().services.registerService<EachFrame>().add(object, std::move(act));
}

void openWhenSeen(GObject& window, std::function<void()> open) {
    GScreen* screen = screenOf(window);
    // With no screen found, or with the current one, the act runs before this returns. Otherwise
    // it is kept for later, so it must not refer to the caller's locals.
    if (screen && screen->id() != window.engine().navigation.currentScreenId)
        whenSeen(*screen, std::move(open));
    else
        open();
}

} // namespace tessarine::viewer::economy
