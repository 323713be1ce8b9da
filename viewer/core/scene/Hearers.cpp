/*
 * Remembers who was told what by whom, and derives from it how an object has gone on and which
 * message it belongs to. Most of it goes by object id and is dropped at a screen change, while
 * m_known lasts until a reload, so that hear can recognise what an earlier visit told. Two kinds
 * of links are followed upward: from a hearer to its teller, and from an object to its parent.
 */
#include "viewer/core/scene/Hearers.h"

#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"

namespace tessarine::viewer {

Hearer* Hearers::find(int objectId) {
    const auto hearer = m_hearers.find(objectId);
    return hearer != m_hearers.end() ? &hearer->second : nullptr;
}

bool Hearers::hear(const GObject& teller, GObject& target, const std::string& what) {
    GOptions* options = m_engine.options();
    const GDataPtr player = options ? options->sharedPlayerGroup() : nullptr;
    const std::tuple key(player, teller.id(), target.id(), what);
    // Asked before the insert, after which the key would be known at once. While a visit tells
    // again, keys go to m_met instead, so telling the same thing twice in it gives the same answer
    // both times.
    const bool isKnown = m_known.contains(key);
    // What a visit tells twice is no older for that.
    (m_engine.telling.isAgain ? m_met : m_known).insert(key);
    // Only what is on the screen has begun anew, unless it is frozen.
    const bool isStill = target.isFrozen() || target.getRoot().id() != m_engine.navigation.currentScreenId;
    Hearer& hearer = at(target);
    hearer.wasSeen = hearer.wasSeen || target.visible;
    // Who closes what he lies in has not told it.
    if (!teller.isWithin(target))
        hearer.by = teller.id();
    hearer.isKept = m_engine.telling.isAgain && isKnown && isStill;
    return isKnown;
}

void Hearers::endTellingAgain() {
    // A merge leaves behind the keys that m_known already has, hence the clear.
    m_known.merge(m_met);
    m_met.clear();
}

void Hearers::forgetKnown(const GObject& target) {
    // The third part of the key is the target, so this forgets it for all players and tellers.
    std::erase_if(m_known, [&](const auto& known) { return std::get<2>(known) == target.id(); });
}

std::optional<ToldWay> Hearers::wayOf(const GObject& object) {
    const Hearer* hearer = find(object);
    if (!hearer)
        return std::nullopt;
    return hearer->unnoted ? hearer->unnoted : m_notes.wayOf(object.id(), hearer->state);
}

void Hearers::noteGiven(const GObject& teller) {
    // Stops the walk from circling. If 5 was told by 7 and 7 by 5, it visits 5 and 7, meets 5
    // again and goes on to the parent of 5.
    std::set<int> known;
    for (const GObject* who = &teller; who;) {
        const Hearer* hearer = find(*who);
        const bool isNew = hearer && known.insert(who->id()).second;
        if (std::optional<ToldWay> way = isNew ? wayOf(*who) : std::nullopt) {
            if (hearer->unnoted && !way->isInMessage())
                m_notes.addIn(*around(*who), *way);
            way->setGiven();
            // Further up the walk the others are marked as given, but not as giving it themselves.
            if (who == &teller)
                way->setGivesItself();
            way->setGivenHere();
        }
        who = isNew ? m_engine.objects.at(hearer->by) : who->parent();
    }
}

const GObject* Hearers::around(const GObject& object) const {
    const GObject* parent = object.parent();
    while (parent && !m_hearers.contains(parent->id()))
        parent = parent->parent();
    return parent;
}

const GObject* Hearers::messageAround(const GObject& object) {
    const GObject* window = object.parent();
    // Without a noted way for the parent, messageOf looks for a sender's message behind it and
    // otherwise comes back here one parent higher, until there is no parent left.
    if (!window || m_notes.wayOf(window->id()))
        return window;
    return messageOf(*window);
}

const GObject* Hearers::messageOf(const GObject& object) {
    const auto behind = m_behind.find(object.id());
    return behind != m_behind.end() ? m_engine.objects.at(behind->second) : messageAround(object);
}

void Hearers::noteSender(const GObject& sender, const GObject& machine) {
    const GObject* message = messageOf(sender);
    // Also written when there is no message, so that an earlier sender's entry does not remain.
    m_behind[machine.id()] = message ? message->id() : kNoId;
}

} // namespace tessarine::viewer
