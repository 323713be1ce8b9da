#include "viewer/core/scene/ToldNotes.h"

#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/core/script/FormerNames.h"
#include "viewer/core/services/ObjectInterfaces.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

constexpr const char* kTold = "told";

bool areSame(const GData& one, const GData& other, std::initializer_list<std::string_view> keys) {
    return std::ranges::all_of(keys, [&](std::string_view key) { return one.getStr(key) == other.getStr(key); });
}

/// The value that an object shows.
std::string placeOf(const GObject& teller) {
    const auto* display = dynamic_cast<const IValueDisplay*>(&teller);
    return display ? display->place() : std::string();
}

std::string sumPath(const GObject& target, const std::string& parameter) {
    return formatText("%s.sum.o%d.%s", kTold, target.id(), parameter.c_str());
}

template <typename Note>
std::vector<Note> notesIn(const GData& player) {
    const GData* told = player.findChild(kTold);
    const GDataGroup found = told ? told->findGroup(Note::kTag) : GDataGroup();
    return {found.begin(), found.end()};
}

} // namespace

bool ToldElement::isOf(const GObject& teller, const GData& element) const {
    const GDataGroup all = teller.params().findGroup(element.tag());
    return tellerId() == teller.id() && group() == element.tag() && areSame(*m_note, element, {"obj", "par"}) &&
           (areSame(*m_note, element, {"st"}) || std::ranges::none_of(all, [&](const GDataPtr& each) {
                return areSame(*m_note, *each, {"obj", "par", "st"});
            }));
}

GData& ToldNotes::player() {
    GOptions* options = m_engine.options();
    return options ? options->getPlayerGroup() : m_unsaved;
}

GData& ToldNotes::group() {
    return player().addChild(kTold, true);
}

std::vector<ToldElement> ToldNotes::elements() {
    return notesIn<ToldElement>(player());
}

std::vector<ToldWay> ToldNotes::ways() {
    return notesIn<ToldWay>(player());
}

void ToldNotes::forEach(const std::function<void(ToldElement)>& onElement, const std::function<void(ToldWay)>& onWay) {
    const GData* told = player().findChild(kTold);
    for (const GDataPtr& note : told ? GDataGroup(told->children()) : GDataGroup()) {
        if (note->tag() == ToldWay::kTag)
            onWay(ToldWay(note));
        else if (note->tag() == ToldElement::kTag)
            onElement(ToldElement(note));
    }
}

void ToldNotes::add(const GObject& teller, const GData& element, bool byPress) {
    remove(teller, element);
    const GDataPtr note = element.copy();
    note->setTag(ToldElement::kTag);
    note->setAttr(ToldElement::kTeller, std::to_string(teller.id()));
    note->setAttr(ToldElement::kGroup, element.tag());
    note->setAttr(ToldElement::kPlace, placeOf(teller));
    if (byPress)
        note->setAttr(ToldElement::kByPress, "1");
    group().appendChild(note);
}

void ToldNotes::remove(const GObject& teller, const GData& element) {
    removeElements([&](const ToldElement& each) { return each.isOf(teller, element); });
}

void ToldNotes::removeElements(const std::function<bool(const ToldElement&)>& isGone) {
    for (const ToldElement& each : elements()) {
        if (isGone(each))
            group().removeChild(each.note().get());
    }
}

bool ToldNotes::has(const GObject& teller, const GData& element) {
    const std::string place = placeOf(teller);
    const GObject* target = m_engine.objects.at(element.getInt("obj", kNoId));
    return std::ranges::any_of(elements(), [&](const ToldElement& each) {
        const bool isOfValue = !place.empty() && each.note()->getStr(ToldElement::kPlace) == place &&
                               areSame(*each.note(), element, {"obj", "par", "val"});
        return each.isOf(teller, element) || (isOfValue && areOneState(target, each.state(), element.getStr("st")));
    });
}

bool ToldNotes::isTold(int objectId) {
    return std::ranges::any_of(
        elements(), [&](const ToldElement& each) { return each.targetId() == objectId && !each.isByPress(); });
}

bool ToldNotes::isMade(int objectId) {
    return std::ranges::any_of(elements(), [&](const ToldElement& each) {
        return each.targetId() == objectId && each.isByPress() && !each.isUnpaid();
    });
}

bool ToldNotes::isSetOff(int machineId) {
    return std::ranges::any_of(elements(), [&](const ToldElement& each) {
        return each.targetId() == machineId && each.isByPress() && each.note()->has(ToldElement::kTeller);
    });
}

void ToldNotes::setPaid() {
    for (const ToldElement& each : elements())
        each.note()->removeAttr(ToldElement::kUnpaid);
}

void ToldNotes::addChange(const GObject& target, const GData& command, const std::optional<std::string>& value,
                          bool isPaid) {
    const auto note = std::make_shared<GData>(ToldElement::kTag);
    note->setAttr("obj", std::to_string(target.id()));
    note->setAttr(ToldElement::kByPress, "1");
    if (!isPaid && !isMade(target.id()))
        note->setAttr(ToldElement::kUnpaid, "1");
    if (value) {
        note->setAttr("par", command.getStr("par"));
        note->setAttr("val", *value);
    }
    if (command.has("st"))
        note->setAttr("st", command.getStr("st"));
    removeChange(target, command);
    group().appendChild(note);
}

void ToldNotes::removeChange(const GObject& target, const GData& command) {
    removeElements([&](const ToldElement& each) {
        return each.isByPress() && each.targetId() == target.id() && each.parameter() == command.getStr("par") &&
               each.note()->has("st") == command.has("st");
    });
}

void ToldNotes::setChanged(const GObject& teller, const GObject& target, const std::string& parameter) {
    for (const ToldElement& each : elements()) {
        if (each.targetId() == target.id() && each.parameter() == parameter && each.tellerId() != teller.id())
            each.note()->setAttr(ToldElement::kChanged, "1");
    }
}

std::optional<ToldWay> ToldNotes::wayOf(int objectId, const std::optional<std::string>& state) {
    std::optional<ToldWay> last;
    for (const ToldWay& way : ways()) {
        if (way.objectId() == objectId && (!state || way.state() == *state))
            last = way;
    }
    return last;
}

bool ToldNotes::hasSum(const GObject& target, const std::string& parameter) {
    return player().hasPath(sumPath(target, parameter));
}

std::string ToldNotes::sum(const GObject& target, const std::string& parameter, const std::string& fallback) {
    return player().getValue(sumPath(target, parameter), fallback);
}

void ToldNotes::setSum(const GObject& target, const std::string& parameter, const std::string& value) {
    player().setValue(sumPath(target, parameter), value);
}

} // namespace tessarine::viewer
