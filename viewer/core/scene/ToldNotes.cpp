/*
 * Keeps the player's notes in a "told" element of his options: "el" children record elements that
 * have been told, and a "left" child holds how objects were left, each note tagged with its
 * object's id. ToldElement and LeftNote are thin handles on shared data, so a change through a
 * handle reaches the stored note without another put. Reading goes through all() and creates
 * nothing, while add and put create what is missing. Each left note bears a place number, which
 * keeps the order even when a note is taken out and put back.
 */
#include "viewer/core/scene/ToldNotes.h"

#include "viewer/core/options/GOptions.h"
#include "viewer/core/options/SaveSoon.h"
#include "viewer/core/script/FormerNames.h"
#include "viewer/core/script/GMachine.h"
#include "viewer/core/services/ObjectInterfaces.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

constexpr const char* kTold = "told";
constexpr const char* kLeft = "left";
constexpr const char* kBefore = "before";
// On a note this is its place, on the "left" element the highest place given out so far.
constexpr const char* kPlace = "nr";
/// What a machine's `init` changes, and how it is designed unless it says otherwise.
constexpr std::pair<const char*, float> kLook[] = {{"x", 0},  {"y", 0},  {"al", 1}, {"ang", 0},
                                                   {"sx", 1}, {"sy", 1}, {"vis", 1}};

// A key that both lack counts as the same.
bool areSame(const GData& one, const GData& other, std::initializer_list<std::string_view> keys) {
    return std::ranges::all_of(keys, [&](std::string_view key) { return one.getStr(key) == other.getStr(key); });
}

/// The value that an object shows.
std::string placeOf(const GObject& teller) {
    const auto* display = dynamic_cast<const IValueDisplay*>(&teller);
    return display ? display->place() : std::string();
}

/// So the notes of an object are found at once.
std::string tagOf(const GObject& object) {
    return 'o' + std::to_string(object.id());
}

void setFlag(GData& note, const char* name, bool isSet) {
    if (isSet)
        note.setAttr(name, "1");
    else
        note.removeAttr(name);
}

} // namespace

ToldElement::ToldElement(const GObject& teller, const GData& element) : m_note(element.copy()) {
    m_note->setTag(kTag);
    m_note->setAttr("by", std::to_string(teller.id()));
    m_note->setAttr("in", element.tag());
    m_note->setAttr("of", placeOf(teller));
}

// "val" is not compared. If the note says "open" and the element now says "shut" for the same
// target and parameter, they match only if no element of the group says "open" for them any more.
// Otherwise the note belongs to that one.
bool ToldElement::isOf(const GObject& teller, const GData& element) const {
    const GDataGroup all = teller.params().findGroup(element.tag());
    return tellerId() == teller.id() && group() == element.tag() && areSame(*m_note, element, {"obj", "par"}) &&
           (areSame(*m_note, element, {"st"}) || std::ranges::none_of(all, [&](const GDataPtr& each) {
                return areSame(*m_note, *each, {"obj", "par", "st"});
            }));
}

bool ToldElement::isLike(const GObject& teller, const GData& element) const {
    const std::string place = placeOf(teller);
    // Tellers that display nothing have an empty place, and without the first test they would all
    // be alike.
    return !place.empty() && m_note->getStr("of") == place && areSame(*m_note, element, {"obj", "par", "val"}) &&
           areOneState(teller.getObject(targetId()), m_note->getStr("st"), element.getStr("st"));
}

// For a state "par" is left out altogether, since isState tests whether it is there.
LeftNote::LeftNote(const GObject& object, std::string_view parameter, std::string_view value, int by)
    : m_note(std::make_shared<GData>(tagOf(object))) {
    m_note->setAttr("obj", std::to_string(object.id()));
    if (!parameter.empty())
        m_note->setAttr("par", parameter);
    m_note->setAttr("val", value);
    m_note->setAttr("by", std::to_string(by));
}

// The first setter is handed on through later changes: if 5 set it, then 8 and then 9, both later
// notes have "from" 5, and the last is from 9 and 5 but not from 8.
void LeftNote::setFormer(const LeftNote& former) {
    m_note->setAttr("from", std::to_string(former.m_note->getInt("from", former.by())));
}

// `commands` must be from 1 to the number of the state's children. For 2 of 5 the note keeps 2, 5
// and the target of the second command, by which isDoneIn recognises the state later.
void LeftNote::setDone(int commands, const GData& state) {
    m_note->setAttr("done", std::to_string(commands));
    m_note->setAttr("of", std::to_string(state.children().size()));
    m_note->setAttr("to", state.children()[commands - 1]->getStr("obj"));
    setGiven();
}

// Needs a note with at least one command done. The count is compared first, which keeps the index
// within the list when an update has shortened the state.
bool LeftNote::isDoneIn(const GData& state) const {
    const GDataGroup& commands = state.children();
    return m_note->getInt("of") == std::ssize(commands) && commands[done() - 1]->getStr("obj") == m_note->getStr("to");
}

void LeftNote::setSetAnew(bool isSetAnew) {
    setFlag(*m_note, "anew", isSetAnew);
}

void LeftNote::noteLook(const GMachine& machine) {
    for (const auto& [field, designed] : kLook) {
        // Only what differs from the design is written. A machine designed with "al" 1 that stands
        // at 0.5 gets "al" 0.5, and a field absent from the note is shown as designed.
        if (const std::string now = machine.getParam(field); toFloat(now) != machine.getParamFloat(field, designed))
            m_note->setAttr(field, now);
    }
    if (machine.clip.res() != machine.getParamInt("res", kNoId))
        m_note->setAttr("res", std::to_string(machine.clip.res()));
}

void LeftNote::showLook(GMachine& machine) const {
    // The first state of a visit may have changed all of that.
    for (const auto& [field, designed] : kLook)
        machine.setField(field, m_note->getFloat(field, machine.getParamFloat(field, designed)));
    machine.clip.setRes(m_note->getInt("res", machine.getParamInt("res", kNoId)));
}

std::optional<LeftNote> LeftNote::before() const {
    const GDataGroup before = m_note->findGroup(kBefore);
    if (before.empty())
        return std::nullopt;
    // A copy under the object's own tag, so the result can be put back like any other note while
    // the one stored inside stays as it is. It has kept its place number.
    const GDataPtr note = before.front()->copy();
    note->setTag(m_note->tag());
    return LeftNote(note);
}

// The earlier note is copied since the handle shares its data, and the copy loses its own click
// and predecessor. So a note reaches back one step and doesn't grow with each click.
void LeftNote::setClick(int click, const std::optional<LeftNote>& before) {
    forgetClick();
    m_note->setAttr("click", std::to_string(click));
    if (!before)
        return;
    LeftNote copy(before->note()->copy());
    copy.forgetClick();
    // By a new click he pays and gets the same as ever.
    if (copy.done() > 0)
        copy.note()->removeAttr("paid");
    copy.note()->setTag(kBefore);
    m_note->appendChild(copy.note());
}

void LeftNote::forgetClick() {
    m_note->removeAttr("click");
    m_note->removeAttr("passing");
    m_note->clearChildren();
}

void LeftNote::setPassing(bool isPassing) {
    setFlag(*m_note, "passing", isPassing);
}

// Without options the notes go to a member, so the rest works alike but nothing outlasts this
// object.
GData& ToldNotes::player() {
    GOptions* options = m_engine.options();
    return options ? options->getPlayerGroup() : m_unsaved;
}

// The known objects are stored under this pointer, which keeps the player's group alive, so its
// address can't pass to another player. Without options the key is null for all.
GDataPtr ToldNotes::playerKey() const {
    GOptions* options = m_engine.options();
    return options ? options->sharedPlayerGroup() : nullptr;
}

GData* ToldNotes::all() {
    return player().findChild(kTold);
}

GData& ToldNotes::makeAll() {
    if (GData* notes = all())
        return *notes;
    GData& notes = player().addChild(kTold);
    // Only a newly made element gets the version. One that exists keeps what it has.
    notes.setAttr(kVersion, "2");
    return notes;
}

std::vector<ToldElement> ToldNotes::elements() {
    const GData* notes = all();
    const GDataGroup found = notes ? notes->findGroup(ToldElement::kTag) : GDataGroup();
    return {found.begin(), found.end()};
}

void ToldNotes::add(const ToldElement& element) {
    makeAll().appendChild(element.note());
}

void ToldNotes::remove(const GObject& teller, const GData& element) {
    // Matching by isOf also removes the note of an element that an update has replaced.
    for (const ToldElement& each : elements()) {
        if (each.isOf(teller, element))
            all()->removeChild(each.note().get());
    }
}

std::vector<LeftNote> ToldNotes::left() {
    const GData* notes = all() ? all()->findChild(kLeft) : nullptr;
    GDataGroup left = notes ? notes->children() : GDataGroup();
    // Needed because put appends: if the note with place 2 is taken out of 1, 2, 3 and put back,
    // they are stored as 1, 3, 2. Notes that share a place keep their stored order.
    std::ranges::stable_sort(left, {}, [](const GDataPtr& each) { return each->getInt(kPlace); });
    return {left.begin(), left.end()};
}

std::optional<LeftNote> ToldNotes::find(const GObject& object, std::string_view parameter) {
    const GData* notes = all() ? all()->findChild(kLeft) : nullptr;
    for (const GDataPtr& each : notes ? notes->findGroup(tagOf(object)) : GDataGroup()) {
        if (each->getStr("par") == parameter)
            return LeftNote(each);
    }
    return std::nullopt;
}

// Compares pointers and not contents: a note that put has replaced is no longer there, even if the
// new one says the same.
bool ToldNotes::has(const LeftNote& note) {
    const GData* notes = all() ? all()->findChild(kLeft) : nullptr;
    return notes && std::ranges::count(notes->findGroup(note.note()->tag()), note.note()) > 0;
}

bool ToldNotes::isTold(const GObject& object) {
    const GData* notes = all() ? all()->findChild(kLeft) : nullptr;
    for (const GObject* each = &object; each && notes; each = each->parent()) {
        if (notes->findChild(tagOf(*each)))
            return true;
    }
    return false;
}

// The nearest object with a note decides, by its first one. If that has no round the answer is
// kNoId, and the parents further up are not asked.
int ToldNotes::roundOf(const GObject& object) {
    const GData* notes = all() ? all()->findChild(kLeft) : nullptr;
    for (const GObject* each = &object; each && notes; each = each->parent()) {
        if (const GDataGroup own = notes->findGroup(tagOf(*each)); !own.empty())
            return LeftNote(own.front()).round();
    }
    return kNoId;
}

void ToldNotes::put(const LeftNote& note) {
    // A message that the player has closed must not be there again after a crash.
    if (note.click() != 0)
        saveSoon(m_engine);
    GData& notes = makeAll().addChild(kLeft, true);
    for (const GDataPtr& each : notes.findGroup(note.note()->tag())) {
        if (LeftNote(each).parameter() == note.parameter())
            notes.removeChild(each.get());
    }
    // One that is taken back stands again where it stood.
    if (!note.note()->has(kPlace)) {
        // With the counter at 4 a new note gets 5. Inside putBeside it gets the other note's place
        // and the counter stays. Numbers are not reused after a removal, so new notes come last.
        if (m_place == 0)
            notes.setAttr(kPlace, std::to_string(notes.getInt(kPlace) + 1));
        note.note()->setAttr(kPlace, std::to_string(m_place > 0 ? m_place : notes.getInt(kPlace)));
    }
    notes.appendChild(note.note());
    setKnown(note.objectId());
}

// The former place is restored afterwards, so calls may be nested.
void ToldNotes::putBeside(const LeftNote& note, const std::function<void()>& action) {
    const int former = std::exchange(m_place, note.note()->getInt(kPlace));
    action();
    m_place = former;
}

void ToldNotes::settle(const GObject& machine) {
    const GData* notes = all() ? all()->findChild(kLeft) : nullptr;
    for (const GDataPtr& each : notes ? notes->children() : GDataGroup()) {
        // The handle shares the stored note, so this takes effect in place. What other machines
        // have set stays as it is.
        if (LeftNote note(each); note.isSetAnew() && note.by() == machine.id())
            note.setSetAnew(false);
    }
}

void ToldNotes::remove(const LeftNote& note) {
    if (GData* notes = all() ? all()->findChild(kLeft) : nullptr)
        notes->removeChild(note.note().get());
}

// Walks only the notes of how objects were left. Those of told elements stay.
void ToldNotes::removeIf(const std::function<bool(const LeftNote&)>& isGone) {
    const GData* notes = all() ? all()->findChild(kLeft) : nullptr;
    for (const GDataPtr& each : notes ? notes->children() : GDataGroup()) {
        if (const LeftNote note(each); isGone(note))
            remove(note);
    }
}

} // namespace tessarine::viewer
