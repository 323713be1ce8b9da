#include "viewer/core/scene/Clicks.h"

#include "viewer/base/Text.h"
#include "viewer/core/scene/OwnSettings.h"
#include "viewer/core/script/FormerNames.h"
#include "viewer/core/script/GMachine.h"
#include "viewer/core/services/ObjectInterfaces.h"

#include <algorithm>

namespace tessarine::viewer {

namespace {

std::string firstStateOf(const GObject& object) {
    const GData* first = object.params().findChild("st");
    return object.getParamStr("state", first ? first->getStr("id") : "up");
}

/// Whether a machine in that place comes by itself to such a command, as at each visit.
bool isDoneByItself(const GObject& place, const std::function<bool(const GData&)>& isSuch) {
    const auto* machine = dynamic_cast<const GMachine*>(&place);
    const auto isDoneIn = [&](const GDataPtr& state) {
        return std::ranges::any_of(state->findGroup("set"),
                                   [&](const GDataPtr& command) { return isSuch(*command); }) &&
               machine->comesByItself(firstStateOf(*machine), state->getStr("id"));
    };
    return (machine && std::ranges::any_of(machine->params().findGroup("st"), isDoneIn)) ||
           std::ranges::any_of(place.children(), [&](const GObject* each) { return isDoneByItself(*each, isSuch); });
}

/// Whether a note says how the object begins anyway.
bool isAsDesigned(GObject& object, const LeftNote& note) {
    const std::string first = firstStateOf(object);
    const auto* machine = object.as<GMachine>();
    const bool isDone = isDoneByItself(object.getRoot(), [&](const GData& command) {
        if (command.getInt("obj", kNoId) != object.id() || command.getStr("par") != note.parameter())
            return false;
        const std::string value = command.getStr(note.isState() ? "st" : "val");
        return value == note.value() || (machine && note.isState() && machine->comesByItself(value, note.value()));
    });
    if (isDone || (machine && note.isState()))
        return isDone || machine->comesByItself(first, note.value());
    // A clock belongs to the round, and a button that is shown anew is as it was.
    constexpr std::string_view kPlain[] = {"up", "beg", "open", "off"};
    const auto isPlain = [&](const std::string& state) { return std::ranges::count(kPlain, state) > 0; };
    if (note.isState())
        return object.as<IValueDisplay>() || note.value() == first || (isPlain(note.value()) && isPlain(first));
    const std::string designed = object.engine()
                                     .services.registerService<OwnSettings>(object.engine())
                                     .designOf(object, note.parameter())
                                     .value_or("");
    return compareValues(note.value(), designed.empty() && note.parameter() == "vis" ? "1" : designed) == 0;
}

} // namespace

int Clicks::begin(const GObject& pressed) {
    const bool isMachine = dynamic_cast<const GMachine*>(&pressed);
    // What lies in a place or a message that was told belongs to that.
    const GObject* place = isMachine ? &pressed : pressed.parent();
    m_clicks[++m_last] = {.pressed = pressed.id(), .changesTold = place && m_notes.isTold(*place)};
    return m_last;
}

int Clicks::of(const GObject& object) const {
    const auto click = m_leading.find(object.id());
    return click != m_leading.end() ? click->second : 0;
}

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

bool Clicks::isTold(const GObject& object) {
    return std::ranges::any_of(m_notes.left(), [&](const LeftNote& note) {
        const GObject* told = m_engine.objects.at(note.objectId());
        return told && object.isWithin(*told) && (!note.isPassing() || note.before());
    });
}

void Clicks::change(const GObject& target, bool isState) {
    update(m_engine.telling.click, [&](Click& click) {
        click.changesTold = click.changesTold || isTold(target);
        const bool isWindow = target.getParamBool("iswindow");
        if (isInPassingWindow(target))
            click.opensWindow = click.opensWindow || (isWindow && isState && !target.visible);
        else if (isWindow || !isState || !dynamic_cast<const GMachine*>(&target))
            click.changesMore = true;
    });
}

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
    const bool tells = std::ranges::any_of(game.params().children(), [](const GDataPtr& each) {
        return each->has("obj") && (each->has("st") || each->has("par"));
    });
    if (!tells || std::ranges::count(kPlain, game.getType()) > 0)
        return;
    update(m_engine.telling.click, [&](Click& click) {
        click.isForGame = true;
        click.helps = click.helps || isPlayedBefore(game);
    });
}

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
    return !pressed;
}

bool Clicks::isGame(const GObject* object) {
    return object && !dynamic_cast<const GMachine*>(object) && object->getType() != TypeCode::Button &&
           !dynamic_cast<const IValueDisplay*>(object) &&
           std::ranges::count(m_notes.elements(), object->id(), &ToldElement::tellerId) == 0;
}

void Clicks::pay() {
    update(m_engine.telling.click, [](Click& click) { click.hasPaid = click.hasGained = click.changesMore = true; });
}

void Clicks::endPress(int click) {
    update(click, [&](Click& each) { each.hasGained = each.balance.isGain(m_engine); });
    const auto found = m_clicks.find(click);
    if (found == m_clicks.end() || !found->second.beginsRound)
        return;
    found->second.isOver = true;
    // Where a machine has gone on at once from what it was told.
    m_notes.removeIf([&](const LeftNote& note) {
        auto* machine = note.isState() ? m_engine.getObject<GMachine>(note.objectId()) : nullptr;
        return machine && note.click() == click &&
               isAsDesigned(*machine, LeftNote(*machine, {}, machine->getStateName(), note.by()));
    });
}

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
    m_notes.removeIf([&](const LeftNote& note) { return note.click() == click && !hasBuilt(note); });
}

bool Clicks::beginsRound() const {
    const auto found = m_clicks.find(m_engine.telling.click);
    return found != m_clicks.end() && found->second.beginsRound;
}

bool Clicks::builds() const {
    const auto found = m_clicks.find(m_engine.telling.click);
    return found != m_clicks.end() && found->second.beginsRound && !found->second.isOver;
}

bool Clicks::hasBuilt(const LeftNote& note) const {
    GObject* object = m_engine.objects.at(note.objectId());
    const int click = m_engine.telling.click;
    return object && click != 0 && note.click() == click && !isAsDesigned(*object, note);
}

void Clicks::put(const GObject& object, LeftNote note) {
    if (GObject* target = m_engine.objects.at(object.id()); target && beginsRound() && isAsDesigned(*target, note))
        return m_notes.removeIf([&](const LeftNote& each) {
            return each.objectId() == object.id() && each.parameter() == note.parameter();
        });
    if (const int click = m_engine.telling.click; click != 0) {
        const std::optional<LeftNote> former = m_notes.find(object, note.parameter());
        note.setClick(click, former && (former->click() == click || former->isPassing()) ? former->before() : former);
        note.setPassing(m_clicks[click].isPassing());
    }
    m_notes.put(note);
}

void Clicks::takeBack(int click, const GObject& leader) {
    if (click == 0 || m_clicks[click].balance.isGain(m_engine))
        return;
    // The machines that lead from what he has pressed to the other screen.
    std::set<int> way;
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
        if (each.click() == click && isNeeded && (each.isState() || !hasPaid(click)))
            takeBack(each);
    }
}

void Clicks::takeBack(const LeftNote& note) {
    const std::optional<LeftNote> before = note.before();
    m_notes.remove(note);
    // What the end of a game has shown, that game brings anew.
    if (before && !isGame(m_engine.objects.at(before->by())))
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
