#include "viewer/core/scene/OnceTold.h"

#include "viewer/core/script/GMachine.h"

namespace tessarine::viewer {
namespace {

Keeps keepingOf(const GObject& object) {
    const auto* keeper = dynamic_cast<const Keeper*>(&object);
    return keeper ? keeper->keeps() : object.getType() == TypeCode::Options ? Keeps::ForGood : Keeps::ForVisit;
}

} // namespace

void OnceTold::tell(GObject& teller, const std::string& news, Groups groups) {
    note(teller, news, groups);
    teller.setParamObjects(groups.parameters);
    teller.setStateObjects(groups.states);
}

void OnceTold::tellAgain(GObject& teller, const std::string& news, Groups groups) {
    for (const GDataPtr& element : teller.params().findGroup(groups.parameters)) {
        GObject* target = teller.getObject(element->getInt("obj", kNoId));
        if (target && element->has("par") && !remembersParams(*target, lastTold(*target, news))) {
            target->giveParam(element->getStr("par"), element->getStr("val"));
            target->init();
        }
    }
    for (const GDataPtr& element : teller.params().findGroup(groups.states)) {
        GObject* target = teller.getObject(element->getInt("obj", kNoId));
        // Another display may have told it of the same.
        if (target && lastTold(*target, news) != m_engine.navigation.visit)
            remind(*target, element->getStr("st"), teller, lastTold(*target, news));
    }
    note(teller, news, groups);
}

void OnceTold::remind(GObject& target, std::string_view state, GObject& sender, Visit told) const {
    if (remembersState(target, told))
        return;
    if (auto* machine = target.as<GMachine>())
        machine->repeat(state, sender, told);
    else
        target.state(state, &sender);
}

bool OnceTold::remembersParams(const GObject& target, Visit told) {
    return told != kLongAgo || target.isSaved() || keepingOf(target) == Keeps::ForGood;
}

bool OnceTold::remembersState(GObject& target, Visit told) const {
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

void OnceTold::note(const GObject& teller, const std::string& news, Groups groups) {
    for (const std::string_view group : {groups.parameters, groups.states}) {
        for (const GDataPtr& element : teller.params().findGroup(group)) {
            if (const GObject* target = teller.getObject(element->getInt("obj", kNoId)))
                lastTold(*target, news) = m_engine.navigation.visit;
        }
    }
}

OnceTold::Visit& OnceTold::lastTold(const GObject& target, const std::string& news) {
    onScreenChange();
    return m_told.try_emplace({m_player.element(), news, target.id()}, kLongAgo).first->second;
}

} // namespace tessarine::viewer
