/*
 * Follows what each press of the player changes and decides which notes of it outlast the visit.
 * begin() gives a press a number, and while engine.telling.click holds that number, the other
 * methods fill its Click record and put() files notes under it. endPress() settles gains and
 * rounds, and end() takes back the notes of passing clicks and frees the rest from their click.
 * The number 0 stands for changes that no click has caused.
 */
#include "viewer/core/scene/Clicks.h"

#include "viewer/base/Text.h"
#include "viewer/core/scene/FirstStates.h"
#include "viewer/core/scene/Keeper.h"
#include "viewer/core/scene/OwnSettings.h"
#include "viewer/core/script/FormerNames.h"
#include "viewer/core/services/ObjectInterfaces.h"

#include <algorithm>
#include <ranges>

namespace tessarine::viewer {

namespace {

/// Whether a machine in that place does what a note says without the player, as a visit may begin.
bool isDoneAtFirst(const GObject& place, const LeftNote& note) {
    return isDoneAtFirst(place, Way::Possible, [&](const GData& command) {
        return command.getInt("obj", kNoId) == note.objectId() && command.getStr("par") == note.parameter() &&
               command.getStr(note.isState() ? "st" : "val") == note.value();
    });
}

/// Whether a machine would have come to the state in a note by itself, since a visit begins with another one.
bool comesFrom(const std::string& first, bool isBegun, GMachine& machine, const LeftNote& note) {
    const std::string told = note.told().empty() ? note.value() : note.told();
    const auto isSure = [&](const std::string& state) {
        return comesSurely(machine, first,
                           [&](const GData& each) { return each.tag() == "st" && each.getStr("id") == state; });
    };
    // Another visit may have a script tell it so.
    const bool isToldLater = !isBegun && isDoneAtFirst(machine.getRoot(), LeftNote(machine, {}, told, note.by()));
    if (isSure(note.value()) || isToldLater)
        return isSure(note.value()) || machine.comesByItself(told, note.value());
    // What a question might also have led to, such as one for a key, is built by the click all the same.
    return machine.comesByItself(first, told) ? isSure(told) && machine.comesByItself(told, note.value())
                                              : machine.comesByItself(first, note.value());
}

} // namespace

// A later value for the same object and parameter replaces the earlier one.
void Clicks::noteBegun(const GObject& object, const std::string& parameter, const std::string& value) {
    m_begun[{object.id(), parameter}] = value;
}

// Whether some machine has still to give the object another value than the noted one, so that the
// note cannot be left out.
bool Clicks::isSetAnew(const GObject& object, const LeftNote& note) const {
    return isToldAnew(object, [&](const GData& command) {
        return command.getStr("par") == note.parameter() &&
               command.getStr(note.isState() ? "st" : "val") != note.value();
    });
}

// Searches the "set" commands in the states that other noted machines can still reach by
// themselves.
bool Clicks::isToldAnew(const GObject& object, const std::function<bool(const GData&)>& isMeant) const {
    const auto isTold = [&](const GDataPtr& command) {
        return command->tag() == "set" && command->getInt("obj", kNoId) == object.id() && isMeant(*command);
    };
    return std::ranges::any_of(m_notes.left(), [&](const LeftNote& each) {
        const auto* machine = each.isState() ? m_engine.getObject<GMachine>(each.objectId()) : nullptr;
        if (!machine || machine == &object)
            return false;
        return std::ranges::any_of(machine->params().findGroup("st"), [&](const GDataPtr& state) {
            const std::string name = state->getStr("id");
            // In the state where a machine stands, the commands it has already carried out are
            // skipped: with 2 of 5 done, the last three are searched. Other states are searched
            // from their start.
            const std::ptrdiff_t done = name == each.value() ? each.done() : 0;
            return machine->comesByItself(each.value(), name) &&
                   std::ranges::any_of(state->children() | std::views::drop(done), isTold);
        });
    });
}

// Whether a new visit would show what the note says without it. The order matters: a command still
// to come overrules everything, then what the teller does at first, and then the value the object
// begins with.
bool Clicks::isAsBegun(GObject& object, const LeftNote& note) const {
    if (isSetAnew(object, note))
        return false;
    const auto begun = m_begun.find({object.id(), note.parameter()});
    const bool isBegun = begun != m_begun.end();
    const auto* teller = m_engine.getObject<GMachine>(note.by());
    if (teller && isDoneAtFirst(*teller, note))
        return true;
    if (note.isState()) {
        const std::string first = isBegun ? begun->second : firstStateOf(object);
        if (auto* machine = object.as<GMachine>())
            return comesFrom(first, isBegun, *machine, note);
        // A clock belongs to the round, and a button that is shown anew is as it was.
        constexpr std::string_view kPlain[] = {"up", "beg", "open", "off"};
        const auto isPlain = [&](const std::string& state) { return std::ranges::count(kPlain, state) > 0; };
        // Displays count as begun in any state. For others two different plain states are equal
        // too, so "up" matches "off".
        return object.as<IValueDisplay>() || note.value() == first || (isPlain(note.value()) && isPlain(first));
    }
    // What a machine deals itself at each visit, such as the code of a safe, differs each time.
    if (isBegun)
        return teller == &object || compareValues(note.value(), begun->second) == 0;
    const std::string designed =
        m_engine.services.registerService<OwnSettings>(m_engine).designOf(object, note.parameter()).value_or("");
    // An unset "vis" means visible, so a note of "1" is as begun and one of "0" is not.
    return compareValues(note.value(), designed.empty() && note.parameter() == "vis" ? "1" : designed) == 0;
}

// Call this before the press takes effect, as changesTold is read from the notes that exist by
// then.
int Clicks::begin(const GObject& pressed) {
    const bool isMachine = dynamic_cast<const GMachine*>(&pressed);
    // What lies in a place or a message that was told belongs to that.
    const GObject* place = isMachine ? &pressed : pressed.parent();
    int opener = openerOf(&pressed);
    // A chest has begun to wait for him by another click, such as a message's "OK".
    if (const std::optional<LeftNote> told = isMachine ? m_notes.find(pressed) : std::nullopt; opener == 0 && told)
        opener = told->click();
    // Raised before use, because the other methods take 0 for no click.
    m_clicks[++m_last] = {.pressed = pressed.id(), .changesTold = place && m_notes.isTold(*place), .opener = opener};
    return m_last;
}

int Clicks::of(const GObject& object) const {
    const auto click = m_leading.find(object.id());
    return click != m_leading.end() ? click->second : 0;
}

// Every change that can turn isPassing() goes through here, since the notes of a click carry a
// copy of that answer and must follow it. Members that isPassing() does not read are set directly.
template <typename Change>
void Clicks::update(int number, Change change) {
    if (number == 0)
        return;
    Click& click = m_clicks[number];
    const bool wasPassing = click.isPassing();
    change(click);
    if (click.isPassing() == wasPassing)
        return;
    for (LeftNote& each : m_notes.left()) {
        if (each.click() == number)
            each.setPassing(!wasPassing);
    }
}

// The object itself or anything around it counts. A passing note counts just when it has replaced
// an earlier one, as its place was then told before the click.
bool Clicks::isTold(const GObject& object) {
    return std::ranges::any_of(m_notes.left(), [&](const LeftNote& note) {
        const GObject* told = m_engine.objects.at(note.objectId());
        return told && object.isWithin(*told) && (!note.isPassing() || note.before());
    });
}

// The innermost window decides, and 0 means that there is none or that no click has opened it.
int Clicks::openerOf(const GObject* object) const {
    while (object && !object->getParamBool("iswindow"))
        object = object->parent();
    const auto opener = object ? m_openers.find(object->id()) : m_openers.end();
    return opener != m_openers.end() ? opener->second : 0;
}

// Goes back to the press that started a chain of windows. If click 5 was in a window of click 3,
// and that in one of click 1, the result is what click 1 pressed. A click outside such windows
// gives kNoId.
int Clicks::pressedForWindow() const {
    auto click = m_clicks.find(m_engine.telling.click);
    if (click == m_clicks.end() || click->second.opener == 0)
        return kNoId;
    while (click->second.opener != 0)
        click = m_clicks.find(click->second.opener);
    return click->second.pressed;
}

// To be called before the target changes, since a window is taken as opening while it is still
// hidden.
void Clicks::change(const GObject& target, bool isState) {
    const int number = m_engine.telling.click;
    const bool isWindow = target.getParamBool("iswindow");
    update(number, [&](Click& click) {
        click.changesTold = click.changesTold || isTold(target);
        // A new state of a machine alone is not "more", and neither is what happens in a window
        // that closes again by the next visit. Such a click can still pass.
        if (!isInPassingWindow(target) && (isWindow || !isState || !dynamic_cast<const GMachine*>(&target)))
            click.changesMore = true;
    });
    if (number == 0 || !isWindow || !isState || target.visible)
        return;
    m_openers[target.id()] = number;
    update(number, [](Click& click) { click.opensWindow = true; });
}

// Looks at the object and all around it. One hidden or passing window is enough, even if a window
// further in is to stay.
bool Clicks::isInPassingWindow(const GObject& object) {
    for (const GObject* each = &object; each; each = each->parent()) {
        const std::optional<LeftNote> note = each->getParamBool("iswindow") ? m_notes.find(*each) : std::nullopt;
        if (each->getParamBool("iswindow") && (!each->visible || (note && note->isPassing())))
            return true;
    }
    return false;
}

void Clicks::noteGame(const GObject& game) {
    // These just show something, and have no end.
    constexpr TypeCode kPlain[] = {TypeCode::Image, TypeCode::Text, TypeCode::Group, TypeCode::CheckBox,
                                   TypeCode::GroupBox};
    // Something counts as a game if its data tells other objects a state or a parameter.
    const bool tells = std::ranges::any_of(game.params().children(), [](const GDataPtr& each) {
        return each->has("obj") && (each->has("st") || each->has("par"));
    });
    if (!tells || std::ranges::count(kPlain, game.getType()) > 0)
        return;
    update(m_engine.telling.click, [&](Click& click) {
        click.isForGame = true;
        // Once it helps, it stays so for this click. The test runs inside update(), and so just
        // for a real click number.
        click.helps = click.helps || isPlayedBefore(game);
    });
}

// False if the game or anything around it is hidden or was changed by this very click, since the
// click has then started it.
bool Clicks::isPlayedBefore(const GObject& game) {
    const int click = m_engine.telling.click;
    for (const GObject* each = &game; each; each = each->parent()) {
        const std::optional<LeftNote> state = m_notes.find(*each), shown = m_notes.find(*each, "vis");
        if (!each->visible || (state && state->click() == click) || (shown && shown->click() == click))
            return false;
    }
    // A message's button closes that, too, and may open something new.
    const GObject* pressed = m_engine.objects.at(m_clicks[click].pressed);
    while (pressed && !pressed->getParamBool("iswindow"))
        pressed = pressed->parent();
    // So a press inside a window does not count as help in a game that was running.
    return !pressed;
}

// By exclusion: no machine, button or value display, and nothing that is known as the teller of a
// told element.
bool Clicks::isGame(const GObject* object) {
    return object && !dynamic_cast<const GMachine*>(object) && object->getType() != TypeCode::Button &&
           !dynamic_cast<const IValueDisplay*>(object) &&
           std::ranges::count(m_notes.elements(), object->id(), &ToldElement::tellerId) == 0;
}

// hasGained is provisional and keeps the click's notes from passing until endPress() works it out
// from the balance.
void Clicks::pay() {
    update(m_engine.telling.click, [](Click& click) { click.hasPaid = click.hasGained = click.changesMore = true; });
    keepOpeners();
}

// Something paid for in a window makes the clicks that led there matter as well, so these do not
// pass as mere openings. The chain is followed up to a click with no opener.
void Clicks::keepOpeners() {
    const int number = m_engine.telling.click;
    for (int each = number != 0 ? m_clicks[number].opener : 0; each != 0; each = m_clicks[each].opener) {
        // What the end of a game has shown, that game brings anew.
        if (!isGame(m_engine.objects.at(m_clicks[each].pressed)))
            update(each, [](Click& click) { click.changesMore = true; });
    }
}

void Clicks::endPress(int click) {
    // Replaces the guess of pay(), and may turn the click's notes passing again if it helped in a
    // game.
    update(click, [&](Click& each) { each.hasGained = each.balance.isGain(m_engine); });
    const auto found = m_clicks.find(click);
    if (found == m_clicks.end())
        return;
    for (LeftNote& each : m_notes.left()) {
        // Given by a click that has cost more than it brought, so the thing was bought.
        if (each.click() == click && each.hasGiven() && found->second.hasPaid && !found->second.hasGained)
            each.setBought();
    }
    if (!found->second.beginsRound)
        return;
    // From here on builds() is false, though beginsRound() stays true.
    found->second.isOver = true;
    // Where a machine has gone on at once from what it was told.
    m_notes.removeIf([&](const LeftNote& note) {
        auto* machine = note.isState() ? m_engine.getObject<GMachine>(note.objectId()) : nullptr;
        if (!machine || note.click() != click)
            return false;
        // Judged by where the machine stands now and not by the note, which may hold a state it
        // has since left.
        LeftNote present(*machine, {}, machine->getStateName(), note.by());
        present.setTold(machine->toldState());
        return isAsBegun(*machine, present);
    });
}

// Must come before the purse changes. Changes without a click are not weighed.
void Clicks::notePurse(GObject& purse, const std::string& parameter) {
    if (const int click = m_engine.telling.click; click != 0)
        m_clicks[click].balance.note(purse, parameter);
}

bool Clicks::hasPaid(int click) const {
    const auto found = m_clicks.find(click);
    return found != m_clicks.end() && found->second.hasPaid;
}

void Clicks::beginRound() {
    const int click = m_engine.telling.click;
    m_clicks[click].beginsRound = true;
    // What the click had done before it emptied the bar goes with the old round, unless it differs
    // from what a visit begins with.
    m_notes.removeIf([&](const LeftNote& note) { return note.click() == click && !hasBuilt(note); });
}

bool Clicks::beginsRound() const {
    const auto found = m_clicks.find(m_engine.telling.click);
    return found != m_clicks.end() && found->second.beginsRound;
}

// True from the start of a round until the end of the press, whereas beginsRound() goes on after
// that.
bool Clicks::builds() const {
    const auto found = m_clicks.find(m_engine.telling.click);
    return found != m_clicks.end() && found->second.beginsRound && !found->second.isOver;
}

// A note whose object is gone has built nothing.
bool Clicks::hasBuilt(const LeftNote& note) const {
    GObject* object = m_engine.objects.at(note.objectId());
    const int click = m_engine.telling.click;
    return object && click != 0 && note.click() == click && !isAsBegun(*object, note);
}

// In a click that begins a round, a value that a visit would begin with anyway needs no note, and
// an older one for the same place is dropped. Otherwise the note is tied to its predecessor and to
// either a bar or a click, and replaces what was there.
void Clicks::put(const GObject& object, LeftNote note) {
    if (GObject* target = m_engine.objects.at(object.id()); target && beginsRound() && isAsBegun(*target, note))
        return m_notes.removeIf([&](const LeftNote& each) {
            return each.objectId() == object.id() && each.parameter() == note.parameter();
        });
    const std::optional<LeftNote> former = m_notes.find(object, note.parameter());
    if (former)
        note.setFormer(*former);
    // What the player has done there, or another bar, stays. What leads over another screen can be told anew from
    // there.
    GObject* bar = m_engine.telling.click == 0 ? m_engine.objects.at(m_engine.telling.round) : nullptr;
    const auto isBeside = [&](int objectId) {
        GObject* each = m_engine.objects.at(objectId);
        return !each || &each->getRoot() == &bar->getRoot();
    };
    if (bar && (!former || (former->round() != kNoId && isBeside(former->round()))) && isBeside(object.id()) &&
        isBeside(note.by()))
        note.setRound(bar->id());
    if (const int click = m_engine.telling.click; click != 0) {
        // Keeps what was there before the click, not its steps in between. If "a" was left earlier
        // and the click sets "b" and then "c", taking it back restores "a".
        note.setClick(click, former && (former->click() == click || former->isPassing()) ? former->before() : former);
        note.setPassing(m_clicks[click].isPassing());
    }
    m_notes.put(note);
}

// For a click that has led to another screen without a gain: what was pressed and the machines on
// the way are put back, so he can go that way again.
void Clicks::takeBack(int click, const GObject& leader) {
    if (click == 0 || m_clicks[click].balance.isGain(m_engine))
        return;
    // The machines that lead from what he has pressed to the other screen.
    std::set<int> way;
    // Goes from teller to teller as long as this click has made the notes. The set also ends the
    // walk if two machines have told each other.
    for (const GObject* each = &leader; each && way.insert(each->id()).second;) {
        const std::optional<LeftNote> note = m_notes.find(*each);
        each = note && note->click() == click ? m_engine.objects.at(note->by()) : nullptr;
    }
    const GObject* pressed = m_engine.objects.at(m_clicks[click].pressed);
    for (const LeftNote& each : m_notes.left()) {
        const GObject* changed = m_engine.objects.at(each.objectId());
        const bool isNeeded =
            changed && ((pressed && !changed->getParamBool("iswindow") && pressed->isWithin(*changed)) ||
                        (each.isState() && way.contains(changed->id())));
        // Where he has paid, just states are taken back, and parameters keep what he has bought.
        if (each.click() == click && isNeeded && (each.isState() || !hasPaid(click)))
            takeBack(each);
    }
}

// Removes the note and restores the one from before the click, if there is one and its teller will
// not tell it again.
void Clicks::takeBack(const LeftNote& note) {
    const std::optional<LeftNote> before = note.before();
    m_notes.remove(note);
    const GObject* by = before ? m_engine.objects.at(before->by()) : nullptr;
    const GObject* changed = m_engine.objects.at(note.objectId());
    // What the end of a game has shown, that game brings anew. These tell just once, and so does a key that is used up.
    constexpr TypeCode kTellOnce[] = {TypeCode::CheckBox, TypeCode::GlobalTimer, TypeCode::StatesManager};
    const bool isUsedUp = by && changed && !changed->getParamBool("iswindow") && keepsState(*by, by->getStateName());
    // An earlier note with no teller left is restored too, as nothing could bring it anew.
    if (before && (!isGame(by) || isUsedUp || std::ranges::count(kTellOnce, by->getType()) > 0))
        m_notes.put(*before);
}

void Clicks::end() {
    for (LeftNote& each : m_notes.left()) {
        if (each.isPassing())
            takeBack(each);
        else
            each.forgetClick();
    }
}

} // namespace tessarine::viewer
