/*
 * Puts back, at the start of a visit, the values and states in which the player has left things.
 * putAllBack first drops notes that belong to a finished round, then takes over older notes, and
 * then works through a queue of what is left. Values are given again, plain objects enter their
 * state, and machines go on from the noted state and command, or by goOnInUpdate where the design
 * no longer fits the note. The flags for these phases steer isDue, which decides whether something
 * told meanwhile takes effect.
 */
#include "viewer/core/scene/Retelling.h"

#include "viewer/core/scene/FirstStates.h"
#include "viewer/core/scene/GScreen.h"
#include "viewer/core/script/FormerNames.h"
#include "viewer/core/services/ObjectInterfaces.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

constexpr Telling kAgain{.isOnce = true, .isAgain = true};

/// Whether a script gives a display its value, or only another one, at each visit. At once or after a pause, it so
/// begins another round.
bool isSetBack(GObject& display, bool onlyToAnother) {
    // A script that sets "val" to 0 counts for a display at 0 if onlyToAnother is false, but not
    // if it is true, as nothing would change. Commands with another operator or with par2 do not
    // count, since their outcome is not a fixed value.
    return isDoneAtFirst(display.getRoot(), Way::Sure, [&](const GData& command) {
        return command.getInt("obj", kNoId) == display.id() && command.getStr("par") == "val" &&
               command.getStr("op", "=") == "=" && !command.has("par2") &&
               !(onlyToAnother && compareValues(command.getStr("val"), display.getParam("val")) == 0);
    });
}

/// Whether it is a message that has gone by itself, and so was seen. A clock runs anew.
bool isSeen(const LeftNote& note, const GObject* target) {
    return note.isOver() && target && target->getType() == TypeCode::Text;
}

} // namespace

void Retelling::putAllBack() {
    m_notes.beginVisit();
    // The scripts of this visit may have emptied a bar, which then has yet to tell of its end, or do so after a pause.
    std::map<GObject*, bool> displays;
    for (const ToldElement& element : m_notes.elements()) {
        GObject* teller = m_engine.objects.at(element.tellerId());
        auto* display = teller && teller->initCount() > 0 && isHere(*teller) ? teller->as<IValueDisplay>() : nullptr;
        if (!display)
            continue;
        // One display may tell several elements. The map has it follow its value once and keeps
        // the answer for the rest.
        const auto [found, isNew] = displays.try_emplace(teller);
        if (isNew) {
            display->follow();
            found->second = isSetBack(*teller, true);
        }
        if (found->second)
            leaveOut(element.targetId());
    }
    if (!m_notes.left().empty())
        leaveOutFormerRounds();
    // Nothing of a level's last round is left, whoever has done it. Several screens may share the scene.
    m_notes.removeIf([&](const LeftNote& note) {
        // Here any value set by a script counts, even the one the bar has already, unlike in the
        // loop above.
        GObject* bar = m_engine.objects.at(note.round());
        return bar && bar->getRoot().id() == m_engine.navigation.currentScreenId && isSetBack(*bar, false);
    });
    m_isAwaited = false;
    m_isTakingOver = true;
    m_engine.telling.during(kAgain, [&] {
        OlderNotes(m_engine, m_notes, m_ownNotes).takeOver([&](GObject& target) { return isHere(target); });
    });
    m_isTakingOver = false;
    m_isGoingOn = true;
    m_toPutBack = m_notes.left();
    m_engine.telling.during(kAgain, [&] {
        while (!m_toPutBack.empty()) {
            const LeftNote note = m_toPutBack.front();
            // Leaves the queue before it is put back, so that isToPutBack no longer holds for it
            // while its own commands run.
            m_toPutBack.erase(m_toPutBack.begin());
            GObject* target = m_engine.objects.at(note.objectId());
            // The note is looked up again because an earlier one in the queue may have removed it,
            // as goOn does through leaveOutWhatShows.
            if (target && m_notes.has(note) && isHere(*target) && !isStill(*target))
                m_notes.putBeside(note, [&] { putBack(*target, note); });
        }
    });
    m_isGoingOn = false;
    m_ownNotes.endVisitsBegin();
}

bool Retelling::beginsAtEachVisit(const GObject& display) const {
    GObject* object = m_engine.objects.at(display.id());
    return object && isSetBack(*object, false);
}

bool Retelling::isOfRound(const GObject& display) const {
    GObject* object = m_engine.objects.at(display.id());
    return object && object->as<IValueDisplay>() && object->getRoot().id() == m_engine.navigation.currentScreenId &&
           isSetBack(*object, true);
}

void Retelling::leaveOutFormerRounds() {
    const GObject* screen = m_engine.objects.at(m_engine.navigation.currentScreenId);
    for (GObject* object : screen ? screen->descendants() : std::vector<GObject*>()) {
        if (!object->as<IValueDisplay>() || !isSetBack(*object, false))
            continue;
        for (const char* group : {"stEnd", "parEnd"}) {
            for (const GDataPtr& element : object->params().findGroup(group)) {
                // What a bar that is full has told, too, stays as that has left it.
                const int target = element->getInt("obj", kNoId);
                // Targets of present elements are spared, as the first loop in putAllBack has
                // already decided about them.
                if (std::ranges::count(m_notes.elements(), target, &ToldElement::targetId) == 0)
                    leaveOut(target);
            }
        }
    }
}

void Retelling::leaveOut(int objectId) {
    // What a round has opened on another screen, such as the next island of a map, stays open.
    if (GObject* object = m_engine.objects.at(objectId); object && !isHere(*object))
        return;
    // Removing its own notes before going deeper ends circles: if 5 has led to 8 and 8 to 5, the
    // notes of 5 are gone when 8 is reached, and has() fails for them.
    m_notes.removeIf([&](const LeftNote& note) { return note.objectId() == objectId; });
    for (const LeftNote& note : m_notes.left()) {
        if (note.isFrom(objectId) && m_notes.has(note))
            leaveOut(note.objectId());
    }
}

void Retelling::putBack(GObject& target) {
    if (const std::optional<LeftNote> note = m_notes.find(target))
        m_engine.telling.during(kAgain, [&] { putBack(target, *note); });
}

void Retelling::putBack(GObject& target, const LeftNote& note) {
    m_notes.setKnown(target.id());
    if (!note.isState())
        putValueBack(target, note);
    else if (auto* machine = target.as<GMachine>())
        goOn(*machine, note);
    else if (!note.isOver())
        target.state(note.value());
}

void Retelling::putValueBack(GObject& target, const LeftNote& note) {
    const auto* machine = target.as<GMachine>();
    // A machine that is sure of its state keeps the parameters which that state sets in its
    // "init". Others are still given from the note.
    const GData* state = machine && m_ownNotes.isSure(target) ? machine->findState(machine->getStateName()) : nullptr;
    const GData* own = state ? state->findChild("init") : nullptr;
    if (own && own->has(note.parameter()))
        return;
    target.giveParam(note.parameter(), present(note, note.value()));
    target.init();
}

void Retelling::goOn(GMachine& machine, const LeftNote& note) {
    // Comes before the test for a sure machine, since its notes need sorting out as well, though
    // by another rule.
    leaveOutWhatShows(machine);
    if (m_ownNotes.isSure(machine))
        return;
    note.showLook(machine);
    const GData* state = machine.findState(machine.findStateName(note.value()).value_or(""));
    const bool isBehindGift = note.done() > 0;
    const bool isThere = state && (!isBehindGift || note.isDoneIn(*state));
    // Past a gift, the state must still contain the noted command. Without one, either the note is
    // paid or the state once told must still mean the same after an update.
    const bool goesOn =
        isThere && (isBehindGift || note.isPaid() || areOneState(&machine, present(note, note.told()), note.told()));
    if (!goesOn)
        goOnInUpdate(machine, note, state);
    // A level's pin that counts how often it was clicked must take his next click too. What comes there by itself
    // would lead away at each visit.
    else if (leadsAway(machine, note) && note.hasGiven() && machine.visible &&
             !machine.comesByItself(present(note, note.told()), note.value()))
        goOnInUpdate(machine, note, nullptr);
}

// Stands first in the condition of goOn because it is what makes the machine go on. Behind another
// operand it could be skipped, and the machine would stay where it was.
bool Retelling::leadsAway(GMachine& machine, const LeftNote& note) {
    Navigation& navigation = m_engine.navigation;
    bool isAway = false;
    navigation.stay([&] {
        // Cleared so that a screen found here afterwards was asked for by this machine's commands.
        navigation.nextScreenId = kNoId;
        machine.goOn(note.value(), note.done());
        isAway = navigation.nextScreenId != kNoId && machine.getStateName() == note.value();
    });
    return isAway;
}

// Starts at the first command of a state instead of in its middle. Say a machine was told "a" and
// has given something in "b": if "b" still exists it begins there, and if state is null it begins
// at "a", now marked as paid. At later visits goOn then no longer compares the told state.
void Retelling::goOnInUpdate(GMachine& machine, const LeftNote& note, const GData* state) {
    const std::string told = present(note, note.told());
    LeftNote next(machine, {}, state && note.hasGiven() ? note.value() : told, note.by());
    next.setTold(told);
    next.noteLook(machine);
    if (note.hasGiven())
        next.setGiven();
    if (note.done() > 0 || note.isPaid() || (!state && note.hasGiven()))
        next.setPaid();
    m_notes.settle(machine);
    // Put before the machine runs, so that isDue can find it for what is told meanwhile.
    m_notes.put(next);
    machine.goOn(next.value(), 0);
}

void Retelling::leaveOutWhatShows(const GMachine& machine) {
    const bool isSure = m_ownNotes.isSure(machine);
    // A sure machine loses the notes for what a first state has shown already, another one those
    // it will set anew. Seen messages, states of other machines and targets on other screens keep
    // theirs. A target that no longer exists is no obstacle to removal.
    m_notes.removeIf([&](const LeftNote& note) {
        GObject* target = m_engine.objects.at(note.objectId());
        const bool isMachine = dynamic_cast<const GMachine*>(target);
        // On another screen it shows nothing now.
        return note.by() == machine.id() && !isSeen(note, target) && !(note.isState() && isMachine) &&
               (!target || isHere(*target)) && (isSure ? m_ownNotes.hasShown(machine, note) : note.isSetAnew());
    });
}

std::string Retelling::present(const LeftNote& note, std::string value) {
    const char* key = note.isState() ? "st" : "val";
    // Looks for the element that once told this value and takes what the same element says now. If
    // it said "open" and now says "opened", the result is "opened"; without a match the value
    // comes back unchanged.
    for (const ToldElement& told : m_notes.elements()) {
        const GObject* teller = m_engine.objects.at(told.tellerId());
        if (!teller || teller->id() != note.by() || told.targetId() != note.objectId() ||
            told.note()->getStr("par") != note.parameter() || told.note()->getStr(key) != value)
            continue;
        for (const GDataPtr& element : teller->params().findGroup(told.group())) {
            if (told.isOf(*teller, *element))
                value = element->getStr(key);
        }
    }
    return value;
}

bool Retelling::isToPutBack(const std::optional<LeftNote>& note) const {
    return note && std::ranges::any_of(m_toPutBack, [&](const LeftNote& each) { return each.note() == note->note(); });
}

// Suppose teller 4 has told "on". "on" again is no news, and "off" from teller 9 is news but still
// old, so a machine that is going on ignores both. "off" from teller 4 is news and not old, and
// passes that test. An object that is no machine ignores what it is told again while its note
// waits in the queue, which will set it anyway.
std::optional<bool> Retelling::isDue(const GObject& teller, const GObject& target, const std::string& state) {
    const bool isMachine = dynamic_cast<const GMachine*>(&target);
    const std::optional<LeftNote> note = m_notes.find(target);
    const bool isNews = !note || !areOneState(&target, note->told(), state);
    const bool isOld = note && (!isNews || note->by() != teller.id());
    if (m_isGoingOn && note && isSeen(*note, &target) && !isNews)
        return false;
    // A machine goes on by itself from where it was then.
    if (m_isGoingOn && isMachine && isOld)
        return false;
    if (m_engine.telling.isAgain && !m_isGoingOn && !m_isTakingOver && note &&
        (isOld || dynamic_cast<const GMachine*>(&teller)))
        return true;
    if (m_engine.telling.isAgain && !isMachine && isToPutBack(note))
        return false;
    return std::nullopt;
}

bool Retelling::isHere(GObject& target) const {
    const auto* screen = target.getRoot().as<GScreen>();
    return target.getType() == TypeCode::Options || (screen && screen->isGlobal()) ||
           target.getRoot().id() == m_engine.navigation.currentScreenId;
}

// Objects on global screens and the options pass isHere on every screen. Once known they are not
// put back again, or each change of screen would reset them.
bool Retelling::isStill(GObject& target) {
    const bool isElsewhere = target.getRoot().id() != m_engine.navigation.currentScreenId;
    return (target.isFrozen() || isElsewhere) && m_notes.isKnown(target);
}

} // namespace tessarine::viewer
