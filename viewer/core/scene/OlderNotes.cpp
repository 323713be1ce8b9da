/*
 * Acts out once more the notes of a set that carries no version yet, for those objects that are on
 * the visited screen. findDue picks the notes into m_due, and takeOver goes through them twice:
 * first for what machines have stored, then to repeat ways and told elements in their order.
 * actAgain, goAgain and isToldLater look up related notes in m_due, so it has to be filled before
 * they run. A way that is walked to its end is left behind as one LeftNote.
 */
#include "viewer/core/scene/OlderNotes.h"

#include "viewer/core/scene/Keeper.h"
#include "viewer/core/scene/Targets.h"
#include "viewer/core/script/Commands.h"
#include "viewer/core/script/GMachine.h"

#include <algorithm>
#include <limits>

namespace tessarine::viewer {
namespace {

/// On what has yet to be taken over.
constexpr const char* kOlder = "older";
constexpr const char* kWay = "way";

bool leadsTo(const GData& question, std::string_view state) {
    return question.getStr("go") == state ||
           std::ranges::any_of(strTok(question.getStr("cases"), ","), [&](std::string_view each) {
               // A case may name its state after a colon: "3:open" gives "open". Without a colon,
               // rfind gives npos, and npos + 1 wraps to 0, so the whole text counts as the state.
               return trimmed(each.substr(each.rfind(':') + 1)) == state;
           });
}

/// A step of a way may say that a click or an answer has led to its state.
std::string stateOf(std::string_view step) {
    // The condition counts as 0 or 1, so "?won" gives "won" and "won" stays whole.
    return std::string(step.substr(step.starts_with('?') || step.starts_with('>')));
}

// Looks the name up through findStateName first, so that callers can compare the elements found
// instead of the names.
const GData* findState(const GMachine& machine, std::string_view name) {
    return machine.findState(machine.findStateName(name).value_or(""));
}

bool isOfOneState(const GData& note, const GData& other) {
    return note.getInt("obj") == other.getInt("obj") && note.getStr("st") == other.getStr("st");
}

} // namespace

void OlderNotes::takeOver(const std::function<bool(GObject&)>& isHere) {
    m_due = findDue(isHere);
    const auto machineOf = [&](const GData& note) {
        // The object is there: findDue has dropped the notes whose target it could not find.
        return note.tag() == kWay ? m_engine.objects.at(note.getInt("obj"))->as<GMachine>() : nullptr;
    };
    for (const GDataPtr& each : m_due) {
        if (const GMachine* machine = machineOf(*each))
            noteStored(*machine, *each);
    }
    for (const GDataPtr& each : m_due) {
        if (GMachine* machine = machineOf(*each))
            goAgain(*machine, *each);
        else if (each->tag() == ToldElement::kTag)
            actAgain(*m_engine.objects.at(each->getInt("obj")), *each);
    }
}

GDataGroup OlderNotes::findDue(const std::function<bool(GObject&)>& isHere) {
    GData* notes = m_notes.all();
    GDataGroup due = notes ? notes->children() : GDataGroup();
    // All notes are marked at the first call, those of other screens too. These keep the mark
    // until their own screen is visited, since the version stops a second marking.
    if (notes && !notes->has(ToldNotes::kVersion)) {
        notes->setAttr(ToldNotes::kVersion, "2");
        for (const GDataPtr& each : due)
            each->setAttr(kOlder, "1");
    }
    // The mark goes last, and only from a note whose target exists and is here. Tested earlier, it
    // would be lost for a note that has to wait.
    std::erase_if(due, [&](const GDataPtr& each) {
        GObject* target = each->has(kOlder) ? m_engine.objects.at(each->getInt("obj", kNoId)) : nullptr;
        return !target || !isHere(*target) || !each->removeAttr(kOlder);
    });
    return due;
}

void OlderNotes::actAgain(GObject& target, const GData& element) {
    // A machine's way says how its questions were answered. He may have the coins by now.
    const bool hasWay = target.as<GMachine>() && std::ranges::any_of(m_due, [&](const GDataPtr& each) {
                            return each->tag() == kWay && isOfOneState(*each, element);
                        });
    // An element without "st" is still repeated if its machine has a way, since a way tells of
    // states only.
    if (element.has("unpaid") || (element.has("st") && (hasWay || m_ownNotes.isSure(target))))
        return;
    // If the teller is gone, the target counts as telling itself.
    GObject* teller = m_engine.objects.at(element.getInt("by", kNoId));
    act(teller ? *teller : target, element);
}

void OlderNotes::goAgain(GMachine& machine, const GData& way) {
    const auto told = std::ranges::find_if(
        m_due, [&](const GDataPtr& each) { return each->tag() == ToldElement::kTag && isOfOneState(*each, way); });
    std::string state = way.getStr("st", machine.getStateName());
    // A script may have told it something else as this visit began.
    if (told == m_due.end() && m_ownNotes.isShown(machine) &&
        findState(machine, state) != findState(machine, machine.getStateName()))
        return;
    // The steps are views into this string, so it has to outlive the loop below.
    const std::string go = way.getStr("go");
    std::vector<std::string_view> steps = strTok(go, ",");
    // Who has asked for something without a click asks again: the player may have it by now.
    const bool asksAgain = told != m_due.end() && !(*told)->has("press") && !way.has("given");
    // Only answers at the end are dropped: "a,?b,?c" becomes "a", while "?b,c" stays as it is.
    while (asksAgain && !steps.empty() && steps.back().starts_with('?'))
        steps.pop_back();
    // Each round repeats the state that is being left, not the one entered. From "a" with "?b,c",
    // it repeats "a" up to the question that led to "b", then the whole of "b", and ends with "c",
    // which is not yet repeated.
    for (std::string_view step : steps) {
        const std::string next = stateOf(step);
        repeat(machine, state, step.starts_with('?') ? next : "", true);
        state = next;
    }
    // With "b,c" as the way, whose length is 3, an "at" of 3 means that the last state is done,
    // and an "at" of 1 does not.
    const bool isDone = way.has("gives") && way.getInt("at") == std::ssize(go);
    if (isDone || isToldLater(way))
        repeat(machine, state, "", false);
    noteLeft(machine, way, state, isDone);
}

bool OlderNotes::isToldLater(const GData& way) const {
    // The search is by address, so the way must be an element of m_due itself and not a copy.
    const auto here = std::ranges::find(m_due, &way, &GDataPtr::get);
    return std::any_of(here + 1, m_due.end(), [&](const GDataPtr& each) {
        return each->getInt("obj") == way.getInt("obj") && each->has("st") && !each->has("unpaid");
    });
}

void OlderNotes::noteLeft(const GMachine& machine, const GData& way, const std::string& state, bool isDone) {
    LeftNote note(machine, {}, state, kNoId);
    note.setTold(way.getStr("st"));
    note.noteLook(machine);
    if (way.has("gives"))
        note.setGiven();
    // The count is that of all commands, so a state without commands gets no such note.
    if (const GData* last = isDone ? findState(machine, state) : nullptr; last && !last->children().empty())
        note.setDone(static_cast<int>(std::ssize(last->children())), *last);
    m_notes.settle(machine);
    m_notes.put(note);
}

void OlderNotes::noteStored(const GMachine& machine, const GData& way) {
    // The first state belongs to the way, too: "a" and "?b,c" give "a,?b,c".
    const std::string steps = way.getStr("st") + ',' + way.getStr("go");
    for (std::string_view step : strTok(steps, ",")) {
        const GData* state = findState(machine, stateOf(step));
        for (const GDataPtr& command : state ? state->findGroup("set") : GDataGroup()) {
            const GObject* target = m_engine.objects.at(command->getInt("obj", kNoId));
            // Only a plain assignment counts, which is also what a missing "op" means. Sums are
            // left out.
            if (target && command->getStr("op", "=") == "=" && keepsParam(*target, command->getStr("par")))
                m_ownNotes.noteStored(machine, *command);
        }
    }
}

void OlderNotes::repeat(GMachine& machine, const std::string& state, std::string_view answer, bool isOver) {
    // An update of the game may have dropped it, and who shows by itself how far it is needs no help.
    const GData* element = m_ownNotes.isSure(machine) ? nullptr : findState(machine, state);
    std::vector<std::unique_ptr<Process>> begun;
    for (const GDataPtr& each : element ? element->children() : GDataGroup()) {
        // This comes before questions are skipped, or the answered one would be passed over and
        // the commands after it repeated, too. An empty answer stops at no question.
        if (isQuestion(*each) && !answer.empty() && leadsTo(*each, answer))
            return;
        // A copy, since taking "st" away must not change the machine's own script.
        const GDataPtr command = each->copy();
        if (command->getInt("obj", kNoId) == GMachine::kThis)
            command->removeAttr("st");
        if (isQuestion(*each))
            continue;
        // If the state is not over, the process is dropped with the result and gets no time here.
        if (CommandResult result = runCommand(machine, *command); result.process && isOver)
            begun.push_back(std::move(result.process));
    }
    for (const auto& process : begun)
        process->advance(machine, std::numeric_limits<float>::infinity());
}

} // namespace tessarine::viewer
