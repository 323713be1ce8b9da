/*
 * Builds stages, screens and the objects nested in them from layout elements and enters each one
 * in the engine's id table. A stage brings its whole tree of "obj" elements at once, while a
 * screen is only placed and listed for navigation. Every element passes the same id check first,
 * so the earlier of two elements with one id wins and the later one is reported.
 */
#include "viewer/core/scene/SceneBuilder.h"

#include "viewer/core/Engine.h"
#include "viewer/core/scene/GScreen.h"
#include "viewer/core/scene/GStage.h"

namespace tessarine::viewer {

GStage* SceneBuilder::createStage(const GDataPtr& element, const std::string& fileName) {
    if (!checkId(*element, "stg", fileName))
        return nullptr;
    auto& stage = m_engine.create<GStage>(element);
    m_engine.objects.place(stage);
    createSceneObjects(*element, fileName);
    return &stage;
}

GScreen* SceneBuilder::createScreen(const GDataPtr& element, const std::string& fileName) {
    if (!checkId(*element, "scr", fileName))
        return nullptr;
    auto& screen = m_engine.create<GScreen>(element);
    m_engine.objects.place(screen);
    m_engine.navigation.screenIds.push_back(screen.id());
    m_engine.navigation.screenNames.push_back(screen.name());
    return &screen;
}

void SceneBuilder::createSceneObjects(const GData& parent, const std::string& fileName) {
    for (const GDataPtr& element : parent.findGroup("obj")) {
        // The elements nested in a refused one are left out with it.
        if (!checkId(*element, "obj", fileName))
            continue;
        if (GObject* object = m_engine.factory.Create(element->getStr("type"), m_engine, element)) {
            m_engine.objects.place(*object);
            // The object is in the table by now, but its nested elements are not built yet.
            object->onLoaded();
        }
        // This also runs when the factory returns null, so a type it can't create doesn't cost the
        // nested objects.
        createSceneObjects(*element, fileName);
    }
}

bool SceneBuilder::checkId(const GData& element, const char* kind, const std::string& fileName) {
    const int id = element.getInt("id", kNoId);
    const bool usable = m_engine.objects.isSceneId(id) && !m_engine.objects.at(id);
    if (!usable)
        m_errors.push_back(formatText("loadLayout> wrong %s id =%d in file %s", kind, id, fileName.c_str()));
    return usable;
}

} // namespace tessarine::viewer
