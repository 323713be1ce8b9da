#include "viewer/core/scene/OnceTold.h"

#include "viewer/core/options/GOptions.h"
#include "viewer/core/scene/GScreen.h"
#include "viewer/core/script/Commands.h"
#include "viewer/core/script/Foresight.h"
#include "viewer/core/script/FormerNames.h"
#include "viewer/core/script/GMachine.h"
#include "viewer/core/script/Payments.h"
#include "viewer/core/script/ToldWay.h"
#include "viewer/core/services/ObjectInterfaces.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

constexpr const char* kGroup = "told";
/// The notes in it: a copy of each element that was told, and how an object has gone on since it was told to enter a
/// state.
constexpr const char* kElement = "el";
constexpr const char* kWay = "way";
/// On the way of a machine in a message that it has closed, or that has given something: the message.
constexpr const char* kMessage = "closed";
/// On an element that the player has set off.
constexpr const char* kByPress = "press";
/// On one of these that has yet to be paid for.
constexpr const char* kUnpaid = "unpaid";
/// On one that somebody else has changed since, such as a prize that was taken.
constexpr const char* kChanged = "changed";

bool isGlobal(GObject& object) {
    const auto* screen = object.getRoot().as<GScreen>();
    return object.getType() == TypeCode::Options || (screen && screen->isGlobal());
}

bool areSame(const GData& one, const GData& other, std::initializer_list<std::string_view> keys) {
    return std::ranges::all_of(keys, [&](std::string_view key) { return one.getStr(key) == other.getStr(key); });
}

template <typename Visit>
void forEachElement(const GObject& teller, std::string_view groups, Visit visit) {
    for (const std::string_view group : strTok(groups, ",")) {
        for (const GDataPtr& element : teller.params().findGroup(group))
            visit(*element);
    }
}

/// Whether a note is of an element: the one that says the same, or else that which an update of the game has put in its
/// place.
bool isNoteOf(const GData& note, const GObject& teller, const GData& element) {
    const GDataGroup all = teller.params().findGroup(element.tag());
    return note.getInt("by", kNoId) == teller.id() && note.getStr("in") == element.tag() &&
           areSame(note, element, {"obj", "par"}) &&
           (areSame(note, element, {"st"}) || std::ranges::none_of(all, [&](const GDataPtr& each) {
                return areSame(note, *each, {"obj", "par", "st"});
            }));
}

/// Whether it has set a parameter of its own so.
bool setsItself(const GObject& object, const std::string& parameter) {
    const auto* machine = dynamic_cast<const GMachine*>(&object);
    const GData* state = machine && !parameter.empty() ? machine->findState(machine->getStateName()) : nullptr;
    return state && isByNote(object) && std::ranges::any_of(state->findGroup("init"), [&](const GDataPtr& command) {
               return command->has(parameter);
           });
}

/// The value that an object shows.
std::string placeOf(const GObject& teller) {
    const auto* display = dynamic_cast<const IValueDisplay*>(&teller);
    return display ? display->place() : std::string();
}

} // namespace

bool OnceTold::keeps(const GObject& object, std::string_view parameter) {
    const auto* keeper = dynamic_cast<const Keeper*>(&object);
    return object.getType() == TypeCode::Options ||
           (keeper && (parameter.empty() ? keeper->keeps() : keeper->stores(parameter)));
}

void OnceTold::tell(GObject& teller, std::string_view groups) {
    GDataGroup due;
    forEachElement(teller, groups, [&](const GData& element) { due.push_back(element.copy()); });
    tell(teller, due);
}

void OnceTold::tellRest(GObject& teller, std::string_view groups) {
    const std::string place = placeOf(teller);
    GDataGroup due;
    forEachElement(teller, groups, [&](const GData& element) {
        const auto isNoted = [&](const GDataPtr& note) {
            // Another display of the value may have told the same.
            const bool isOfValue =
                !place.empty() && note->getStr("of") == place && areSame(*note, element, {"obj", "par", "val"});
            const GObject* target = m_engine.objects.at(element.getInt("obj", kNoId));
            return isNoteOf(*note, teller, element) ||
                   (isOfValue && areOneState(target, note->getStr("st"), element.getStr("st")));
        };
        if (std::ranges::none_of(notes(), isNoted))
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
        removeNotes([&](const GData& note) { return isNoteOf(note, teller, *element); });
        const GDataPtr note = element->copy();
        note->setTag(kElement);
        note->setAttr("by", std::to_string(teller.id()));
        note->setAttr("in", element->tag());
        note->setAttr("of", placeOf(teller));
        if (byPress)
            note->setAttr(kByPress, "1");
        player().addChild(kGroup, true).appendChild(note);
        if (const GObject* target = m_engine.objects.at(element->getInt("obj", kNoId));
            target && !target->visible && !byPress && !m_engine.telling.isAgain &&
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
        removeNotes([&](const GData& note) { return isNoteOf(note, teller, element); });
        // Nor does it matter any more what a press has made of that, or of what lies in a window opened from there.
        const GObject* target = m_engine.objects.at(element.getInt("obj", kNoId));
        if (!target || isTold(target->id()))
            return;
        removeNotes([&](const GData& note) {
            const GObject* object = m_engine.objects.at(note.getInt("obj", kNoId));
            const GObject* window = object ? messageAround(*object) : nullptr;
            return note.getBool(kByPress) && (object == target || (window && messageOf(*window) == target));
        });
    });
}

bool OnceTold::isTold(int objectId) {
    return std::ranges::any_of(notes(), [&](const GDataPtr& note) {
        return note->tag() == kElement && note->getInt("obj", kNoId) == objectId && !note->getBool(kByPress);
    });
}

void OnceTold::tellAgain() {
    removeNotes([](const GData& note) { return note.getBool(kUnpaid); });
    for (const GDataPtr& note : notes()) {
        GObject* object = note->tag() == kWay ? m_engine.objects.at(note->getInt("obj", kNoId)) : nullptr;
        if (const auto* machine = object ? object->as<GMachine>() : nullptr)
            usePresentNames(*note, *machine);
    }
    // The scripts of this visit may have emptied a bar, which then has yet to tell of its end.
    for (const GDataPtr& note : notes()) {
        GObject* teller = m_engine.objects.at(note->getInt("by", kNoId));
        if (auto* display = teller && teller->initCount() > 0 ? teller->as<IValueDisplay>() : nullptr)
            display->follow();
    }
    m_engine.telling.during({.isOnce = true, .isAgain = true}, [&] {
        for (const GDataPtr& note : notes())
            note->tag() == kWay ? goAgain(*note) : actAgain(*note);
    });
    m_known.merge(m_met);
    m_met.clear();
    m_shown.clear();
    m_noted.clear();
    m_begins = false;
}

void OnceTold::actAgain(GData& note) {
    GObject* target = m_engine.objects.at(note.getInt("obj", kNoId));
    const std::string state = note.getStr("st");
    const GDataPtr way = note.getBool(kByPress) && target ? wayOf(target->id(), &state) : nullptr;
    // One that knows how far it is has shown that by itself.
    if (note.getBool(kByPress) && target &&
        (isByNote(*target) || (remembers(*target, firstStateOf(*target)) && remembers(*target, state))))
        return;
    if (note.getBool(kByPress) && target && m_shown.contains({target->id(), note.getStr("par")}))
        return;
    // Who could not pay has to click again.
    if (way && !way->getBool(kGiven) &&
        (asks(*target, state) || way->getStr("go").find(kByAnswer) != std::string::npos))
        return;
    // Who has noted that a prize was taken has put it away. One that was brought since then is there.
    if (target && (note.getBool(kByPress) || note.getBool(kChanged)) &&
        (m_noted.contains({target->id(), note.getStr("par")}) || setsItself(*target, note.getStr("par"))))
        return;
    GObject* teller = m_engine.objects.at(note.getInt("by", kNoId));
    // The scene of who has told it need not be loaded, and an update may have taken away what a click has done.
    bool isMissing = !teller || note.getBool(kByPress);
    if (teller) {
        forEachElement(*teller, note.getStr("in"), [&](const GData& element) {
            if (!isNoteOf(note, *teller, element))
                return;
            isMissing = false;
            const bool isNews = target && followUpdate(note, *target, element.getStr("st"));
            m_engine.telling.during({.isOnce = true, .isAgain = !isNews}, [&] { teller->act(element); });
        });
    }
    if (target && isMissing)
        target->act(note);
}

bool OnceTold::followUpdate(GData& note, const GObject& target, const std::string& state) {
    const std::string former = note.getStr("st");
    if (state == former)
        return false;
    note.setAttr("st", state);
    const GDataPtr way = wayOf(target.id(), &former);
    if (way && !wayOf(target.id(), &state)) {
        way->setAttr("go", former + ',' + way->getStr("go"));
        way->setAttr(kGivenAt, std::to_string(way->getStr("go").size()));
        way->setAttr("st", state);
    }
    return way && !way->getBool(kGiven);
}

void OnceTold::goAgain(const GObject& target, const std::string& state) {
    if (const GDataPtr way = wayOf(target.id(), &state))
        m_engine.telling.during({.isOnce = true, .isAgain = true}, [&] { goAgain(*way); });
}

void OnceTold::goAgain(GData& way) {
    GObject* object = m_engine.objects.at(way.getInt("obj", kNoId));
    auto* machine = object ? object->as<GMachine>() : nullptr;
    // One that knows how far it is goes on from there.
    const std::string begin = way.has(kMessage) ? std::string() : way.getStr("st");
    if (machine && remembers(*machine, begin.empty() ? firstStateOf(*machine) : begin))
        return;
    // One that is kept between visits has gone it already.
    const bool isStill = machine && machine->isFrozen() && machine->initCount() > 1;
    if (machine && m_told.contains(way.getInt(kMessage, kNoId)) &&
        (isStill || machine->getStateName() == way.getStr("st"))) {
        m_told[machine->id()].state = way.getStr("st");
        m_told[machine->id()].isKept = isStill;
    }
    const auto told = machine ? m_told.find(machine->id()) : m_told.end();
    // One on a global screen that has not been visited yet has nowhere to go on from.
    if (told == m_told.end() || told->second.isKept || told->second.state != way.getStr("st") ||
        machine->getState() < 0)
        return;
    if (std::exchange(told->second.hasGone, true))
        return;
    const bool isGiven = way.getBool(kGiven);
    std::string steps = way.getStr("go");
    // Whoever could not pay for a chest, or has not brought what was asked for, can click again.
    const int given = isGiven ? way.getInt(kGivenAt, static_cast<int>(steps.size())) : 0;
    for (const std::string_view step : strTok(steps, ",")) {
        const std::size_t click = steps.rfind(kByClick, step.data() - steps.data());
        if (click == steps.npos || std::cmp_less(click, given) || !asks(*machine, stateOf(step)))
            continue;
        way.setAttr("go", steps.substr(0, click));
        break;
    }
    std::string done;
    std::string present = way.getStr("st");
    // What a command has led to at once has been gone by now.
    const auto isPassed = [&](const std::string& step) {
        const GData* state = step.starts_with(kByClick) ? nullptr : machine->findState(present);
        return state && machine->getStateName() != present &&
               std::ranges::any_of(state->children(), [&](const GDataPtr& each) { return each->getStr("go") == step; });
    };
    // An answer may change what follows.
    while ((steps = way.getStr("go")).size() > done.size()) {
        const std::string step = stepAt(steps, done.size());
        if (!step.starts_with(kByAnswer) && !isPassed(step) &&
            !machine->goAgain(std::string(stateOf(step)), step.starts_with(kByClick)))
            break;
        present = stateOf(step);
        done += step + ',';
    }
    const auto gives = [&](std::string_view state) {
        return leadsTo(*machine, stateOf(state), isGift, [](const GObject&, const GData&) { return false; });
    };
    const std::string passed = way.getStr("st") + ',' + done;
    bool seeks = way.has(kGives) && std::ranges::none_of(strTok(passed, ","), gives) &&
                 leadsTo(*machine, machine->getStateName(), isGift, [](const GObject&, const GData&) { return true; });
    if (!isGiven || (steps.size() <= done.size() && !told->second.isFurther && !seeks))
        return;
    // An update of the game or a new answer leads elsewhere. He comes as far there: what he has clicked stays clicked,
    // and an update doesn't put what he was given, or has paid for, before him again.
    done.resize(std::min(done.size(), steps.size()));
    std::ptrdiff_t clicks = std::count(steps.begin() + std::ssize(done), steps.end(), *kByClick);
    machine->goAsFar([&](bool byClick) { return !byClick || clicks-- > 0 || seeks; },
                     [&](const std::string& state, bool byClick) {
                         done += (byClick ? kByClick : "") + state + ',';
                         seeks = seeks && !gives(state);
                     });
    way.setAttr("go", done);
    way.setAttr(kGivenAt, std::to_string(done.size()));
}

bool OnceTold::leadsOn(const GObject& object, std::string_view groups) {
    bool leads = object.params().getInt("scr", kNoId) >= 0 || object.params().getBool("back");
    forEachElement(object, groups, [&](const GData& element) {
        const GObject* target = object.getObject(element.getInt("obj", kNoId));
        leads = leads || (target && leadsAway(*target, element.getStr("st")));
    });
    return leads;
}

const GObject* OnceTold::closedBy(const GObject& object, const GData& element) {
    const GObject* closed = nullptr;
    const auto closes = [&](const GObject& who, const GData& change) {
        const GObject* target = who.getObject(change.getInt("obj", kNoId));
        if (target && m_told.contains(target->id()) && (object.isWithin(*target) || messageOf(object) == target))
            closed = target;
        return closed != nullptr;
    };
    const GObject* target = object.getObject(element.getInt("obj", kNoId));
    const auto closesLater = [&](const GObject& machine, const GData& command) {
        return command.tag() == "set" && closes(machine, command);
    };
    return closes(object, element) || (target && leadsTo(*target, element.getStr("st"), closesLater)) ? closed
                                                                                                      : nullptr;
}

void OnceTold::handOn(GObject& object, std::string_view groups, bool isDone) {
    bool isOver = isDone && m_told.contains(object.id());
    forEachElement(object, groups, [&](const GData& element) { isOver = isOver || closedBy(object, element); });
    const bool leads = leadsOn(object, groups);
    if (const GDataPtr way = isOver && isDone && !leads ? wayOf(object.id()) : nullptr)
        way->setAttr("over", "1");
    // What costs nothing and brings nothing may only lock a place for a while.
    m_payments.begin(object, isDone);
    forEachElement(object, groups, [&](const GData& element) { m_payments.note(object, element); });
    const bool isPaid = m_payments.has(object);
    // Whatever it lies in has given something by that.
    if (m_payments.hasPaid(object) && object.parent() && !m_engine.telling.isAgain)
        noteGiven(*object.parent());
    GDataGroup all;
    GDataGroup due;
    forEachElement(object, groups, [&](const GData& element) {
        all.push_back(element.copy());
        const GObject* target = object.getObject(element.getInt("obj", kNoId));
        const bool lasts = isOver || (target && isMade(target->id()));
        if (leads || !(isOver || (target && (isPaid || lasts) && changesTold(object, *target, element))))
            return;
        due.push_back(all.back());
        if (!lasts && !m_payments.hasPaid(object))
            due.back()->setAttr(kUnpaid, "1");
    });
    note(object, due, true);
    for (const GDataPtr& element : all) {
        if (std::ranges::count(due, element) > 0) {
            act(object, {element});
            continue;
        }
        // The next visit shows it again, though what was set outlasts this one.
        if (const GObject* closed = closedBy(object, *element))
            std::erase_if(m_known, [&](const auto& known) { return std::get<2>(known) == closed->id(); });
        object.act(*element);
    }
    if (leads)
        forgetOpenersOf(object);
}

void OnceTold::forgetOpenersOf(const GObject& object) {
    removeNotes([&](const GData& note) {
        const GObject* window = note.getBool(kByPress) ? m_engine.objects.at(note.getInt("obj", kNoId)) : nullptr;
        const GObject* opener = m_engine.objects.at(note.getInt("by", kNoId));
        return window && window != &object && window->getParamBool("iswindow") && object.isWithin(*window) &&
               !(opener && opener->isWithin(*window));
    });
    // Time alone may have led to it, as in a round that is lost. It has to do so anew.
    std::set<int> known;
    for (const GObject* who = toldAround(object); who && known.insert(who->id()).second;) {
        const auto told = m_told.find(who->id());
        who = told != m_told.end() ? m_engine.objects.at(told->second.by) : nullptr;
        const GDataPtr way = who ? presentWayOf(*who) : nullptr;
        if (!way)
            return;
        if (way->has("over") && !way->getBool(kGiven)) {
            way->removeAttr("over");
            removeNotes(
                [&](const GData& note) { return note.getBool(kByPress) && note.getInt("by", kNoId) == who->id(); });
        }
        const std::string steps = way->getStr("go");
        const std::size_t click = steps.rfind(kByClick);
        const std::size_t clicked = click == steps.npos ? 0 : steps.find(',', click) + 1;
        const std::size_t given = way->getBool(kGiven) ? way->getInt(kGivenAt) : 0;
        way->setAttr("go", steps.substr(0, std::max(clicked, given)));
    }
}

bool OnceTold::isMade(int objectId) {
    return std::ranges::any_of(notes(), [&](const GDataPtr& note) {
        return note->getBool(kByPress) && !note->getBool(kUnpaid) && note->getInt("obj", kNoId) == objectId;
    });
}

bool OnceTold::changesTold(const GObject& who, const GObject& target, const GData& element) {
    // A game begins anew: nobody is to find it paused or solved.
    const bool lasts =
        element.has("par") || dynamic_cast<const GMachine*>(&target) || target.getType() == TypeCode::Button;
    // A place may have been opened by the "OK" of a message.
    const GObject* told = &target;
    while (told && !isTold(told->id()) && (told == &target || !isMade(told->id())))
        told = told->parent();
    // The player goes on in a window on top of a message, such as "You have won!", until that is closed.
    const bool isOnTop =
        target.getParamBool("iswindow") && element.has("st") && (messageOf(who) || isMade(target.id()));
    return lasts && (told || isOnTop || messageAround(target) || toldAround(target)) && !isGift(who, element);
}

void OnceTold::takeBackClick(const GMachine& machine) {
    if (m_engine.telling.isAgain)
        return;
    if (const GDataPtr way = presentWayOf(machine)) {
        const std::string steps = way->getStr("go");
        way->setAttr("go", steps.substr(0, steps.rfind(kByClick)));
    }
}

Telling OnceTold::noteSet(const GMachine& machine, GObject& target, const GData& command,
                          const std::optional<std::string>& value) {
    const Telling telling = m_engine.telling;
    if (telling.isAgain || m_begins)
        return telling;
    if (const auto told = m_told.find(machine.id()); told != m_told.end()) {
        const GDataPtr way = told->second.unnoted;
        const GObject* closed = way && !way->has(kMessage) ? closedBy(machine, command) : nullptr;
        if (leadsAway(target, command.getStr("st"))) {
            takeBackClick(machine);
        } else if (closed) {
            noteWayIn(way, *closed);
        }
    }
    if (isPayment(machine, command)) {
        m_payments.note(machine, command);
        for (const GDataPtr& note : notes())
            note->removeAttr(kUnpaid);
    }
    GData present("st");
    present.setAttr("obj", std::to_string(machine.id()));
    present.setAttr("st", std::string(machine.getStateName()));
    const bool isPaid = m_payments.has(machine) || pays(machine, present);
    // A script that the player has set off may ask anew the next time. What it has done so far stays done.
    const bool isSetOff = std::ranges::any_of(notes(), [&](const GDataPtr& note) {
        return note->getBool(kByPress) && note->has("by") && note->getInt("obj", kNoId) == machine.id();
    });
    // What it does by itself as it begins, it does again if that is still so.
    bool isBack = comesTo(machine, machine.getStateName());
    if (isBack)
        forgetChange(target, command);
    if ((telling.isOnce && !isSetOff) || m_payments.isByTime(machine) || isBack ||
        leadsAway(machine, machine.getStateName()))
        return telling;
    const auto lasts = [&](const GObject& object, const GData& change) {
        return (isPaid || isMade(object.id())) && changesTold(machine, object, change);
    };
    const bool hasPaid = m_payments.hasPaid(machine);
    const bool isNoted = lasts(target, command);
    if (isNoted)
        noteChange(target, command, value, hasPaid);
    // What is sure to follow is noted by now: the player may leave before.
    bool isAhead = false;
    const auto noteAhead = [&](const GObject& who, const GData& each) {
        const GObject* next = who.getObject(each.getInt("obj", kNoId));
        const bool isPlain = each.tag() == "set" && each.getStr("op", "=") == "=" && !each.has("par2");
        if (isBack && isPlain && next)
            forgetChange(*next, each);
        else if (isAhead && isPlain && next && lasts(*next, each))
            noteChange(*next, each, each.has("par") ? std::optional(each.getStr("val")) : std::nullopt, hasPaid);
        isAhead = isAhead || &each == &command;
        return isAhead && isQuestion(each);
    };
    (void)leadsTo(machine, machine.getStateName(), noteAhead, [&](const GObject& who, const GData& each) {
        isBack = isBack || (isAhead && comesTo(who, each.getStr("go")));
        return isAhead && !isPlayers(each);
    });
    return isNoted ? Telling{.isOnce = true} : telling;
}

void OnceTold::noteChange(const GObject& target, const GData& command, const std::optional<std::string>& value,
                          bool hasPaid) {
    const auto note = std::make_shared<GData>(kElement);
    note->setAttr("obj", std::to_string(target.id()));
    note->setAttr(kByPress, "1");
    if (!hasPaid && !isMade(target.id()))
        note->setAttr(kUnpaid, "1");
    if (value) {
        note->setAttr("par", command.getStr("par"));
        note->setAttr("val", *value);
    }
    if (command.has("st"))
        note->setAttr("st", command.getStr("st"));
    forgetChange(target, command);
    player().addChild(kGroup, true).appendChild(note);
}

void OnceTold::forgetChange(const GObject& target, const GData& command) {
    removeNotes([&](const GData& note) {
        return note.getBool(kByPress) && note.getInt("obj", kNoId) == target.id() &&
               note.getStr("par") == command.getStr("par") && note.has("st") == command.has("st");
    });
}

bool OnceTold::isPastFor(const GObject& target, const std::string& state) {
    const auto notesIt = [&](const GObject& who, const GData& command) {
        return &who == &target && isGift(who, command) && command.getStr("op", "=") == "=";
    };
    const auto told = m_told.find(target.id());
    return !remembers(target, state) && leadsTo(target, state, notesIt) &&
           (remembers(target, firstStateOf(target)) || (told != m_told.end() && remembers(target, told->second.state)));
}

void OnceTold::noteChanged(const GObject& teller, const GObject& target, const std::string& parameter) {
    if (m_engine.telling.isAgain || m_begins)
        return;
    for (const GDataPtr& note : notes()) {
        if (note->tag() == kElement && note->getInt("obj", kNoId) == target.id() && note->getStr("par") == parameter &&
            note->getInt("by", kNoId) != teller.id())
            note->setAttr(kChanged, "1");
    }
}

void OnceTold::noteShown(const GObject& teller, const GObject& target, const std::string& parameter) {
    noteChanged(teller, target, parameter);
    if (!m_engine.telling.isAgain && !m_begins)
        return;
    if (remembers(teller, firstStateOf(teller)) || remembers(teller, teller.getStateName()))
        m_shown.emplace(target.id(), parameter);
    if (!m_engine.telling.isAgain && isByNote(teller))
        m_noted.emplace(target.id(), parameter);
}

bool OnceTold::isDue(const GObject& teller, GObject& target, const std::string& state) {
    const Telling telling = m_engine.telling;
    noteShown(teller, target, {});
    if (!telling.isOnce || (telling.isAgain && !isHere(teller, target)))
        return !telling.isOnce;
    GDataPtr way = wayOf(target.id(), &state);
    if (telling.isAgain && (onlySaves(target, state) || isPastFor(target, state)))
        return false;
    if (keeps(target))
        noteGiven(teller);
    (void)meet(teller, target, state);
    if (telling.isAgain && !way)
        way = renamedWay(target, state);
    Told& told = m_told[target.id()];
    told.state = state;
    told.left.reset();
    told.hasGone = false;
    const bool isOver = told.isKept || keeps(target) || (way && way->getBool("over"));
    if (auto* machine = told.isKept && way ? target.as<GMachine>() : nullptr)
        handOnAgain(*machine, *way);
    if (telling.isAgain && (way || isOver))
        return !isOver;
    // One that notes what was paid for leads there without a further price.
    const bool isPaid = way && way->getBool(kGiven) && remembers(target, state);
    player().addChild(kGroup, true).removeChild(way.get());
    const GDataPtr next = addWay(target.id(), state);
    if (isPaid)
        next->setAttr(kGiven, "1");
    return true;
}

void OnceTold::handOnAgain(GMachine& machine, const GData& way) {
    const std::string steps = way.getStr("st") + ',' + way.getStr("go");
    for (std::size_t at = 0; at < steps.size();) {
        const std::string step = stepAt(steps, at);
        at += step.size() + 1;
        const std::string next = stepAt(steps, std::min(at, steps.size()));
        const GData* state = machine.findState(stateOf(step));
        for (const GDataPtr& command : state ? state->children() : GDataGroup()) {
            if (command->tag() == "set" && command->getInt("obj", kNoId) >= 0)
                (void)runCommand(machine, *command);
            const bool leadsOn = isQuestion(*command) || command->tag() == "set" || command->tag() == "init";
            if (leadsOn && !next.empty() && !next.starts_with(kByClick) && command->getStr("go") == stateOf(next))
                break;
        }
    }
}

std::optional<std::string> OnceTold::dueValue(const GObject& teller, GObject& target, const GData& element,
                                              const std::string& value) {
    const Telling telling = m_engine.telling;
    const std::string path = element.getStr("par");
    if (!telling.isOnce && m_begins)
        m_reset.emplace(target.id(), path);
    noteShown(teller, target, path);
    if (!telling.isOnce)
        return value;
    const std::string sum = "told.sum.o" + std::to_string(target.id()) + '.' + path;
    if (telling.isAgain && (!isHere(teller, target) || (keeps(target, path) && !target.getParam(path).empty())))
        return std::nullopt;
    if (keeps(target, path))
        noteGiven(teller);
    const bool isKnown = meet(teller, target, element.toXml());
    // Who is shown anew begins anew at the next visit.
    if (const std::string first; !telling.isAgain && path == "vis" && value != "0")
        player().addChild(kGroup, true).removeChild(wayOf(target.id(), &first).get());
    if (!telling.isAgain && path == "vis" && value != "0" && !target.visible)
        forgetIn(target);
    if (!telling.isAgain && !keeps(target, path) &&
        (element.getStr("op", "=") != "=" || value != element.getStr("val") || player().hasPath(sum)))
        player().setValue(sum, value);
    if (!telling.isAgain)
        return value;
    // It still has what it was told, and what others have made of that, unless a first state has set it anew.
    const bool isStill = isKnown && !m_reset.contains({target.id(), path});
    return isStill ? target.params().getValue(path) : player().getValue(sum, value);
}

bool OnceTold::meet(const GObject& teller, GObject& target, const std::string& what) {
    GOptions* options = m_engine.options();
    const GDataPtr player = options ? options->sharedPlayerGroup() : nullptr;
    const std::tuple key(player, teller.id(), target.id(), what);
    const bool isKnown = m_known.contains(key);
    // What a visit tells twice is no older for that.
    (m_engine.telling.isAgain ? m_met : m_known).insert(key);
    // Only what is on the screen has begun anew, unless it is frozen.
    const bool isStill = target.isFrozen() || target.getRoot().id() != m_engine.navigation.currentScreenId;
    Told& told = m_told[target.id()];
    told.wasSeen = told.wasSeen || target.visible;
    // Who closes what he lies in has not told it.
    if (!teller.isWithin(target))
        told.by = teller.id();
    told.isKept = m_engine.telling.isAgain && isKnown && isStill;
    return isKnown;
}

void OnceTold::noteGiven(const GObject& teller) {
    std::set<int> known;
    for (const GObject* who = &teller; who;) {
        const auto told = m_told.find(who->id());
        const bool isNew = told != m_told.end() && known.insert(who->id()).second;
        if (const GDataPtr way = isNew ? presentWayOf(*who) : nullptr) {
            if (told->second.unnoted && !way->has(kMessage))
                noteWayIn(way, *toldAround(*who));
            way->setAttr(kGiven, "1");
            if (who == &teller)
                way->setAttr(kGives, "1");
            way->setAttr(kGivenAt, std::to_string(way->getStr("go").size()));
        }
        who = isNew ? m_engine.objects.at(told->second.by) : who->parent();
    }
}

bool OnceTold::isHere(const GObject& teller, GObject& target) {
    const GObject* message = messageOf(teller);
    if (message && message != &target && target.isWithin(*message) && !message->visible) {
        const auto told = m_told.find(message->id());
        if (told == m_told.end() || !told->second.wasSeen)
            return false;
    }
    return isGlobal(target) || target.getRoot().id() == m_engine.navigation.currentScreenId;
}

void OnceTold::noteState(const GMachine& machine, const std::string& state, const GObject& sender) {
    m_payments.handOn(sender, machine);
    const GObject* message = messageOf(sender);
    m_behind[machine.id()] = message ? message->id() : kNoId;
    const auto told = m_told.find(machine.id());
    if (m_engine.telling.isAgain || told == m_told.end())
        return;
    std::optional<std::string>& left = told->second.left;
    if (const GDataPtr way = presentWayOf(machine); way && returnTo(*way, state))
        left.reset();
    else if (!left)
        left = machine.getStateName();
}

Telling OnceTold::noteAnswer(const GMachine& machine, const GData& question, std::string& state) {
    if (isQuestion(question) && !state.empty())
        m_payments.noteAnswer(machine, question);
    // A state that a command leads to at once is a step as well.
    if (m_told.contains(machine.id()) && !isQuestion(question) && !state.empty() && !m_engine.telling.isAgain)
        (void)addStep(machine, state);
    if (!m_told.contains(machine.id()) || !isQuestion(question))
        return m_engine.telling;
    const GDataPtr way = presentWayOf(machine);
    if (!m_engine.telling.isAgain || !way || !way->has(kAnswered)) {
        if (!state.empty())
            (void)addStep(machine, kByAnswer + state);
        return m_engine.telling;
    }
    const std::string steps = way->getStr("go");
    const std::string passed = stepsTo(*way, machine.getStateName()).value_or(steps);
    const std::string next = stepAt(steps, passed.size());
    const bool isAnswer = next.starts_with(kByAnswer) && std::ranges::count(goalsOf(question), stateOf(next)) > 0;
    const std::string then(isAnswer ? stateOf(next) : "");
    const bool stands = way->getBool(kGiven) && !comesTo(machine, machine.getStateName());
    // A machine that still waits for an answer asks again.
    const GDataGroup commands = machine.findState(machine.getStateName())->children();
    const auto isOpen = [&](const GDataPtr& each) {
        return isQuestion(*each) &&
               !(next.starts_with(kByAnswer) && std::ranges::count(goalsOf(*each), stateOf(next)) > 0);
    };
    const bool waits =
        then.empty() && std::all_of(std::ranges::find(commands, &question, &GDataPtr::get), commands.end(), isOpen);
    if (state == then || (stands && !waits)) {
        state = then;
        return m_engine.telling;
    }
    way->setAttr("go", state.empty() ? passed : passed + kByAnswer + state + ',');
    if (!way->getBool(kGiven))
        return {.isOnce = true};
    // He finds open what is open by now, but isn't paid again.
    m_told[machine.id()].isFurther = !state.empty();
    return m_engine.telling;
}

Telling OnceTold::noteStep(const GMachine& machine, const std::string& state, bool byClick) {
    if (byClick)
        m_payments.begin(machine);
    return addStep(machine, (byClick ? kByClick : "") + state);
}

Telling OnceTold::addStep(const GMachine& machine, const std::string& step) {
    const std::string_view state = stateOf(step);
    auto told = m_told.find(machine.id());
    if (told == m_told.end() && (m_engine.telling.isAgain || !toldAround(machine)))
        return {};
    if (m_engine.telling.isAgain)
        return m_engine.telling;
    // Its way is noted once it has closed the message in which it lies.
    if (told == m_told.end()) {
        told = m_told.try_emplace(machine.id()).first;
        told->second.state = machine.getStateName();
        told->second.by = machine.parent()->id();
        told->second.unnoted = makeWay(machine.id(), told->second.state);
    }
    if (std::optional<std::string>& left = told->second.left) {
        if (*left == state)
            left.reset();
        return {};
    }
    GDataPtr way = presentWayOf(machine);
    if (!way)
        way = addWay(machine.id(), told->second.state);
    if (!returnTo(*way, state))
        way->setAttr("go", way->getStr("go").append(step) + ',');
    return {.isOnce = true};
}

GData& OnceTold::player() {
    GOptions* options = m_engine.options();
    return options ? options->getPlayerGroup() : m_unsaved;
}

GDataGroup OnceTold::notes() {
    const GData* told = player().findChild(kGroup);
    return told ? told->children() : GDataGroup();
}

void OnceTold::removeNotes(const std::function<bool(const GData&)>& isGone) {
    for (const GDataPtr& note : notes()) {
        if (isGone(*note))
            player().addChild(kGroup, true).removeChild(note.get());
    }
}

GDataPtr OnceTold::wayOf(int objectId, const std::string* state) {
    GDataPtr last;
    for (const GDataPtr& note : notes()) {
        if (note->tag() == kWay && note->getInt("obj", kNoId) == objectId && (!state || note->getStr("st") == *state))
            last = note;
    }
    return last;
}

GDataPtr OnceTold::renamedWay(GObject& target, const std::string& state) {
    const GDataPtr way = wayOf(target.id());
    const auto* machine = target.as<GMachine>();
    const std::string former = way ? way->getStr("st") : std::string();
    if (!machine || former.empty() || machine->findState(former))
        return nullptr;
    way->setAttr("st", state);
    return way;
}

GDataPtr OnceTold::presentWayOf(const GObject& object) {
    const auto told = m_told.find(object.id());
    if (told == m_told.end())
        return nullptr;
    return told->second.unnoted ? told->second.unnoted : wayOf(object.id(), &told->second.state);
}

const GObject* OnceTold::toldAround(const GObject& object) const {
    const GObject* parent = object.parent();
    while (parent && !m_told.contains(parent->id()))
        parent = parent->parent();
    return parent;
}

const GObject* OnceTold::messageAround(const GObject& object) {
    const GObject* window = object.parent();
    if (!window || wayOf(window->id()))
        return window;
    return messageOf(*window);
}

const GObject* OnceTold::messageOf(const GObject& object) {
    const auto behind = m_behind.find(object.id());
    return behind != m_behind.end() ? m_engine.objects.at(behind->second) : messageAround(object);
}

void OnceTold::noteWayIn(const GDataPtr& way, const GObject& message) {
    way->setAttr(kMessage, std::to_string(message.id()));
    player().addChild(kGroup, true).appendChild(way);
}

void OnceTold::forgetIn(const GObject& message) {
    removeNotes([&](const GData& note) {
        const GObject* object = note.getBool(kByPress) ? m_engine.objects.at(note.getInt("obj", kNoId)) : nullptr;
        return object && object != &message && object->isWithin(message);
    });
    for (const GDataPtr& way : notes()) {
        if (way->getInt(kMessage, kNoId) != message.id())
            continue;
        player().addChild(kGroup, true).removeChild(way.get());
        // It may have closed the message in this visit already.
        GObject* machine = m_engine.objects.at(way->getInt("obj", kNoId));
        if (machine && m_told.erase(machine->id()) > 0)
            m_engine.telling.during({}, [&] { machine->state(way->getStr("st")); });
    }
}

GDataPtr OnceTold::makeWay(int objectId, const std::string& state) const {
    auto way = std::make_shared<GData>(kWay);
    way->setAttr("obj", std::to_string(objectId));
    way->setAttr("st", state);
    if (!m_engine.telling.isAgain)
        way->setAttr(kAnswered, "1");
    return way;
}

GDataPtr OnceTold::addWay(int objectId, const std::string& state) {
    GDataPtr way = makeWay(objectId, state);
    player().addChild(kGroup, true).appendChild(way);
    return way;
}

} // namespace tessarine::viewer
