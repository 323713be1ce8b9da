#pragma once

#include "viewer/core/scene/ToldNotes.h"

#include <map>

namespace tessarine::viewer {

/// What the player's clicks and presses have led to since he came to the screen, so that one can be taken back.
///
/// One that has only opened a window, such as "Are you sure?", is taken back by the next visit: there the window is
/// closed, as in any place, and he can click again. So is one that has begun a free game, or helps in it: that is for
/// this game. And a button that was told something itself, such as a booster, does to all else what it does in any
/// place.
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
    /// The present one has begun a game, or something else that tells others of its end, or helps in it.
    void noteGame(const GObject& game);
    /// The present one gives the player something, or costs him that.
    void pay();
    /// It is about to change how much he has of what an object keeps for him.
    void notePurse(GObject& purse, const std::string& parameter);
    [[nodiscard]] bool hasPaid(int click) const;
    /// Notes how the present one has left an object.
    void put(const GObject& object, LeftNote note);

    /// Whether it is a game that ends anew at each visit, and not a bar or the like.
    [[nodiscard]] bool isGame(const GObject* object);

    /// He must be able to do it again, unless it has given him something. What he has paid for stays, but for the
    /// states that have led there.
    void takeBack(int click, const GObject& leader);
    /// For one object.
    void takeBack(const LeftNote& note);
    /// A visit begins. Those that are not to last are taken back, and none of the others can be any more.
    void end();
    void onScreenChange() { m_clicks.clear(), m_leading.clear(); }

private:
    struct Click {
        /// It has changed something that was told before.
        bool changesTold = false;
        bool opensWindow = false;
        bool lasts = false;
        bool hasPaid = false;
        bool isForGame = false;
        int pressed = kNoId;
        /// How much he had before, by the ids of the objects and the parameters.
        std::map<std::pair<int, std::string>, double> purses;
        [[nodiscard]] bool isPassing() const {
            return !changesTold || (opensWindow && !lasts) || (isForGame && !hasPaid);
        }
    };

    /// Whether an object, or what it lies in, was told something that is not taken back.
    [[nodiscard]] bool isTold(const GObject& object);
    [[nodiscard]] bool hasGiven(const Click& click) const;
    /// Whether an object lies in a window that is closed, or is by the next visit.
    [[nodiscard]] bool isInPassingWindow(const GObject& object);
    /// Changes what one has done so far.
    template <typename Change>
    void update(int number, Change change);

    Engine& m_engine;
    ToldNotes& m_notes;
    int m_last = 0;
    std::map<int, Click> m_clicks;
    /// By the ids of the objects.
    std::map<int, int> m_leading;
};

} // namespace tessarine::viewer
