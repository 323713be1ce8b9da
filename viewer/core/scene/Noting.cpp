/*
 * Keeps notes of the states that objects have entered, what these have given and which parameters
 * they have set. noteState makes a fresh note and hands it to m_clicks, and noteOwnState does so
 * while carrying over what the former note said. noteGift adds how many commands the machine had
 * begun, and isDoneAnew later compares against that number. noteChange connects the two sides: it
 * drops the target's own note or treats the change as a gift.
 */
#include "viewer/core/scene/Noting.h"

#include "viewer/core/script/GMachine.h"

namespace tessarine::viewer {

// False means that the former note was already paid. A teller that is no machine or has begun no
// command gets no note and gives true, as does one that is not told or whose retelling is awaited,
// unless isOnce is set.
bool Noting::noteGift(const GObject& teller) {
    m_clicks.pay();
    noteGranted(teller);
    const auto* machine = dynamic_cast<const GMachine*>(&teller);
    const int done = machine ? machine->begunCommands() : 0;
    if (done == 0 || (!m_engine.telling.isOnce && (m_retelling.isAwaited() || !m_notes.isTold(teller))))
        return true;
    // Read before the new note is made below. That one starts unpaid, so the paid mark is set on
    // it again at the end.
    const std::optional<LeftNote> former = m_notes.find(teller);
    const bool isPaid = former && former->isPaid();
    const std::string state(machine->getStateName());
    // A question has taken the click back that has led here. He has pressed for this all the same.
    const int click = m_engine.telling.click;
    const GObject* sender = machine->sender();
    // Counts as an answer when the teller belongs to the present click but its former note does
    // not. The sender is then noted as the one who told it, where noteOwnState would keep the
    // former teller.
    const bool isAnswer = click != 0 && sender && m_clicks.of(teller) == click && !(former && former->click() == click);
    LeftNote note =
        isAnswer ? noteState(teller, state, machine->toldState(), sender->id()) : noteOwnState(teller, state);
    note.setDone(done, *machine->findState(state));
    if (isPaid)
        note.setPaid();
    return !isPaid;
}

void Noting::noteGranted(const GObject& teller) {
    const std::optional<LeftNote> told = m_notes.find(teller);
    // Up to two others have led to the gift: who told the teller, and whose press opened the
    // window. A told machine among them that stands still gets a new note if its state is no
    // longer the noted one.
    for (const int opener : {told ? told->by() : kNoId, m_clicks.pressedForWindow()}) {
        const auto* machine = m_engine.getObject<GMachine>(opener);
        if (!machine || machine == &teller || machine->running || m_retelling.isAwaited() || m_engine.telling.isAgain)
            continue;
        const std::string state(machine->getStateName());
        const std::optional<LeftNote> left = m_notes.find(*machine);
        if (m_notes.isTold(*machine) && !(left && left->value() == state))
            noteOwnState(*machine, state);
    }
}

bool Noting::isDoneAnew(const GObject& teller) {
    const auto* machine = dynamic_cast<const GMachine*>(&teller);
    // There is a note only if there is a machine, so the tests below may use the machine without
    // asking. With 3 commands noted, the same state and 3 begun, nothing is new; with 4 begun it
    // is.
    const std::optional<LeftNote> note = machine ? m_notes.find(teller) : std::nullopt;
    return !note || note->done() == 0 || note->done() != machine->begunCommands() ||
           note->value() != machine->getStateName();
}

void Noting::noteParameter(const GObject& teller, const GObject& target, const GData& element,
                           const std::string& value) {
    LeftNote note(target, element.getStr("par"), value, teller.id());
    // It adds a sum only once.
    note.setSetAnew(element.getStr("op", "=") == "=" && isDoneAnew(teller));
    m_clicks.put(target, note);
}

// A teller without a note would be turned away by noteGift, so it is called with isOnce set, and
// with the click passed on. The target's own note is forgotten only if another object changes it
// outside any click and outside a retelling.
void Noting::noteChange(const GObject& teller, const GObject& target) {
    const Telling telling = m_engine.telling;
    // A free script that changes what was told goes on as well.
    if (!m_retelling.isAwaited() && !telling.isAgain && !telling.isOnce && !m_notes.find(teller))
        m_engine.telling.during({.isOnce = true, .click = telling.click}, [&] { noteGift(teller); });
    if (telling.click == 0 && !telling.isAgain && &teller != &target)
        m_ownNotes.forget(target);
    // What a machine has asked for and then changes itself, it doesn't ask again.
    if (m_asked.contains({teller.id(), target.id()}))
        noteGift(teller);
}

LeftNote Noting::noteState(const GObject& object, const std::string& state, const std::string& told, int by) {
    if (m_retelling.isAwaited())
        m_ownNotes.lead(object);
    // Drops what the object asked for in its former state, so that noteChange does not take a
    // later change for the answer to it.
    std::erase_if(m_asked, [&](const auto& each) { return each.first == object.id(); });
    m_notes.settle(object);
    LeftNote note(object, {}, state, by);
    note.setTold(told);
    note.setSetAnew(true);
    if (const auto* machine = dynamic_cast<const GMachine*>(&object))
        note.noteLook(*machine);
    m_clicks.put(object, note);
    return note;
}

LeftNote Noting::noteOwnState(const GObject& object, const std::string& state) {
    // Fetched first, because noteState puts a new note for the same object. Without a former one,
    // the told state is empty and the teller is kNoId.
    const std::optional<LeftNote> former = m_notes.find(object);
    LeftNote note = noteState(object, state, former ? former->told() : "", former ? former->by() : kNoId);
    if (former && former->hasGiven())
        note.setGiven();
    if (former && former->isBought())
        note.setBought();
    return note;
}

} // namespace tessarine::viewer
