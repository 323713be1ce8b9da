/*
 * Runs a visit to a screen in steps: fonts and the screen's own parameters first, then its stages
 * one at a time, then state 0 and a save of the options. The list of stages is shared by these
 * steps and by drawing, and it is rebuilt whenever the stages are attached. A flag set at the
 * beginning and cleared on leaving decides whether the objects are told to save.
 */
#include "viewer/core/scene/GScreen.h"

#include "viewer/base/Log.h"
#include "viewer/core/DrawScope.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/core/scene/GStage.h"
#include "viewer/media/fonts/IGFontManager.h"

#include <algorithm>
#include <numeric>

namespace tessarine::viewer {

GScreen::GScreen(Engine& engine, GDataPtr params) : GObject(engine, std::move(params)) {
    w = getParamFloat("w");
    h = getParamFloat("h");
    visibleArea = {0, 0, w, h};
    resetNextScrIds();
}

void GScreen::beginVisit() {
    // A screen that was not begun afresh has its stages attached by now and keeps them as they
    // are; neither the steps nor state 0 follow.
    if (!initScreen())
        return;
    while (!setChildrenStep()) {
    }
    finishInit();
}

bool GScreen::initScreen() {
    logMessage("\nGScreen::init > nm=%s", getNameOrUnknown());
    loadFonts();
    const bool fresh = GObject::init();
    attachStages();
    m_isVisited = true;
    if (!fresh)
        return false;
    m_nextStage = 0;
    for (GObject* stage : m_stages)
        stage->beginning().prepareVisit();
    return true;
}

/// Objects break their texts into lines as they begin, and so need the fonts by then.
void GScreen::loadFonts() {
    std::vector<int> fonts = listedIds("fonts");
    // Only a missing "fonts" element loads every font, with the ids from 0 to kFontCount - 1. One
    // that is there is taken at its word.
    if (!params().findChild("fonts")) {
        fonts.resize(IGFontManager::kFontCount);
        std::iota(fonts.begin(), fonts.end(), 0);
    }
    engine().fonts.loadResources(fonts);
}

void GScreen::attachStages() {
    m_stages.clear();
    for (const int stageId : stageIds()) {
        auto* stage = dynamic_cast<GStage*>(engine().objects.at(stageId));
        if (stage && addChild(*stage))
            m_stages.emplace_back(stage);
    }
    sortChildren();
}

bool GScreen::setChildrenStep() {
    // A stage that has gone meanwhile still uses up its step. With two stages the first call
    // returns false and the second true; without stages the first returns true.
    if (m_nextStage < m_stages.size()) {
        if (GObject* stage = m_stages[m_nextStage++])
            stage->beginning().initForVisit();
    }
    return m_nextStage >= m_stages.size();
}

void GScreen::finishInit() {
    sortChildren();
    // Until here the list follows the "stg" elements. From now on it has the order of the sorted
    // children, so draw keeps that order even when another screen has taken a stage.
    m_stages.assign(children().begin(), children().end());
    state(0);
    if (GOptions* options = engine().options())
        (void)options->save(this, CloudSave::No, "init");
}

void GScreen::getResources(ResourceLists& lists) {
    std::ranges::copy(listedIds("images"), std::back_inserter(lists.video));
    GObject::getResources(lists);
}

void GScreen::draw(IGRender& render) {
    const DrawScope scope(render, *this);
    if (std::ranges::none_of(m_stages, [this](GObject* stage) { return stage && stage->parent() != this; })) {
        GObject::draw(render);
        return;
    }
    // While the next screen loads it already holds the stages that the two share; they must not blink.
    for (GObject* stage : m_stages) {
        if (stage)
            stage->draw(render);
    }
}

bool GScreen::mouseOver(const PointerEvent& event) {
    const bool taken = GObject::mouseOver(event);
    // What is hovered and lets the event pass is still under the pointer.
    if (GObject* hovered = engine().hovered();
        !taken && hovered && !hovered->hitTest(hovered->screenToLocal(event.pos)))
        engine().setHovered(nullptr);
    return taken;
}

void GScreen::sayToAll(Broadcast message) {
    // After the player has left, nothing more is written from here, unless the screen is global.
    if ((message == Broadcast::Persist || message == Broadcast::Save) && !isInPlay())
        return;
    GObject::sayToAll(message);
    // Cleared only after the objects have heard the message, so they still count as in play while
    // they handle it.
    if (message == Broadcast::Leave)
        m_isVisited = false;
    // The objects hear the message itself first and are then told to persist what it has changed.
    if (message == Broadcast::Pause || message == Broadcast::Close)
        sayToAll(Broadcast::Persist);
}

std::vector<int> GScreen::stageIds() const {
    std::vector<int> ids;
    for (const GDataPtr& stage : params().findGroup("stg"))
        ids.push_back(stage->getInt("id", kNoId));
    return ids;
}

std::vector<int> GScreen::listedIds(std::string_view group) const {
    const GData* list = params().findChild(group);
    return list ? list->getIntArray("ids") : std::vector<int>();
}

IGColor GScreen::backgroundColor() const {
    return getParamColor("c", kBlack.argb());
}

void GScreen::resetNextScrIds() {
    m_nextScreenIds = listedIds("nextscr");
}

void GScreen::addNextScrId(int id) {
    if (!isNextScrId(id))
        m_nextScreenIds.push_back(id);
}

bool GScreen::isNextScrId(int id) const {
    return std::ranges::find(m_nextScreenIds, id) != m_nextScreenIds.end();
}

bool isInPlay(GObject& object) {
    const auto* screen = object.getRoot().as<GScreen>();
    return screen && screen->isInPlay();
}

} // namespace tessarine::viewer
