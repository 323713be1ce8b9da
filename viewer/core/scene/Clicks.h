#pragma once

#include "viewer/core/scene/Click.h"
#include "viewer/core/scene/ToldNotes.h"

namespace tessarine::viewer {

/// What the player's clicks and presses have led to since he came to the screen, so that one can be taken back: see
/// `Click::isPassing`. So is one that leads him to another screen.
class Clicks {
public:
    Clicks(Engine& engine, ToldNotes& notes) : m_engine(engine), m_notes(notes) {}

    /// Gives the number of a new one, for `Telling`.
    [[nodiscard]] int begin(const GObject& pressed);
    /// The one that has led an object to its present state, or 0.
    [[nodiscard]] int of(const GObject& object) const;
    void lead(const GObject& object, int click) { m_leading[object.id()] = click; }

    /// The present one is about to have an object enter a state, or to change it.
    void change(const GObject& target, bool isState);
    /// What the player has pressed to open the window in which he has pressed now, or kNoId.
    [[nodiscard]] int pressedForWindow() const;
    /// The present one has begun a game, or something else that tells others of its end, or helps in it.
    void noteGame(const GObject& game);
    /// The present one gives the player something, or costs him that.
    void pay();
    /// What a window gives or takes, be it after a pause, those have brought that have led to it.
    void keepOpeners();
    /// It is about to change how much he has of what an object keeps for him.
    void notePurse(GObject& purse, const std::string& parameter);
    [[nodiscard]] bool hasPaid(int click) const;
    [[nodiscard]] bool hasGained(int click) { return m_clicks[click].balance.isGain(m_engine); }
    /// One has done all that it does at once.
    void endPress(int click);
    /// Notes how the present one has left an object.
    void put(const GObject& object, LeftNote note);

    /// The present one begins another round. What it sets back is as designed from now on, and needs no note.
    void beginRound();
    [[nodiscard]] bool beginsRound() const;
    /// Whether it still does at once what it does beside that.
    [[nodiscard]] bool builds() const;
    /// The first scripts of a visit have had an object begin so.
    void noteBegun(const GObject& object, const std::string& parameter, const std::string& value);
    /// Whether the present one has left an object otherwise than a visit begins with it.
    [[nodiscard]] bool hasBuilt(const LeftNote& note) const;
    /// Whether a machine that goes on as it was left will tell an object such a thing anew.
    [[nodiscard]] bool isToldAnew(const GObject& object, const std::function<bool(const GData&)>& isMeant) const;

    /// Whether it is a game that ends anew at each visit, and not a bar or the like.
    [[nodiscard]] bool isGame(const GObject* object);

    /// He must be able to do it again, unless it has given him something. What he has paid for stays, but for the
    /// states that have led there.
    void takeBack(int click, const GObject& leader);
    /// For one object.
    void takeBack(const LeftNote& note);
    /// A visit begins. Those that are not to last are taken back, and none of the others can be any more.
    void end();
    void onScreenChange() { m_clicks.clear(), m_openers.clear(), m_leading.clear(), m_begun.clear(); }

private:
    /// Whether a machine that goes on as it was left will change that.
    [[nodiscard]] bool isSetAnew(const GObject& object, const LeftNote& note) const;
    /// Whether a visit begins with an object as a note says.
    [[nodiscard]] bool isAsBegun(GObject& object, const LeftNote& note) const;
    /// Whether an object, or what it lies in, was told something that is not taken back.
    [[nodiscard]] bool isTold(const GObject& object);
    /// Whether the player has seen a game before the present one.
    [[nodiscard]] bool isPlayedBefore(const GObject& game);
    /// Whether an object lies in a window that is closed, or is by the next visit.
    [[nodiscard]] bool isInPassingWindow(const GObject& object);
    /// The one that has led to a window, or to that in which an object lies. 0 if none has.
    [[nodiscard]] int openerOf(const GObject* object) const;
    /// Changes what one has done so far.
    template <typename Change>
    void update(int number, Change change);

    Engine& m_engine;
    ToldNotes& m_notes;
    int m_last = 0;
    std::map<int, Click> m_clicks;
    /// The last that has opened each window, by its id.
    std::map<int, int> m_openers;
    /// By the ids of the objects.
    std::map<int, int> m_leading;
    /// By the ids of the objects and their parameters, which are empty for a state.
    std::map<std::pair<int, std::string>, std::string> m_begun;
};

} // namespace tessarine::viewer
