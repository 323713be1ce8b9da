#include "viewer/core/scene/OnceTold.h"

#include "viewer/core/scene/Actions.h"
#include "viewer/core/scene/FirstStates.h"
#include "viewer/core/scene/Keeper.h"
#include "viewer/core/scene/Targets.h"
#include "viewer/core/script/FormerNames.h"
#include "viewer/core/services/ObjectInterfaces.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

/// Copies, since what is told may change the groups.
GDataGroup elementsOf(const GObject& teller, std::string_view groups) {
    GDataGroup elements;
    for (const std::string_view group : strTok(groups, ",")) {
        for (const GDataPtr& element : teller.params().findGroup(group))
            elements.push_back(element->copy());
    }
    return elements;
}

bool isMachine(const GObject* object) {
    return dynamic_cast<const GMachine*>(object);
}

/// A game begins anew: nobody is to find it paused or solved. Only a clock is started or stopped for longer, since what
/// was locked until its end must come free, and a text is shown or closed for longer.
bool beginsAnew(const GObject& object, std::string_view state) {
    constexpr std::string_view kLasting[] = {"beg", "open", "start", "run", "stop", "save", "end", "close"};
    const bool lasts = dynamic_cast<const IValueDisplay*>(&object) || object.getType() == TypeCode::Text;
    return !isMachine(&object) && object.getType() != TypeCode::Button && object.getType() != TypeCode::CheckBox &&
           !(lasts && std::ranges::count(kLasting, state) > 0);
}

/// Whether a game is paused, or goes on after that. It has not begun by that.
bool onlyPauses(std::string_view state) {
    return state == "resume" || state == "run" || state == "pause";
}

/// Whether a command gives the player something that is kept for him, or takes it.
bool isGift(const GMachine& machine, const GData& command) {
    GObject* target = command.tag() == "set" ? machine.getObject(command.getInt("obj", kNoId)) : nullptr;
    return target && (keepsState(*target, command.getStr("st")) || keepsParam(*target, command.getStr("par")));
}

/// How many commands of a state it takes to have given all of that.
int countToLastGift(const GMachine& machine, const GData& state) {
    const GDataGroup commands = state.children();
    auto count = static_cast<int>(commands.size());
    while (count > 0 && !isGift(machine, *commands[static_cast<std::size_t>(count - 1)]))
        --count;
    return count;
}

/// Whether a machine will yet give or take something by itself.
bool isToGive(const GMachine& machine) {
    const std::string now(machine.getStateName());
    return std::ranges::any_of(machine.params().findGroup("st"), [&](const GDataPtr& state) {
        return countToLastGift(machine, *state) > 0 && machine.comesByItself(now, state->getStr("id"));
    });
}

bool leadsOn(const GData& element) {
    return element.getInt("scr", kNoId) >= 0 || element.getBool("back");
}

} // namespace

void OnceTold::tell(GObject& teller, std::string_view groups) {
    tell(teller, elementsOf(teller, groups), false);
}

void OnceTold::tellRest(GObject& teller, std::string_view groups) {
    GDataGroup due = elementsOf(teller, groups);
    std::erase_if(due, [&](const GDataPtr& element) {
        return std::ranges::any_of(m_notes.elements(), [&](const ToldElement& each) {
            return each.isOf(teller, *element) || each.isLike(teller, *element);
        });
    });
    tell(teller, due, m_engine.telling.isAgain);
}

void OnceTold::leadAgain(const GObject& teller, bool alsoFromPrize) {
    // With the machines that it has told, and those that they have told.
    std::vector<int> tellers = {teller.id()};
    for (std::size_t i = 0; i < tellers.size(); ++i) {
        for (const LeftNote& note : m_notes.left()) {
            const auto* machine = m_engine.getObject<GMachine>(note.objectId());
            if (!machine || !note.isState() || note.by() != tellers[i] || (note.hasGiven() && !alsoFromPrize) ||
                std::ranges::count(tellers, machine->id()) > 0)
                continue;
            tellers.push_back(machine->id());
            const GData* state = machine->findState(machine->getStateName());
            for (const GDataPtr& command : state ? state->findGroup("init") : GDataGroup()) {
                // That screen may show the clock, too.
                if (leadsOn(*command) && command->getInt("scr", kNoId) != m_engine.navigation.currentScreenId)
                    requestScreen(m_engine, *command);
            }
        }
    }
}

void OnceTold::tell(GObject& teller, const GDataGroup& due, bool isAgain) {
    for (const GDataPtr& element : due) {
        const GObject* target = m_engine.objects.at(element->getInt("obj", kNoId));
        if (target && !target->visible && (element->has("st") || element->getStr("par") == "vis"))
            forgetIn(*target);
    }
    // All are noted first, since one of them may begin a new round, for which the teller forgets them.
    for (const GDataPtr& element : due) {
        m_notes.remove(teller, *element);
        m_notes.add({teller, *element});
    }
    // What its changes have done stays.
    const bool isEnd = !due.empty() && due.front()->tag().ends_with("End");
    const int round = isEnd && m_retelling.isOfRound(teller) ? teller.id() : kNoId;
    m_engine.telling.during({.isOnce = true, .isAgain = isAgain, .round = round}, [&] {
        for (const GDataPtr& element : due)
            act(teller, *element);
    });
}

bool OnceTold::hasTold(const GObject& teller, std::string_view groups) {
    const std::vector<ToldElement> told = m_notes.elements();
    return std::ranges::any_of(elementsOf(teller, groups), [&](const GDataPtr& element) {
        return std::ranges::any_of(told, [&](const ToldElement& each) { return each.isOf(teller, *element); });
    });
}

void OnceTold::forget(const GObject& teller, std::string_view groups, bool beginsRound) {
    const bool isOver = hasTold(teller, groups);
    bool isGiving = false;
    // A level that begins anew leaves open what it has opened elsewhere, such as the next island of a map.
    const bool isLevel = isOver && m_retelling.beginsAtEachVisit(teller);
    for (const GDataPtr& element : elementsOf(teller, groups)) {
        // What it has yet to tell takes nothing from those who were told by others.
        const std::vector<ToldElement> told = m_notes.elements();
        if (std::ranges::none_of(told, [&](const ToldElement& each) { return each.isOf(teller, *element); }))
            continue;
        m_notes.remove(teller, *element);
        const int target = element->getInt("obj", kNoId);
        if (std::ranges::count(m_notes.elements(), target, &ToldElement::targetId) == 0)
            isGiving = forgetLeft(target, teller.id(), isLevel) || isGiving;
    }
    if (!isOver || !beginsRound || m_engine.telling.click == 0)
        return;
    // What the same click sets back is for the round that it has begun. What it builds stays.
    m_clicks.beginRound();
    if (!isGiving)
        m_engine.telling.isOnce = false;
}

bool OnceTold::forgetLeft(int objectId, int by, bool onlyHere) {
    GObject* target = m_engine.objects.at(objectId);
    if (target && onlyHere && !m_retelling.isHere(*target))
        return false;
    const auto* machine = m_engine.getObject<GMachine>(objectId);
    // Another that tells it anew would bring back what the player has closed or emptied since.
    if (machine && m_clicks.isToldAnew(*machine, [](const GData&) { return true; }))
        return false;
    const std::optional<LeftNote> own = machine ? m_notes.find(*machine) : std::nullopt;
    m_notes.removeIf([&](const LeftNote& note) { return note.objectId() == objectId && (own || note.by() == by); });
    // What a chest gives stays, which empties its bar itself. Anybody else begins another round.
    const bool isGiving = own && own->hasGiven() && machine->begunCommands() > 0 && machine->isState(own->value());
    const auto isLedTo = [&](const LeftNote& note) {
        if (own && note.isFrom(objectId))
            return true;
        // A button has led on, in a message or as it was shown. The script that now does this is no outcome of it.
        const GObject* by = m_engine.objects.at(note.by());
        const auto* script = m_engine.getObject<GMachine>(note.objectId());
        return target && by && by->getType() == TypeCode::Button && by->isWithin(*target) && !note.isBought() &&
               !(script && script->begunCommands() > 0);
    };
    for (const LeftNote& note : m_notes.left()) {
        // No round begins with a clock or a game that stands still.
        const bool isForRound = !isGiving || (note.isState() && onlyPauses(note.value()));
        // A clock that was started for the next round stays so. A button that its own script has locked comes free.
        const bool isItself = note.objectId() == by && m_engine.getObject<IValueDisplay>(by);
        if (!isItself && isLedTo(note) && isForRound && m_notes.has(note) && !m_clicks.hasBuilt(note))
            forgetLeft(note.objectId(), note.by(), onlyHere);
    }
    // The next round shows its messages anew. One in which the player still is stays as it is until then.
    if (machine && !isGiving && machine->getParamBool("iswindow") && !machine->visible)
        forgetIn(*machine);
    for (const GDataPtr& state : machine && !isGiving ? machine->params().findGroup("st") : GDataGroup()) {
        for (const GDataPtr& command : state->findGroup("set")) {
            const GObject* shown = m_engine.objects.at(command->getInt("obj", kNoId));
            if (shown && shown->getParamBool("iswindow") && !shown->visible && !machine->isWithin(*shown))
                forgetIn(*shown);
        }
    }
    return isGiving;
}

void OnceTold::forgetIn(const GObject& message) {
    for (const LeftNote& note : m_notes.left()) {
        GObject* object = m_engine.objects.at(note.objectId());
        if (!object || object == &message || !object->isWithin(message))
            continue;
        // A script there that does this, or that the present click has begun, has yet to come to its end.
        const auto* machine = object->as<GMachine>();
        const bool isByClick = note.click() != 0 && note.click() == m_engine.telling.click;
        if (machine && (machine->begunCommands() > 0 || isByClick))
            continue;
        m_notes.remove(note);
        // It may be so in this visit already.
        const bool hasFirst = object->params().findChild("st") || object->getType() == TypeCode::Button;
        if (!m_retelling.isAwaited() && note.isState() && hasFirst)
            m_engine.telling.during({}, [&] { object->state(firstStateOf(*object)); });
    }
}

void OnceTold::handOn(GObject& object, std::string_view groups, bool isDone) {
    handOn(object, elementsOf(object, groups), isDone);
}

void OnceTold::handOn(GObject& object, const GDataGroup& elements, bool isDone) {
    const int nextScreen = m_engine.navigation.nextScreenId;
    Telling telling = m_engine.telling;
    const bool isPress = !isDone && !telling.isAgain && telling.click == 0;
    if (isPress)
        telling.click = m_clicks.begin(object);
    if (!m_retelling.isAwaited()) {
        if (!telling.isOnce)
            telling.round = m_notes.roundOf(object);
        telling.isOnce = telling.isOnce || isTold(object);
        if (std::optional<LeftNote> note = isDone ? m_notes.find(object) : std::nullopt)
            note->setOver();
    }
    m_engine.telling.during(telling, [&] {
        // The press has ticked it.
        if (isPress && object.getType() == TypeCode::CheckBox && m_notes.find(object))
            m_noting.noteOwnState(object, std::string(object.getStateName())).setSetAnew(false);
        for (const GDataPtr& element : elements)
            act(object, *element);
    });
    if (isPress)
        m_clicks.endPress(telling.click);
    if (isPress && (leadsOn(object.params()) || m_engine.navigation.nextScreenId != nextScreen)) {
        m_clicks.takeBack(telling.click, object);
        forgetOpenersOf(object, m_clicks.hasGained(telling.click));
    }
}

void OnceTold::takeBackClick(const GMachine& machine) {
    if (!m_engine.telling.isAgain)
        m_clicks.takeBack(m_clicks.of(machine), machine);
}

void OnceTold::forgetOpenersOf(const GObject& object, bool hasGained) {
    // He leaves by the window, and not by the place in which that lies.
    const GObject* who = object.parent();
    while (who && !m_notes.find(*who) && !who->getParamBool("iswindow"))
        who = who->parent();
    // Time alone may have led to the window from which the player leaves, as in a round that is lost.
    while (isMachine(who)) {
        const std::optional<LeftNote> note = m_notes.find(*who);
        const GObject* by = note ? m_engine.objects.at(note->by()) : nullptr;
        // A bar tells only once, but a game ends anew.
        const bool endsAnew = m_clicks.isGame(by);
        if (!note || note->done() > 0 || (note->hasGiven() && !endsAnew))
            return;
        m_notes.remove(*note);
        m_notes.removeIf([&](const LeftNote& each) { return each.by() == who->id() && each.isSetAnew(); });
        // What a click has begun, such as a wheel's turn, is over. A bar's place stays open, but its message isn't
        // shown again once that has brought a prize.
        const bool isByClick = by && by->getType() == TypeCode::Button && note->value() != note->told();
        if (!isMachine(by) && !endsAnew && !isByClick && !(hasGained && who->getParamBool("iswindow")))
            m_noting.noteState(*who, note->told(), note->told(), note->by());
        who = by;
    }
}

void OnceTold::noteQuestion(const GMachine& machine, const GData& question) {
    if (isIdle())
        return;
    m_noting.noteQuestion(machine, question);
    if (m_retelling.isAwaited())
        m_ownNotes.noteQuestion(machine, question);
    // The player has asked by a click, and can do so again.
    const int click = m_clicks.of(machine);
    const std::optional<LeftNote> note = m_notes.find(machine);
    if (!m_engine.telling.isAgain && click != 0 && !m_clicks.hasPaid(click) && note && note->click() == click)
        m_clicks.takeBack(*note);
}

void OnceTold::noteWaiting(const GMachine& machine) {
    const int click = m_clicks.of(machine);
    const std::optional<LeftNote> note = m_notes.find(machine);
    if (click != 0 && click == m_engine.telling.click && isToGive(machine)) {
        m_clicks.keepOpeners();
        m_noting.noteGranted(machine);
    }
    if (click == 0 || click != m_engine.telling.click || !isTold(machine) || (note && note->click() == click))
        return;
    LeftNote left = m_noting.noteOwnState(machine, std::string(machine.getStateName()));
    // It has given that already, and then emptied the bar that had led to it.
    const GData* state = machine.findState(machine.getStateName());
    if (const int done = state ? countToLastGift(machine, *state) : 0; done > 0)
        left.setDone(done, *state);
}

bool OnceTold::isPaid(const GMachine& machine) {
    const std::optional<LeftNote> note = isIdle() ? std::nullopt : m_notes.find(machine);
    return note && note->isPaid() && note->value() == machine.getStateName();
}

Telling OnceTold::noteStep(const GMachine& machine, const std::string& state, bool byClick) {
    if (byClick)
        m_clicks.lead(machine, m_clicks.begin(machine));
    const Telling telling{.isOnce = isTold(machine), .click = m_clicks.of(machine), .round = m_notes.roundOf(machine)};
    if (telling.isOnce) {
        const std::optional<LeftNote> former = m_notes.find(machine);
        m_engine.telling.during(telling, [&] {
            LeftNote note = m_noting.noteOwnState(machine, state);
            if (former && former->isPaid() && former->done() == 0)
                note.setPaid();
        });
    }
    return telling;
}

bool OnceTold::isIdle() {
    return !m_engine.telling.isOnce && !m_notes.all();
}

bool OnceTold::lasts(const GObject& teller, const GObject& target) {
    const Telling& telling = m_engine.telling;
    // What time alone does, such as the end of a round, is for this visit.
    return telling.isOnce || (!m_retelling.isAwaited() &&
                              (isTold(teller) || (telling.click != 0 && isTold(target)) || m_clicks.builds()));
}

bool OnceTold::isDue(const GObject& teller, GObject& target, const std::string& state) {
    if (m_retelling.isAwaited())
        m_clicks.noteBegun(target, {}, state);
    if (isIdle())
        return true;
    const Telling telling = m_engine.telling;
    if (telling.isAgain && !m_retelling.isHere(target))
        return false;
    if (keepsState(target, state)) {
        m_clicks.notePurse(target, {});
        return (!telling.isAgain || m_retelling.isGoingOn()) && m_noting.noteGift(teller);
    }
    if (m_retelling.isAwaited())
        m_ownNotes.noteShown(teller, target, {});
    m_clicks.change(target, true);
    if (!telling.isAgain)
        m_clicks.lead(target, telling.click);
    if (!lasts(teller, target))
        return true;
    m_noting.noteChange(teller, target);
    if (telling.click != 0 && beginsAnew(target, state)) {
        // A message may have paused it.
        if (const std::optional<LeftNote> former = m_notes.find(target); former && onlyPauses(former->value()))
            m_notes.remove(*former);
        if (!onlyPauses(state))
            m_clicks.noteGame(target);
        return true;
    }
    if (const std::optional<bool> isDue = m_retelling.isDue(teller, target, state))
        return *isDue;
    // A bar has done so before it tells anybody.
    const bool isShown = !target.visible && !areOneState(&target, state, firstStateOf(target));
    if (isShown && target.getParamBool("iswindow") && isMachine(&teller) && !telling.isAgain && telling.click == 0)
        forgetIn(target);
    // On another screen it begins as designed.
    if (auto* machine = target.as<GMachine>();
        machine && &teller != &target && !target.isFrozen() && (target.initCount() == 0 || !m_retelling.isHere(target)))
        LeftNote(target, {}, state, teller.id()).showLook(*machine);
    m_noting.noteState(target, state, state, teller.id()).setSetAnew(m_noting.isDoneAnew(teller));
    return true;
}

bool OnceTold::isDue(const GObject& teller, GObject& target, const GData& element, const std::string& value) {
    if (m_retelling.isAwaited())
        m_clicks.noteBegun(target, element.getStr("par"), value);
    if (isIdle())
        return true;
    const Telling telling = m_engine.telling;
    if (telling.isAgain && !m_retelling.isHere(target))
        return false;
    const std::string path = element.getStr("par");
    if (keepsParam(target, path))
        return isGiftDue(teller, target, element);
    if (isAmountOfGift(target, element))
        return true;
    if (m_retelling.isAwaited())
        m_ownNotes.noteShown(teller, target, path);
    m_clicks.change(target, false);
    if (!lasts(teller, target))
        return true;
    m_noting.noteChange(teller, target);
    const std::optional<LeftNote> former = telling.isAgain ? m_notes.find(target, path) : std::nullopt;
    if (m_retelling.isToPutBack(former)) {
        // The machine's next command may ask for it.
        target.giveParam(path, former->value());
        return false;
    }
    // That is no news, and he has left it otherwise since.
    if (former && !m_retelling.isGoingOn() && !m_retelling.isTakingOver())
        return true;
    if (!telling.isAgain && telling.click == 0 && path == "vis" && value != "0" && !target.visible)
        forgetIn(target);
    m_noting.noteParameter(teller, target, element, value);
    return true;
}

bool OnceTold::isGiftDue(const GObject& teller, GObject& target, const GData& element) {
    const std::string path = element.getStr("par");
    if (m_engine.telling.isAgain && !m_retelling.isGoingOn())
        return target.getParam(path).empty();
    const bool isSum = element.getStr("op", "=") != "=";
    if (isSum)
        m_clicks.notePurse(target, path);
    if (!m_noting.noteGift(teller))
        return false;
    if (m_retelling.isAwaited())
        m_ownNotes.noteShown(teller, target, path);
    else if (!isSum && isMachine(&teller) && lasts(teller, teller))
        m_ownNotes.noteStored(teller, element);
    return true;
}

} // namespace tessarine::viewer
