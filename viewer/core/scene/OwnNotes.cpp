/*
 * Keeps a note for each machine, object and parameter for which a value was stored, within the
 * notes of ToldNotes, and derives from them which machines count as sure. A machine becomes sure
 * when its question and a matching note meet, in either order: noteQuestion looks for the note,
 * noteStored for the question. endVisitsBegin clears the sets of the visit, while the notes stay
 * until remove takes them out.
 */
#include "viewer/core/scene/OwnNotes.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

constexpr const char* kTag = "own";

bool isOf(const GData& note, const GObject& machine, const GData& command) {
    return note.getInt("by", kNoId) == machine.id() && note.getInt("obj", kNoId) == command.getInt("obj", kNoId) &&
           note.getStr("par") == command.getStr("par");
}

} // namespace

void OwnNotes::noteStored(const GObject& machine, const GData& command) {
    remove([&](const GData& note) { return isOf(note, machine, command); });
    // The note with the same key is gone by now, so storing twice leaves one.
    GData& note = m_notes.makeAll().addChild(kTag);
    note.setAttr("by", std::to_string(machine.id()));
    note.setAttr("obj", command.getStr("obj"));
    note.setAttr("par", command.getStr("par"));
    if (m_asked.contains({machine.id(), command.getInt("obj", kNoId), command.getStr("par")}))
        m_sure.insert(machine.id());
}

void OwnNotes::forget(const GObject& machine) {
    remove([&](const GData& note) { return note.getInt("by", kNoId) == machine.id(); });
}

void OwnNotes::remove(const std::function<bool(const GData&)>& isGone) {
    GData* notes = m_notes.all();
    // The loop runs over a temporary group, so removeChild does not upset it.
    for (const GDataPtr& each : notes ? notes->findGroup(kTag) : GDataGroup()) {
        if (isGone(*each))
            notes->removeChild(each.get());
    }
}

void OwnNotes::noteQuestion(const GObject& machine, const GData& question) {
    m_asked.emplace(machine.id(), question.getInt("obj", kNoId), question.getStr("par"));
    const GData* notes = m_notes.all();
    const GDataGroup own = notes ? notes->findGroup(kTag) : GDataGroup();
    if (std::ranges::any_of(own, [&](const GDataPtr& note) { return isOf(*note, machine, question); }))
        m_sure.insert(machine.id());
}

void OwnNotes::noteShown(const GObject& teller, const GObject& target, const std::string& parameter) {
    m_shown.emplace(teller.id(), target.id(), parameter);
}

bool OwnNotes::isShown(const GObject& target) const {
    // An empty parameter stands for a state entered; a parameter that was merely set does not
    // count here.
    return std::ranges::any_of(
        m_shown, [&](const Change& each) { return std::get<1>(each) == target.id() && std::get<2>(each).empty(); });
}

bool OwnNotes::hasShown(const GObject& machine, const LeftNote& note) const {
    return m_shown.contains({machine.id(), note.objectId(), note.parameter()});
}

} // namespace tessarine::viewer
