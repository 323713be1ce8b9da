#include "viewer/core/scene/Retelling.h"

#include "viewer/core/scene/GScreen.h"
#include "viewer/core/scene/Keeper.h"
#include "viewer/core/script/Commands.h"
#include "viewer/core/script/Foresight.h"
#include "viewer/core/script/GMachine.h"
#include "viewer/core/script/Payments.h"
#include "viewer/core/services/ObjectInterfaces.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

constexpr Telling kAgain{.isOnce = true, .isAgain = true};

bool isGlobal(GObject& object) {
    const auto* screen = object.getRoot().as<GScreen>();
    return object.getType() == TypeCode::Options || (screen && screen->isGlobal());
}

/// Whether it has set a parameter of its own, since it has noted something.
bool setsItself(const GObject& object, const std::string& parameter) {
    const auto* machine = dynamic_cast<const GMachine*>(&object);
    const GData* state = machine && !parameter.empty() ? machine->findState(machine->getStateName()) : nullptr;
    return state && isByNote(object) && std::ranges::any_of(state->findGroup("init"), [&](const GDataPtr& command) {
               return command->has(parameter);
           });
}

/// Whoever could not pay for a chest, or has not brought what was asked for, can click again.
void takeBackUnpaid(ToldWay& way, const GMachine& machine) {
    const std::string steps = way.steps();
    const int given = way.hasGiven() ? way.givenAt(static_cast<int>(steps.size())) : 0;
    for (const std::string_view step : strTok(steps, ",")) {
        const std::size_t click = steps.rfind(kByClick, step.data() - steps.data());
        if (click != steps.npos && !std::cmp_less(click, given) && asks(machine, stateOf(step)))
            return way.setSteps(steps.substr(0, click));
    }
}

} // namespace

void Retelling::tellAll() {
    m_notes.removeElements([](const ToldElement& each) { return each.isUnpaid(); });
    for (ToldWay& way : m_notes.ways()) {
        GObject* object = m_engine.objects.at(way.objectId());
        if (const auto* machine = object ? object->as<GMachine>() : nullptr)
            way.usePresentNames(*machine);
    }
    // The scripts of this visit may have emptied a bar, which then has yet to tell of its end.
    for (const ToldElement& each : m_notes.elements()) {
        GObject* teller = m_engine.objects.at(each.tellerId());
        if (auto* display = teller && teller->initCount() > 0 ? teller->as<IValueDisplay>() : nullptr)
            display->follow();
    }
    m_engine.telling.during(kAgain, [&] {
        m_notes.forEach([&](const ToldElement& each) { actAgain(each); }, [&](const ToldWay& way) { goAgain(way); });
    });
    m_hearers.endTellingAgain();
    m_shown.clear();
    m_noted.clear();
    m_isAwaited = false;
}

void Retelling::actAgain(ToldElement note) {
    GObject* target = m_engine.objects.at(note.targetId());
    if (target && isPast(note, *target))
        return;
    GObject* teller = m_engine.objects.at(note.tellerId());
    // The scene of who has told it need not be loaded, and an update may have taken away what a click has done.
    bool isMissing = !teller || note.isByPress();
    for (const GDataPtr& element : teller ? teller->params().findGroup(note.group()) : GDataGroup()) {
        if (!note.isOf(*teller, *element))
            continue;
        isMissing = false;
        const bool isNews = target && followUpdate(note, *target, element->getStr("st"));
        m_engine.telling.during({.isOnce = true, .isAgain = !isNews}, [&] { teller->act(*element); });
    }
    if (target && isMissing)
        target->act(*note.note());
}

bool Retelling::isPast(const ToldElement& note, const GObject& target) {
    const std::string state = note.state();
    const std::pair change(target.id(), note.parameter());
    // Who has noted that a prize was taken has put it away. One that was brought since then is there.
    if ((note.isByPress() || note.isChanged()) && (m_noted.contains(change) || setsItself(target, change.second)))
        return true;
    if (!note.isByPress())
        return false;
    // One that knows how far it is has shown that by itself.
    if (m_shown.contains(change) || isByNote(target) ||
        (remembers(target, firstStateOf(target)) && remembers(target, state)))
        return true;
    // Who could not pay has to click again.
    const std::optional<ToldWay> way = m_notes.wayOf(target.id(), state);
    return way && !way->hasGiven() && (asks(target, state) || way->steps().find(kByAnswer) != std::string::npos);
}

bool Retelling::followUpdate(ToldElement& note, const GObject& target, const std::string& state) {
    const std::string former = note.state();
    if (state == former)
        return false;
    note.setState(state);
    std::optional<ToldWay> way = m_notes.wayOf(target.id(), former);
    if (way && !m_notes.wayOf(target.id(), state))
        way->beginWith(state);
    return way && !way->hasGiven();
}

bool Retelling::isDue(const GObject& teller, GObject& target, const std::string& state) {
    if (!isHere(teller, target) || onlySaves(target, state) || isPastFor(target, state))
        return false;
    std::optional<ToldWay> way = m_notes.wayOf(target.id(), state);
    if (keeps(target))
        m_hearers.noteGiven(teller);
    m_hearers.hear(teller, target, state);
    if (!way)
        way = renamedWay(target, state);
    Hearer& hearer = m_hearers.at(target);
    hearer.enter(state);
    const bool isOver = hearer.isKept || keeps(target) || (way && way->isOver());
    if (auto* machine = hearer.isKept && way ? target.as<GMachine>() : nullptr)
        handOnAgain(*machine, *way);
    if (!way && !isOver)
        m_notes.add(ToldWay(target.id(), state, false));
    return !isOver;
}

std::optional<std::string> Retelling::dueValue(const GObject& teller, GObject& target, const GData& element,
                                               const std::string& value) {
    const std::string path = element.getStr("par");
    const bool isStored = keeps(target, path);
    if (!isHere(teller, target) || (isStored && !target.getParam(path).empty()))
        return std::nullopt;
    if (isStored)
        m_hearers.noteGiven(teller);
    const bool isKnown = m_hearers.hear(teller, target, element.toXml());
    // It still has what it was told, and what others have made of that, unless a first state has set it anew.
    const bool isStill = isKnown && !m_reset.contains({target.id(), path});
    return isStill ? target.params().getValue(path) : m_notes.sum(target, path, value);
}

bool Retelling::isPastFor(const GObject& target, const std::string& state) {
    const auto notesIt = [&](const GObject& who, const GData& command) {
        return &who == &target && isGift(who, command) && command.getStr("op", "=") == "=";
    };
    const Hearer* hearer = m_hearers.find(target);
    return !remembers(target, state) && leadsTo(target, state, notesIt) &&
           (remembers(target, firstStateOf(target)) || (hearer && remembers(target, hearer->state)));
}

std::optional<ToldWay> Retelling::renamedWay(GObject& target, const std::string& state) {
    std::optional<ToldWay> way = m_notes.wayOf(target.id());
    const auto* machine = target.as<GMachine>();
    if (!way || !machine || way->state().empty() || machine->findState(way->state()))
        return std::nullopt;
    way->setState(state);
    return way;
}

bool Retelling::isHere(const GObject& teller, GObject& target) {
    const GObject* message = m_hearers.messageOf(teller);
    if (message && message != &target && target.isWithin(*message) && !message->visible) {
        const Hearer* hearer = m_hearers.find(*message);
        if (!hearer || !hearer->wasSeen)
            return false;
    }
    return isGlobal(target) || target.getRoot().id() == m_engine.navigation.currentScreenId;
}

void Retelling::noteFirst(const GObject& teller, const GObject& target, const std::string& parameter) {
    if (m_isAwaited && !m_engine.telling.isOnce)
        m_reset.emplace(target.id(), parameter);
    if (!m_engine.telling.isAgain && !m_isAwaited)
        return;
    if (remembers(teller, firstStateOf(teller)) || remembers(teller, teller.getStateName()))
        m_shown.emplace(target.id(), parameter);
    if (!m_engine.telling.isAgain && isByNote(teller))
        m_noted.emplace(target.id(), parameter);
}

void Retelling::goAgain(const GObject& target, const std::string& state) {
    if (const std::optional<ToldWay> way = m_notes.wayOf(target.id(), state))
        m_engine.telling.during(kAgain, [&] { goAgain(*way); });
}

void Retelling::goAgain(ToldWay way) {
    GObject* object = m_engine.objects.at(way.objectId());
    auto* machine = object ? object->as<GMachine>() : nullptr;
    if (!machine || !isToGo(way, *machine))
        return;
    const bool hasGiven = way.hasGiven();
    takeBackUnpaid(way, *machine);
    std::string done = goSteps(way, *machine);
    const std::string steps = way.steps();
    const auto gives = [&](std::string_view state) {
        return leadsTo(*machine, stateOf(state), isGift, [](const GObject&, const GData&) { return false; });
    };
    const std::string passed = way.state() + ',' + done;
    bool seeks = way.givesItself() && std::ranges::none_of(strTok(passed, ","), gives) &&
                 leadsTo(*machine, machine->getStateName(), isGift, [](const GObject&, const GData&) { return true; });
    if (!hasGiven || (steps.size() <= done.size() && !m_hearers.at(*machine).isFurther && !seeks))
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
    way.setSteps(done);
    way.setGivenHere();
}

bool Retelling::isToGo(const ToldWay& way, const GMachine& machine) {
    // One that knows how far it is goes on from there.
    const std::string begin = way.isInMessage() ? std::string() : way.state();
    if (remembers(machine, begin.empty() ? firstStateOf(machine) : begin))
        return false;
    // One that is kept between visits has gone it already.
    const bool isStill = machine.isFrozen() && machine.initCount() > 1;
    if (m_hearers.find(way.messageId()) && (isStill || machine.getStateName() == way.state())) {
        Hearer& hearer = m_hearers.at(machine);
        hearer.state = way.state();
        hearer.isKept = isStill;
    }
    // One on a global screen that has not been visited yet has nowhere to go on from.
    Hearer* hearer = m_hearers.find(machine);
    return hearer && !hearer->isKept && hearer->state == way.state() && machine.getState() >= 0 &&
           !std::exchange(hearer->hasGone, true);
}

std::string Retelling::goSteps(const ToldWay& way, GMachine& machine) {
    std::string done;
    std::string present = way.state();
    // What a command has led to at once has been gone by now.
    const auto isPassed = [&](const std::string& step) {
        const GData* state = step.starts_with(kByClick) ? nullptr : machine.findState(present);
        return state && machine.getStateName() != present &&
               std::ranges::any_of(state->children(), [&](const GDataPtr& each) { return each->getStr("go") == step; });
    };
    // An answer may change what follows.
    for (std::string steps; (steps = way.steps()).size() > done.size();) {
        const std::string step = stepAt(steps, done.size());
        if (!step.starts_with(kByAnswer) && !isPassed(step) &&
            !machine.goAgain(std::string(stateOf(step)), step.starts_with(kByClick)))
            break;
        present = stateOf(step);
        done += step + ',';
    }
    return done;
}

void Retelling::handOnAgain(GMachine& machine, const ToldWay& way) {
    const std::string steps = way.state() + ',' + way.steps();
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

Telling Retelling::answer(const GMachine& machine, const GData& question, std::string& state) {
    std::optional<ToldWay> way = m_hearers.wayOf(machine);
    if (!way || !way->hasAnswers())
        return m_engine.telling;
    const std::string steps = way->steps();
    const std::string passed = way->stepsTo(machine.getStateName()).value_or(steps);
    const std::string next = stepAt(steps, passed.size());
    const auto isAnswered = [&](const GData& each) {
        return next.starts_with(kByAnswer) && std::ranges::count(goalsOf(each), stateOf(next)) > 0;
    };
    const std::string then(isAnswered(question) ? stateOf(next) : "");
    const bool stands = way->hasGiven() && !comesTo(machine, machine.getStateName());
    // A machine that still waits for an answer asks again.
    const GDataGroup commands = machine.findState(machine.getStateName())->children();
    const auto isOpen = [&](const GDataPtr& each) { return isQuestion(*each) && !isAnswered(*each); };
    const bool waits =
        then.empty() && std::all_of(std::ranges::find(commands, &question, &GDataPtr::get), commands.end(), isOpen);
    if (state == then || (stands && !waits)) {
        state = then;
        return m_engine.telling;
    }
    way->setSteps(state.empty() ? passed : passed + kByAnswer + state + ',');
    if (!way->hasGiven())
        return {.isOnce = true};
    // He finds open what is open by now, but isn't paid again.
    m_hearers.at(machine).isFurther = !state.empty();
    return m_engine.telling;
}

} // namespace tessarine::viewer
