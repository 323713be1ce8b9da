/*
 * Carries out what the elements of a parameter group say about other objects: set a parameter,
 * enter a state, or check how they are. The acting functions look up the target first, then check
 * the element's attributes, and ask OnceTold last whether it is still due, so a malformed element
 * never gets that far. Conditions bypass OnceTold and may initialise the objects they ask about.
 */
#include "viewer/core/scene/Targets.h"

#include "viewer/core/options/GOptions.h"
#include "viewer/core/scene/OnceTold.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

/// A wrong one is logged under the name of the operation.
GObject* targetOf(const GObject& object, const GData& element, const char* operation) {
    const int id = element.getInt("obj", kNoId);
    GObject* target = object.getObject(id);
    if (!target)
        object.log("GObject::%s> wrong id=%d", operation, id);
    return target;
}

void setParameter(GObject& object, const GData& element) {
    GObject* target = targetOf(object, element, "setParamObjects");
    if (!target)
        return;
    if (!element.has("par") || !element.has("val"))
        return object.log("GObject::setParamObjects> empty par or val");
    const std::string value = element.getStr("val");
    if (OnceTold::of(object).isDue(object, *target, element, value))
        target->giveAndInit(element.getStr("par"), value);
}

} // namespace

// The strict form compares the target with the object before it calls ensureInit, so an object
// never initialises itself through its own element. The loose form lets an object switch itself.
void switchTarget(GObject& object, const GData& element, GObject* sender, Strict strict) {
    GObject* target = targetOf(object, element, "setStateObjects");
    if (!target)
        return;
    if (!element.has("st"))
        object.log("GObject::setStateObjects> empty state");
    else if (strict == Strict::Yes && target == &object)
        object.log("GObject::setStateObjects> self id!!!");
    else if (OnceTold::of(object).isDue(object, *target, element.getStr("st")))
        (strict == Strict::Yes ? target->ensureInit() : *target).state(element.getStr("st"), sender ? sender : &object);
}

bool switchTargets(GObject& object, std::string_view group, GObject* sender, Strict strict) {
    const GDataGroup elements = object.params().findGroup(group);
    for (const GDataPtr& element : elements)
        switchTarget(object, *element, sender, strict);
    return !elements.empty();
}

void act(GObject& object, const GData& element) {
    if (element.has("par"))
        setParameter(object, element);
    // An element with neither "par" nor "st" comes here too, so that it is logged as an empty
    // state and not passed over in silence. With both, the parameter is set before the state is
    // entered.
    if (element.has("st") || !element.has("par"))
        switchTarget(object, element);
}

void setStateParamObjects(GObject& object, std::string_view group) {
    for (const GDataPtr& element : object.params().findGroup(group)) {
        // A wrong id is logged in the lookup, the object's own id here, and both skip just this
        // element.
        GObject* target = targetOf(object, *element, "setStateParamObjects");
        if (target == &object)
            object.log("GObject::setStateParamObjects> self id!!!");
        if (!target || target == &object)
            continue;
        // The parameter comes first, since the state "init" reads it.
        OnceTold& told = OnceTold::of(object);
        if (element->has("par") && element->has("val") && told.isDue(object, *target, *element, element->getStr("val")))
            target->giveParam(element->getStr("par"), element->getStr("val"));
        if (element->has("st") && told.isDue(object, *target, element->getStr("st")))
            target->switchAfter(element->getStr("par"), element->getStr("st"), object);
    }
}

// An empty group is met. The walk ends at the first condition that fails, so the targets of later
// ones are not initialised.
bool checkConditions(const GObject& object, std::string_view group) {
    return std::ranges::all_of(object.params().findGroup(group), [&object](const GDataPtr& condition) {
        GObject* target = object.getObject(condition->getInt("obj", kNoId));
        if (target)
            target->beginning().takeOver();
        // It may stand after this object, and has not read what it has stored yet.
        if (target && target->beginning().awaitsVisit())
            target->ensureInit();
        // A condition that names none of "st", "par" with "val", or "buy" holds. Those it does
        // name must all hold, and a missing target fails the first two.
        bool holds = true;
        if (condition->has("st"))
            holds = target && target->isState(condition->getStr("st"));
        if (holds && condition->has("par") && condition->has("val"))
            holds = target && compareValues(target->getParam(condition->getStr("par")), condition->getStr("val")) == 0;
        if (holds && condition->has("buy"))
            holds = object.engine().options() && object.engine().options()->getBool(condition->getStr("buy"));
        // "not" turns the joint result and not each part: with the state right but the parameter
        // different, holds is false and the condition is met. A "not" condition on the state of a
        // missing object is met as well.
        return holds != condition->getBool("not");
    });
}

} // namespace tessarine::viewer
