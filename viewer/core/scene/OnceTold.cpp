#include "viewer/core/scene/OnceTold.h"

#include "viewer/core/options/GOptions.h"
#include "viewer/core/scene/LostImages.h"
#include "viewer/core/script/GMachine.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

Keeps keepingOf(const GObject& object) {
    const auto* keeper = dynamic_cast<const Keeper*>(&object);
    return keeper ? keeper->keeps() : object.getType() == TypeCode::Options ? Keeps::ForGood : Keeps::ForVisit;
}

bool isStored(const GObject& object, std::string_view parameter) {
    const auto* keeper = dynamic_cast<const Keeper*>(&object);
    return keeper ? keeper->stores(parameter) : object.getType() == TypeCode::Options;
}

std::string nameOf(const GObject& object) {
    return "o" + std::to_string(object.id());
}

std::string paramsPath(const GObject& object) {
    return "told.par." + nameOf(object);
}

/// What the designer has an element give. What comes of it may differ each time, as a sum does.
std::string designOf(const GData& element) {
    std::string all;
    for (const char* key : {"op", "val", "obj2", "par2"})
        all.append(element.getStr(key)).append(" ");
    return all;
}

template <typename Visit>
void forEachTarget(const GObject& teller, std::string_view group, Visit visit) {
    for (const GDataPtr& element : teller.params().findGroup(group)) {
        if (GObject* target = teller.getObject(element->getInt("obj", kNoId)))
            visit(*target, *element);
    }
}

} // namespace

void OnceTold::tell(GObject& teller, Groups groups) {
    forEachTarget(teller, groups.parameters, [&](const GObject& target, const GData& element) {
        if (element.has("par"))
            noteGiven(teller, target, element, element.getStr("val"));
        noteVisit(target, element);
    });
    forEachTarget(teller, groups.states, [&](const GObject& target, const GData& element) {
        noteWay(target, element.getStr("st"));
        noteVisit(target, element);
    });
    const GObject* former = std::exchange(m_teller, &teller);
    teller.setParamObjects(groups.parameters);
    teller.setStateObjects(groups.states);
    m_teller = former;
}

void OnceTold::tellAgain(GObject& teller, Groups groups) {
    const GObject* former = std::exchange(m_teller, &teller);
    forEachTarget(teller, groups.parameters, [&](GObject& target, const GData& element) {
        const Visit told = noteVisit(target, element);
        if (element.has("par") && giveAgain(teller, target, element, element.getStr("val"), told))
            target.init();
    });
    forEachTarget(teller, groups.states, [&](GObject& target, const GData& element) {
        // Another display may have told it of the same.
        if (const Visit told = noteVisit(target, element); told != m_engine.navigation.visit)
            remind(target, element.getStr("st"), teller, told);
    });
    m_teller = former;
}

void OnceTold::enter(GObject& target, const std::string& state, GMachine& sender) {
    if (sender.repeats())
        return remind(target, state, sender, *sender.repeats());
    if (sender.isOnWay())
        noteWay(target, state);
    target.state(state, &sender);
}

void OnceTold::remind(GObject& target, const std::string& state, GObject& sender, Visit told) {
    const GData* known = findWay(target, state);
    const Way way(known ? known->getStr("way") : "");
    if (known && (remembers(target, told) || way.steps().empty()))
        return;
    if (!known)
        noteWay(target, state);
    if (auto* machine = known ? target.as<GMachine>() : nullptr)
        machine->repeat(way, sender, told);
    else
        target.state(state, &sender);
}

void OnceTold::give(const GMachine& giver, GObject& target, const GData& command, const std::string& value) {
    if (giver.repeats()) {
        giveAgain(giver, target, command, value, *giver.repeats());
        return;
    }
    if (giver.isOnWay())
        noteGiven(giver, target, command, value);
    target.giveParam(command.getStr("par"), value);
}

bool OnceTold::giveAgain(const GObject& giver, GObject& target, const GData& element, const std::string& value,
                         Visit told) {
    const std::string path = element.getStr("par");
    const std::string note = paramsPath(target) + '.' + path;
    const bool isKnown = notes().hasPath(note + ".left");
    if (isKnown && (told == kLongAgo ? isStored(target, path) : remembers(target, told)))
        return false;
    // Its first state may have changed what it still has.
    if (isKnown && told != kLongAgo) {
        target.giveParam(path, target.params().getValue(path));
        return true;
    }
    const GObject* former = m_engine.getObject(notes().getValueInt(note + ".by", kNoId));
    // What others have made of it since then stays when an update has changed this element.
    if ((!former || former == &giver) && notes().getValue(note + ".design") != designOf(element))
        noteGiven(giver, target, element, value);
    const std::string left = notes().getValue(note + ".left");
    target.giveParam(path, isLostImage(target, path, left) ? value : left);
    return true;
}

void OnceTold::noteGiven(const GObject& giver, const GObject& target, const GData& element, const std::string& value) {
    const std::string note = paramsPath(target) + '.' + element.getStr("par");
    notes().setValueInt(note + ".by", giver.id());
    notes().setValue(note + ".design", designOf(element));
    notes().setValue(note + ".left", value);
}

GData* OnceTold::findWay(const GObject& object, std::string_view state) {
    const GDataGroup ways = notes().getGroupAt("told.way." + nameOf(object));
    const auto found = std::ranges::find(ways, state, [](const GDataPtr& way) { return way->getStr("st"); });
    return found != ways.end() ? found->get() : nullptr;
}

void OnceTold::noteWay(const GObject& object, std::string_view way) {
    const std::string_view state = way.substr(0, way.find(','));
    GData* known = findWay(object, state);
    if (!known) {
        known = &notes().addChild("told", true).addChild("way", true).addChild(nameOf(object));
        known->setAttr("st", state);
    }
    known->setAttr("way", way);
}

void OnceTold::noteDone(const GObject& object, bool isOver) {
    if (!bringsWhatLasts(object))
        return;
    if (isOver) {
        for (const GDataPtr& way : notes().getGroupAt("told.way." + nameOf(object)))
            way->setAttr("way", "");
    }
    for (const GObject* each = &object; each; each = each->parent()) {
        for (const GDataPtr& given : notes().getGroupAt(paramsPath(*each))) {
            for (const GDataPtr& note : given->children()) {
                if (const std::string value = each->getParam(note->tag()); value != note->getStr("left")) {
                    note->setAttr("left", value);
                    note->setAttr("by", std::to_string(object.id()));
                }
            }
        }
    }
}

bool OnceTold::tellsOnce(const GObject& sender) const {
    const auto* machine = dynamic_cast<const GMachine*>(&sender);
    return &sender == m_teller || (machine && machine->isOnWay());
}

bool OnceTold::bringsWhatLasts(const GObject& object) {
    const GData& params = object.params();
    const bool isScript = params.findChild("st") != nullptr;
    return !isScript && params.getInt("scr", kNoId) < 0 && !params.getBool("back") &&
           std::ranges::all_of(params.children(), [&](const GDataPtr& element) {
               const GObject* target =
                   element->tag() == "obj" ? nullptr : object.getObject(element->getInt("obj", kNoId));
               return !element->has("scr") && (!target || isKeeper(*target) || object.isWithin(*target));
           });
}

bool OnceTold::isKeeper(const GObject& object) {
    return keepingOf(object) != Keeps::ForVisit;
}

bool OnceTold::remembers(GObject& target, Visit told) const {
    const Keeps keeps = keepingOf(target);
    if (told == kLongAgo || keeps != Keeps::ForVisit)
        return keeps == Keeps::ForGood || told != kLongAgo;
    // Only what is on the screen has begun anew with this visit.
    const bool isKept = target.isFrozen() || target.getRoot().id() != m_engine.navigation.currentScreenId;
    return isKept && told > m_takeover;
}

void OnceTold::onScreenChange() {
    if (m_player.follow(m_engine))
        m_takeover = m_engine.navigation.visit;
}

GData& OnceTold::notes() {
    GOptions* options = m_engine.options();
    return options ? options->getPlayerGroup() : m_unsaved;
}

OnceTold::Visit OnceTold::noteVisit(const GObject& target, const GData& element) {
    onScreenChange();
    const std::string what = element.getStr("st") + ' ' + element.getStr("par") + ' ' + designOf(element);
    const auto told = m_told.try_emplace({m_player.element(), target.id(), what}, kLongAgo).first;
    return std::exchange(told->second, m_engine.navigation.visit);
}

} // namespace tessarine::viewer
