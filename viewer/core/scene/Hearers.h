#pragma once

#include "viewer/core/scene/ToldNotes.h"

#include <map>
#include <set>
#include <tuple>

namespace tessarine::viewer {

/// One that was told something in the present visit.
struct Hearer {
    /// The state that it was told to enter.
    std::string state;
    /// Where somebody else has led it astray.
    std::optional<std::string> left;
    /// It has gone on from there since an earlier visit.
    bool isKept = false;
    /// It has gone its way again.
    bool hasGone = false;
    /// It was there for the player before it was told something.
    bool wasSeen = false;
    /// An answer has led it beyond that.
    bool isFurther = false;
    /// Who has told it.
    int by = kNoId;
    /// The way of one that was told nothing itself, but lies in something that was.
    std::optional<ToldWay> unnoted;

    /// It is told to enter a state.
    void enter(const std::string& next) {
        state = next;
        left.reset();
        hasGone = false;
    }
};

/// Who has heard what from whom in the present visit, and from which message.
class Hearers {
public:
    Hearers(Engine& engine, ToldNotes& notes) : m_engine(engine), m_notes(notes) {}

    /// Null for an object that was told nothing.
    [[nodiscard]] Hearer* find(const GObject& object) { return find(object.id()); }
    [[nodiscard]] Hearer* find(int objectId);
    /// Makes what is missing.
    [[nodiscard]] Hearer& at(const GObject& object) { return m_hearers[object.id()]; }
    /// False if it was none.
    bool remove(const GObject& object) { return m_hearers.erase(object.id()) > 0; }

    /// An object is told something. Gives whether who plays now has had it told since the game was started.
    bool hear(const GObject& teller, GObject& target, const std::string& what);
    /// What a visit has told again is known from now on.
    void endTellingAgain();
    /// An object is shown anew at the next visit, though what was set outlasts this one.
    void forgetKnown(const GObject& target);

    /// How an object has gone on in this visit.
    [[nodiscard]] std::optional<ToldWay> wayOf(const GObject& object);
    /// One that was told something has given somebody what he keeps, and so has whoever has told it that.
    void noteGiven(const GObject& teller);

    /// What was told and has an object in it, such as a message.
    [[nodiscard]] const GObject* around(const GObject& object) const;
    /// The message in which an object lies, or from which the window around it was opened.
    [[nodiscard]] const GObject* messageAround(const GObject& object);
    /// That, or the one from which the object itself was set off.
    [[nodiscard]] const GObject* messageOf(const GObject& object);
    /// Somebody has set off a machine.
    void noteSender(const GObject& sender, const GObject& machine);

    void onScreenChange() { m_hearers.clear(), m_behind.clear(); }
    void onReload() { m_hearers.clear(), m_known.clear(); }

private:
    /// The player, the ids of who has told whom, and what.
    using Known = std::set<std::tuple<GDataPtr, int, int, std::string>>;

    Engine& m_engine;
    ToldNotes& m_notes;
    /// By the object's id.
    std::map<int, Hearer> m_hearers;
    /// The messages from which others were set off, such as "Are you sure?", by the others' ids.
    std::map<int, int> m_behind;
    Known m_known;
    /// The same for what the present visit tells again.
    Known m_met;
};

} // namespace tessarine::viewer
