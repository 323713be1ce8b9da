/*
 * Decides whether a script's change touches something that is kept beyond a visit, and records by
 * object id who has made such a change or is bound for one. `begin` wipes an object's entry,
 * `note` fills it, `handOn` copies it to a machine that the object sets off, and `noteAnswer` may
 * drop it. An entry with an empty name stands for a payment that is only foreseen.
 */
#include "viewer/core/script/Payments.h"

#include "viewer/core/scene/Keeper.h"
#include "viewer/core/script/Foresight.h"
#include "viewer/core/script/GMachine.h"

namespace tessarine::viewer {
namespace {

std::string purseOf(const GData& command) {
    return command.getStr("obj") + '.' + command.getStr("par", "val");
}

bool isOfKept(const GObject& object, const GData& command) {
    const GObject* target = object.getObject(command.getInt("obj", kNoId));
    return target && keeps(*target, command.getStr("par"));
}

} // namespace

bool isGift(const GObject& object, const GData& change) {
    const GObject* target = object.getObject(change.getInt("obj", kNoId));
    // A parameter may only say how much a state brings.
    const bool isBrought = target && change.has("st") && keeps(*target);
    return !isQuestion(change) && (isBrought || isOfKept(object, change));
}

// Setting an option to 1 is a note and so no payment, while setting it to 0 or changing it by
// another operator still counts.
bool isPayment(const GObject& object, const GData& change) {
    const GObject* target = object.getObject(change.getInt("obj", kNoId));
    // A key is used up as its note becomes 0.
    const bool isNote = target && target->getType() == TypeCode::Options && change.getStr("op", "=") == "=" &&
                        change.getFloat("val") != 0;
    return !isNote && isGift(object, change);
}

bool pays(const GObject& object, const GData& element) {
    const auto isFollowed = [](const GObject& who, const GData& command) {
        return isQuestion(command) ? isOfKept(who, command) : !isPlayers(command);
    };
    const GObject* target = object.getObject(element.getInt("obj", kNoId));
    return isPayment(object, element) || (target && leadsTo(*target, element.getStr("st"), isPayment, isFollowed));
}

void Payments::begin(const GObject& object, bool isByTime) {
    m_purses.erase(object.id());
    m_byTime.erase(object.id());
    if (isByTime)
        m_byTime.insert(object.id());
}

void Payments::note(const GObject& object, const GData& change) {
    // A payment overwrites the name noted before, so the latest counts. A mere prospect goes
    // through `try_emplace`, which leaves a name that is already there.
    if (isPayment(object, change))
        m_purses[object.id()] = purseOf(change);
    else if (pays(object, change))
        m_purses.try_emplace(object.id());
}

void Payments::handOn(const GObject& sender, const GMachine& machine) {
    // Has to come first, since `emplace` would keep an older entry of the machine.
    begin(machine, isByTime(sender));
    if (const auto purse = m_purses.find(sender.id()); purse != m_purses.end())
        m_purses.emplace(machine.id(), purse->second);
}

void Payments::noteAnswer(const GMachine& machine, const GData& question) {
    // Names join object and parameter, as in "12.gold", so an empty one matches no question and
    // its entry stays.
    if (const auto purse = m_purses.find(machine.id()); purse != m_purses.end() && purse->second == purseOf(question))
        m_purses.erase(purse);
}

} // namespace tessarine::viewer
