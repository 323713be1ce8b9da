/*
 * Clones a stage and makes its objects differ from their originals. The clone's sourceOf() links
 * the two pictures, so no table of pairs is kept here. Creation relies on the list's objects being
 * active already, since the state of each original decides what its twin does; objects activated
 * later are brought in singly.
 */
#include "viewer/games/hiddenobject/list/SecondPicture.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/games/hiddenobject/list/GHiddenList.h"
#include "viewer/games/hiddenobject/object/GHiddenObject.h"

#include <algorithm>

namespace tessarine::viewer::hidden {
namespace {

GHiddenObject* originalOf(const GHiddenObject& twin, const GStage& copy) {
    GObject* source = copy.sourceOf(twin);
    auto* original = source ? source->as<GHiddenObject>() : nullptr;
    if (!source)
        logMessage("\nGHiddenList::start(): process difference ERROR: something strange happened: clone not found for "
                   "an object [%d, %s]",
                   twin.id(), twin.getNameOrUnknown());
    else if (!original)
        logMessage("\nGHiddenList::start(): process difference ERROR: something strange happened: clone for an object "
                   "[%d, %s] is not hidden object",
                   twin.id(), twin.getNameOrUnknown());
    return original;
}

// With "resd" the original takes the other picture and neither side gets a role. Otherwise a draw
// from 0 and 1 decides: on 0 the original is Present and the twin Missing, which
// GHiddenObject::draw() leaves out until it is found.
void makeDifferent(GHiddenObject& original, GHiddenObject& twin) {
    using Role = GHiddenObject::Role;
    if (const int otherImage = twin.getParamInt("resd", kNoId); otherImage >= 0) {
        original.clip.setRes(otherImage);
        return;
    }
    const bool originalShows = original.engine().random.below(2) == 0;
    original.pairWith(twin, originalShows ? Role::Present : Role::Missing);
    twin.pairWith(original, originalShows ? Role::Missing : Role::Present);
}

} // namespace

int SecondPicture::create(GStage& scene, const GObject& list) {
    m_scene = &scene;
    m_copy = static_cast<GStage*>(scene.clone());
    if (!m_copy)
        return 0;
    int activated = 0;
    for (GHiddenObject* twin : m_copy->findByType<GHiddenObject>()) {
        GHiddenObject* original = originalOf(*twin, *m_copy);
        if (!original)
            continue;
        // Applies to objects outside the game as well, so that both pictures agree on what is
        // hidden.
        twin->visible = original->visible;
        if (original->active && original->list() == &list) {
            twin->active = true;
            makeDifferent(*original, *twin);
            ++activated;
        }
    }
    return activated;
}

// Works from either side: a twin is resolved directly by sourceOf(), an original by searching the
// twins for the one that was made from it.
GHiddenObject* SecondPicture::counterpartOf(const GHiddenObject& object) const {
    if (!m_copy)
        return nullptr;
    if (GObject* original = m_copy->sourceOf(object))
        return original->as<GHiddenObject>();
    const std::vector<GHiddenObject*> twins = m_copy->findByType<GHiddenObject>();
    const auto twin =
        std::ranges::find_if(twins, [&](const GHiddenObject* each) { return m_copy->sourceOf(*each) == &object; });
    return twin != twins.end() ? *twin : nullptr;
}

GHiddenObject* SecondPicture::bringIn(GHiddenObject& original) {
    GHiddenObject* twin = counterpartOf(original);
    if (!twin)
        return nullptr;
    twin->active = twin->visible = true;
    makeDifferent(original, *twin);
    return twin;
}

void SecondPicture::remove() {
    if (m_copy)
        m_copy->destroy();
    if (m_scene)
        m_scene->standAlone();
}

// Needs no SecondPicture: the object's own stage is asked, and a source for the object marks it as
// copied.
bool SecondPicture::holds(GObject& object) {
    const auto* stage = object.getStage().as<GStage>();
    return stage && stage->sourceOf(object);
}

} // namespace tessarine::viewer::hidden
