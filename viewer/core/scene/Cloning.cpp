/*
 * Makes a second object tree from a first one's parameters. Ids are replaced throughout the copied
 * element before any object is created from it, and each pair of old and new id is kept. With
 * these pairs the commands in the copy, which still name the old ids, are turned to its own parts.
 */
#include "viewer/core/scene/Cloning.h"

#include "viewer/core/Engine.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

// The last id given is passed on to the search, since none of these objects is in the table yet.
void renumber(GData& element, ObjectTable& objects, GObject::CloneIds& ids) {
    const int id = objects.freeCloneId(ids.empty() ? kNoId : ids.back().second);
    ids.emplace_back(element.getInt("id", kNoId), id);
    element.setValueInt("id", id);
    for (const GDataPtr& child : element.findGroup("obj"))
        renumber(*child, objects, ids);
}

void createListed(Engine& engine, const GData& element) {
    for (const GDataPtr& child : element.findGroup("obj")) {
        // Where one cannot be created, those listed below it still are.
        if (GObject* object = engine.factory.Create(child->getStr("type"), engine, child))
            engine.objects.place(*object);
        createListed(engine, *child);
    }
}

} // namespace

GObject* cloneFromParams(const GObject& original, GObject::CloneIds& ids) {
    Engine& engine = original.engine();
    const GDataPtr element = original.params().copy();
    ids.clear();
    renumber(*element, engine.objects, ids);
    GObject* copy = engine.factory.Create(original.classInfo().tag, engine, element);
    if (copy) {
        engine.objects.place(*copy);
        createListed(engine, *element);
    }
    return copy;
}

GObject* cloneTemplate(GObject& original) {
    GObject::CloneIds ids;
    GObject* copy = original.clone(&ids);
    if (copy) {
        retargetCommands(copy->params(), ids);
        copy->params().removeAttr("vis");
    }
    return copy;
}

// The qualified call passes by an override of `start` in the copy's own class.
void startParts(GObject& copy) {
    copy.GObject::start();
}

void retargetCommands(const GData& element, const GObject::CloneIds& ids) {
    for (const GDataPtr& child : element.children()) {
        for (const std::string_view key : {"obj", "obj2"}) {
            // With the pair 5 and 900, a command for 5 now names 900. An id that is not among the
            // pairs stays, so commands to objects outside the copy still reach them.
            const auto found = std::ranges::find(ids, child->getInt(key, kNoId), &std::pair<int, int>::first);
            if (found != ids.end())
                child->setValueInt(key, found->second);
        }
        retargetCommands(*child, ids);
    }
}

void aimOpenCommands(const GData& element, int objectId) {
    for (const GDataPtr& state : element.findGroup("st")) {
        for (const GDataPtr& command : state->findGroup("set")) {
            if (command->getInt("obj", kNoId) == kNoId)
                command->setValueInt("obj", objectId);
        }
    }
}

} // namespace tessarine::viewer
