#include "viewer/core/Beginning.h"

#include "viewer/core/Engine.h"
#include "viewer/core/scene/GScreen.h"
#include "viewer/core/scene/OwnSettings.h"

namespace tessarine::viewer {

Beginning::Beginning(GObject& object) : m_object(object), m_isMemo(object.getParamBool("memo")) {}

bool Beginning::isFrozen() const {
    return m_isMemo && m_initCount > 0 && m_anewVisit != m_object.engine().navigation.visit;
}

void Beginning::ensureInit() {
    takeOver();
    if (std::exchange(m_awaitsVisit, false) || m_initCount == 0)
        initAnew();
}

void Beginning::initAnew() {
    m_isToBegin = true;
    m_object.init();
}

bool Beginning::startInit() {
    // Nobody prepares a screen.
    if (m_object.getType() == TypeCode::Screen)
        keepForPlayer();
    const bool frozen = isFrozen();
    const bool first = m_initCount++ == 0;
    if (first)
        becomeHis();
    m_isAnew = (std::exchange(m_isToBegin, false) || m_awaitsVisit || first) && !frozen;
    m_awaitsVisit = false;
    return frozen;
}

void Beginning::keepForPlayer() {
    const Engine& engine = m_object.engine();
    if (m_player.follow(engine) && m_isMemo)
        m_anewVisit = engine.navigation.visit;
    m_object.savedCopy().take();
}

void Beginning::prepareVisit() {
    // Before any child is initialised, since it may hold the child's values too.
    keepForPlayer();
    m_object.attachListedChildren();
    m_awaitsVisit = true;
    // Not in `start`, before which the battle that has ended a game may have begun anew.
    m_wasPlayedOut = std::exchange(m_isPlayEnded, false) || m_object.isPlayedOut();
    m_isAnew = !isFrozen() || m_wasPlayedOut;
    m_object.onScreenVisit();
    m_object.forEachChild([](GObject& child) { child.beginning().prepareVisit(); });
}

void Beginning::initForVisit() {
    ensureInit();
    m_object.forEachChild([](GObject& child) { child.beginning().initForVisit(); });
    m_object.sortChildren();
}

void Beginning::start() {
    const bool isKept = std::exchange(m_isStarted, true) && isFrozen();
    const bool isPlayedOut = std::exchange(m_wasPlayedOut, false) || m_object.isPlayedOut();
    m_isAnew = !isKept || isPlayedOut;
    if (isKept && isPlayedOut)
        m_object.renew();
    (void)m_shownTo.follow(m_object.engine());
    m_object.start();
}

void Beginning::startNew() {
    ensureInit();
    m_object.start();
    m_isStarted = true;
}

bool Beginning::wasShown() const {
    const Engine& engine = m_object.engine();
    return engine.options() ? m_shownTo.hasMet(engine) : m_initCount > 0;
}

void Beginning::endPlay(bool visitFollows) {
    const auto* screen = m_object.getRoot().as<GScreen>();
    const bool isInView = screen && m_object.engine().navigation.isInView(screen->id());
    m_isPlayEnded = m_isStarted && (visitFollows || !isInView);
    if (!m_isStarted || m_isPlayEnded)
        return;
    // What has been set is part of it, and must not have it begin once more.
    m_object.init();
    m_isAnew = true;
    m_object.reset();
    m_object.start();
}

void Beginning::takeOver() {
    // Whoever begins anew does so with all that he holds.
    if (GObject* parent = m_object.parent())
        parent->beginning().takeOver();
    m_object.savedCopy().takeElsewhere();
    if (m_isMemo && passesOn())
        beginElsewhere();
}

bool Beginning::passesOn() {
    const Engine& engine = m_object.engine();
    if (m_object.isDestroyed() || m_initCount == 0 || engine.stateChanges.isChanging(m_object))
        return false;
    const auto* screen = m_object.getRoot().as<GScreen>();
    // What nobody ever sees goes on for all.
    const bool isUnseen = screen && screen->isGlobal() && !m_object.getStage().beginning().m_isStarted;
    const bool isInView = screen && engine.navigation.isInView(screen->id());
    return !isInView && !isUnseen && m_player.follow(engine);
}

void Beginning::beginElsewhere() {
    Engine& engine = m_object.engine();
    // What was taken along is where it was designed again once he comes there.
    if (GObject* parent = m_object.parent();
        parent && !parent->as<GScreen>() && !parent->isHomeOf(m_object) && engine.objects.isSceneId(m_object.id()))
        m_object.detach();
    engine.services.registerService<OwnSettings>(engine).followPlayer(m_object);
    m_anewVisit = engine.navigation.visit;
    prepareVisit();
    initForVisit();
    // His visit may come next, and finds it as it is by then.
    std::vector<GObject*> begun = m_object.descendants();
    begun.push_back(&m_object);
    for (GObject* object : begun) {
        object->beginning().m_anewVisit = kNoId;
        object->beginning().m_isStarted = false;
    }
}

void Beginning::becomeHis() {
    (void)m_player.follow(m_object.engine());
}

bool Beginning::isOfFormerPlayer() const {
    return m_player.hasChanged(m_object.engine());
}

} // namespace tessarine::viewer
