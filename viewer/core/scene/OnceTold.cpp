#include "viewer/core/scene/OnceTold.h"

#include "viewer/core/scene/Keeper.h"
#include "viewer/core/script/Foresight.h"
#include "viewer/core/script/GMachine.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

template <typename Visit>
void forEachElement(const GObject& teller, std::string_view groups, Visit visit) {
    for (const std::string_view group : strTok(groups, ",")) {
        for (const GDataPtr& element : teller.params().findGroup(group))
            visit(*element);
    }
}

/// Whether an object leads to another screen as it does what its groups say.
bool leadsOn(const GObject& object, std::string_view groups) {
    bool leads = object.params().getInt("scr", kNoId) >= 0 || object.params().getBool("back");
    forEachElement(object, groups, [&](const GData& element) {
        const GObject* target = object.getObject(element.getInt("obj", kNoId));
        leads = leads || (target && leadsAway(*target, element.getStr("st")));
    });
    return leads;
}

} // namespace

void OnceTold::tell(GObject& teller, std::string_view groups) {
    GDataGroup due;
    forEachElement(teller, groups, [&](const GData& element) { due.push_back(element.copy()); });
    tell(teller, due);
}

void OnceTold::tellRest(GObject& teller, std::string_view groups) {
    GDataGroup due;
    forEachElement(teller, groups, [&](const GData& element) {
        if (!m_notes.has(teller, element))
            due.push_back(element.copy());
    });
    tell(teller, due);
}

void OnceTold::tell(GObject& teller, const GDataGroup& due) {
    // All are noted first, since one of them may begin a new round, for which the teller forgets them.
    note(teller, due, false);
    act(teller, due);
}

void OnceTold::note(const GObject& teller, const GDataGroup& due, bool byPress) {
    for (const GDataPtr& element : due) {
        m_notes.add(teller, *element, byPress);
        const GObject* target = m_engine.objects.at(element->getInt("obj", kNoId));
        if (target && !target->visible && !byPress && !m_engine.telling.isAgain &&
            (element->has("st") || element->getStr("par") == "vis"))
            forgetIn(*target);
    }
}

void OnceTold::act(GObject& teller, const GDataGroup& due) {
    m_engine.telling.during({.isOnce = true, .isAgain = m_engine.telling.isAgain}, [&] {
        for (const GDataPtr& element : due)
            teller.act(*element);
    });
}

void OnceTold::forget(const GObject& teller, std::string_view groups) {
    forEachElement(teller, groups, [&](const GData& element) {
        m_notes.remove(teller, element);
        // Nor does it matter any more what a press has made of that, or of what lies in a window opened from there.
        const GObject* target = m_engine.objects.at(element.getInt("obj", kNoId));
        if (!target || m_notes.isTold(target->id()))
            return;
        m_notes.removeElements([&](const ToldElement& each) {
            const GObject* object = m_engine.objects.at(each.targetId());
            const GObject* window = object ? m_hearers.messageAround(*object) : nullptr;
            return each.isByPress() && (object == target || (window && m_hearers.messageOf(*window) == target));
        });
    });
}

void OnceTold::forgetIn(const GObject& message) {
    m_notes.removeElements([&](const ToldElement& each) {
        const GObject* object = each.isByPress() ? m_engine.objects.at(each.targetId()) : nullptr;
        return object && object != &message && object->isWithin(message);
    });
    for (const ToldWay& way : m_notes.ways()) {
        if (way.messageId() != message.id())
            continue;
        m_notes.remove(way);
        // It may have closed the message in this visit already.
        GObject* machine = m_engine.objects.at(way.objectId());
        if (machine && m_hearers.remove(*machine))
            m_engine.telling.during({}, [&] { machine->state(way.state()); });
    }
}

void OnceTold::handOn(GObject& object, std::string_view groups, bool isDone) {
    bool isOver = isDone && m_hearers.find(object);
    forEachElement(object, groups, [&](const GData& element) { isOver = isOver || closedBy(object, element); });
    const bool leads = leadsOn(object, groups);
    if (std::optional<ToldWay> way = isOver && isDone && !leads ? m_notes.wayOf(object.id()) : std::nullopt)
        way->setOver();
    // What costs nothing and brings nothing may only lock a place for a while.
    m_payments.begin(object, isDone);
    forEachElement(object, groups, [&](const GData& element) { m_payments.note(object, element); });
    const bool isPaid = m_payments.has(object);
    // Whatever it lies in has given something by that.
    if (m_payments.hasPaid(object) && object.parent() && !m_engine.telling.isAgain)
        m_hearers.noteGiven(*object.parent());
    GDataGroup all;
    GDataGroup due;
    forEachElement(object, groups, [&](const GData& element) {
        all.push_back(element.copy());
        const GObject* target = object.getObject(element.getInt("obj", kNoId));
        const bool lasts = isOver || (target && m_notes.isMade(target->id()));
        if (leads || !(isOver || (target && (isPaid || lasts) && changesTold(object, *target, element))))
            return;
        due.push_back(all.back());
        if (!lasts && !m_payments.hasPaid(object))
            ToldElement(due.back()).setUnpaid();
    });
    note(object, due, true);
    for (const GDataPtr& element : all) {
        if (std::ranges::count(due, element) > 0) {
            act(object, {element});
            continue;
        }
        if (const GObject* closed = closedBy(object, *element))
            m_hearers.forgetKnown(*closed);
        object.act(*element);
    }
    if (leads)
        forgetOpenersOf(object);
}

const GObject* OnceTold::closedBy(const GObject& object, const GData& element) {
    const GObject* closed = nullptr;
    const auto closes = [&](const GObject& who, const GData& change) {
        const GObject* target = who.getObject(change.getInt("obj", kNoId));
        if (target && m_hearers.find(*target) && (object.isWithin(*target) || m_hearers.messageOf(object) == target))
            closed = target;
        return closed != nullptr;
    };
    const GObject* target = object.getObject(element.getInt("obj", kNoId));
    const auto closesLater = [&](const GObject& machine, const GData& command) {
        return command.tag() == "set" && closes(machine, command);
    };
    if (!closes(object, element) && target)
        (void)leadsTo(*target, element.getStr("st"), closesLater);
    return closed;
}

void OnceTold::forgetOpenersOf(const GObject& object) {
    m_notes.removeElements([&](const ToldElement& each) {
        const GObject* window = each.isByPress() ? m_engine.objects.at(each.targetId()) : nullptr;
        const GObject* opener = m_engine.objects.at(each.tellerId());
        return window && window != &object && window->getParamBool("iswindow") && object.isWithin(*window) &&
               !(opener && opener->isWithin(*window));
    });
    // Time alone may have led to it, as in a round that is lost. It has to do so anew.
    std::set<int> known;
    for (const GObject* who = m_hearers.around(object); who && known.insert(who->id()).second;) {
        const Hearer* hearer = m_hearers.find(*who);
        who = hearer ? m_engine.objects.at(hearer->by) : nullptr;
        std::optional<ToldWay> way = who ? m_hearers.wayOf(*who) : std::nullopt;
        if (!way)
            return;
        if (way->isOver() && !way->hasGiven()) {
            way->removeOver();
            m_notes.removeElements(
                [&](const ToldElement& each) { return each.isByPress() && each.tellerId() == who->id(); });
        }
        way->returnToClick();
    }
}

bool OnceTold::changesTold(const GObject& who, const GObject& target, const GData& element) {
    // A game begins anew: nobody is to find it paused or solved.
    const bool lasts =
        element.has("par") || dynamic_cast<const GMachine*>(&target) || target.getType() == TypeCode::Button;
    // A place may have been opened by the "OK" of a message.
    const GObject* told = &target;
    while (told && !m_notes.isTold(told->id()) && (told == &target || !m_notes.isMade(told->id())))
        told = told->parent();
    // The player goes on in a window on top of a message, such as "You have won!", until that is closed.
    const bool isOnTop = target.getParamBool("iswindow") && element.has("st") &&
                         (m_hearers.messageOf(who) || m_notes.isMade(target.id()));
    return lasts && (told || isOnTop || m_hearers.messageAround(target) || m_hearers.around(target)) &&
           !isGift(who, element);
}

void OnceTold::takeBackClick(const GMachine& machine) {
    if (m_engine.telling.isAgain)
        return;
    if (std::optional<ToldWay> way = m_hearers.wayOf(machine))
        way->takeBackClick();
}

Telling OnceTold::noteSet(const GMachine& machine, GObject& target, const GData& command,
                          const std::optional<std::string>& value) {
    const Telling telling = m_engine.telling;
    if (telling.isAgain || m_retelling.isAwaited())
        return telling;
    if (const Hearer* hearer = m_hearers.find(machine)) {
        const std::optional<ToldWay>& way = hearer->unnoted;
        const GObject* closed = way && !way->isInMessage() ? closedBy(machine, command) : nullptr;
        if (leadsAway(target, command.getStr("st")))
            takeBackClick(machine);
        else if (closed)
            m_notes.addIn(*closed, *way);
    }
    if (isPayment(machine, command)) {
        m_payments.note(machine, command);
        m_notes.setPaid();
    }
    // What it does by itself as it begins, it does again if that is still so.
    if (comesTo(machine, machine.getStateName())) {
        m_notes.removeChange(target, command);
        return telling;
    }
    // A script that the player has set off may ask anew the next time. What it has done so far stays done.
    const bool isToldTo = telling.isOnce && !m_notes.isSetOff(machine.id());
    // A change of what a click has made lasts as that does, whatever brings it.
    const bool isOfItself = (isToldTo || m_payments.isByTime(machine)) && !m_notes.isMade(target.id());
    if (isOfItself || leadsAway(machine, machine.getStateName()))
        return telling;
    return noteChanges(machine, target, command, value) ? Telling{.isOnce = true} : telling;
}

bool OnceTold::noteChanges(const GMachine& machine, const GObject& target, const GData& command,
                           const std::optional<std::string>& value) {
    GData present("st");
    present.setAttr("obj", std::to_string(machine.id()));
    present.setAttr("st", std::string(machine.getStateName()));
    const bool isPaid = m_payments.has(machine) || pays(machine, present);
    const bool hasPaid = m_payments.hasPaid(machine);
    const auto lasts = [&](const GObject& object, const GData& change) {
        return (isPaid || m_notes.isMade(object.id())) && changesTold(machine, object, change);
    };
    const bool isNoted = lasts(target, command);
    if (isNoted)
        m_notes.addChange(target, command, value, hasPaid);
    // What is sure to follow is noted by now: the player may leave before.
    bool isAhead = false;
    // But for what a machine does as it begins, to which this may lead back.
    bool isBack = false;
    const auto noteAhead = [&](const GObject& who, const GData& each) {
        const GObject* next = who.getObject(each.getInt("obj", kNoId));
        const bool isPlain = each.tag() == "set" && each.getStr("op", "=") == "=" && !each.has("par2");
        if (isBack && isPlain && next)
            m_notes.removeChange(*next, each);
        else if (isAhead && isPlain && next && lasts(*next, each))
            m_notes.addChange(*next, each, each.has("par") ? std::optional(each.getStr("val")) : std::nullopt, hasPaid);
        isAhead = isAhead || &each == &command;
        return isAhead && isQuestion(each);
    };
    (void)leadsTo(machine, machine.getStateName(), noteAhead, [&](const GObject& who, const GData& each) {
        isBack = isBack || (isAhead && comesTo(who, each.getStr("go")));
        return isAhead && !isPlayers(each);
    });
    return isNoted;
}

void OnceTold::noteChanged(const GObject& teller, const GObject& target, const std::string& parameter) {
    if (!m_engine.telling.isAgain && !m_retelling.isAwaited())
        m_notes.setChanged(teller, target, parameter);
}

bool OnceTold::isDue(const GObject& teller, GObject& target, const std::string& state) {
    noteChanged(teller, target, {});
    m_retelling.noteFirst(teller, target, {});
    if (!m_engine.telling.isOnce)
        return true;
    if (m_engine.telling.isAgain)
        return m_retelling.isDue(teller, target, state);
    const std::optional<ToldWay> former = m_notes.wayOf(target.id(), state);
    if (keeps(target))
        m_hearers.noteGiven(teller);
    m_hearers.hear(teller, target, state);
    m_hearers.at(target).enter(state);
    ToldWay way(target.id(), state, true);
    // One that notes what was paid for leads there without a further price.
    if (former && former->hasGiven() && remembers(target, state))
        way.setGiven();
    m_notes.remove(former);
    m_notes.add(way);
    return true;
}

std::optional<std::string> OnceTold::dueValue(const GObject& teller, GObject& target, const GData& element,
                                              const std::string& value) {
    const std::string path = element.getStr("par");
    noteChanged(teller, target, path);
    m_retelling.noteFirst(teller, target, path);
    if (!m_engine.telling.isOnce)
        return value;
    if (m_engine.telling.isAgain)
        return m_retelling.dueValue(teller, target, element, value);
    const bool isStored = keeps(target, path);
    if (isStored)
        m_hearers.noteGiven(teller);
    m_hearers.hear(teller, target, element.toXml());
    if (path == "vis" && value != "0") {
        // Who is shown anew begins anew at the next visit.
        m_notes.remove(m_notes.wayOf(target.id(), ""));
        if (!target.visible)
            forgetIn(target);
    }
    if (!isStored &&
        (element.getStr("op", "=") != "=" || value != element.getStr("val") || m_notes.hasSum(target, path)))
        m_notes.setSum(target, path, value);
    return value;
}

void OnceTold::noteState(const GMachine& machine, const std::string& state, const GObject& sender) {
    m_payments.handOn(sender, machine);
    m_hearers.noteSender(sender, machine);
    Hearer* hearer = m_hearers.find(machine);
    if (m_engine.telling.isAgain || !hearer)
        return;
    if (std::optional<ToldWay> way = m_hearers.wayOf(machine); way && way->returnTo(state))
        hearer->left.reset();
    else if (!hearer->left)
        hearer->left = machine.getStateName();
}

Telling OnceTold::noteStep(const GMachine& machine, const std::string& state, bool byClick) {
    if (byClick)
        m_payments.begin(machine);
    return addStep(machine, (byClick ? kByClick : "") + state);
}

Telling OnceTold::noteAnswer(const GMachine& machine, const GData& command, std::string& state) {
    const bool isAnswer = isQuestion(command);
    if (isAnswer && !state.empty())
        m_payments.noteAnswer(machine, command);
    if (isAnswer && m_engine.telling.isAgain && m_hearers.find(machine))
        return m_retelling.answer(machine, command, state);
    // A state that a command leads to at once is a step as well.
    if (!state.empty() && m_hearers.find(machine))
        (void)addStep(machine, (isAnswer ? kByAnswer : "") + state);
    return m_engine.telling;
}

Telling OnceTold::addStep(const GMachine& machine, const std::string& step) {
    if (m_engine.telling.isAgain)
        return m_hearers.find(machine) ? m_engine.telling : Telling();
    if (!m_hearers.find(machine)) {
        if (!m_hearers.around(machine))
            return {};
        // Its way is noted once it has closed the message in which it lies.
        Hearer& hearer = m_hearers.at(machine);
        hearer.state = machine.getStateName();
        hearer.by = machine.parent()->id();
        hearer.unnoted = ToldWay(machine.id(), hearer.state, true);
    }
    Hearer& hearer = m_hearers.at(machine);
    const std::string_view state = stateOf(step);
    if (hearer.left) {
        if (*hearer.left == state)
            hearer.left.reset();
        return {};
    }
    std::optional<ToldWay> way = m_hearers.wayOf(machine);
    if (!way) {
        way.emplace(machine.id(), hearer.state, true);
        m_notes.add(*way);
    }
    if (!way->returnTo(state))
        way->addStep(step);
    return {.isOnce = true};
}

} // namespace tessarine::viewer
