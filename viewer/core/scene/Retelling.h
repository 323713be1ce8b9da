#pragma once

#include "viewer/core/scene/OlderNotes.h"
#include "viewer/core/scene/OwnNotes.h"

namespace tessarine::viewer {

class GMachine;

/// Has the player find what was told something as he has left it. Values and states are put back. A machine goes on
/// behind the last command by which it has given somebody what he keeps: what comes after that, it does anew.
class Retelling {
public:
    Retelling(Engine& engine, ToldNotes& notes, OwnNotes& ownNotes)
        : m_engine(engine), m_notes(notes), m_ownNotes(ownNotes) {}

    /// Once all have begun a visit.
    void putAllBack();
    /// For one that has begun anew without a visit.
    void putBack(GObject& target);

    /// Whether the first states of this visit have yet to be followed by that.
    [[nodiscard]] bool isAwaited() const { return m_isAwaited; }
    [[nodiscard]] bool isGoingOn() const { return m_isGoingOn; }
    /// Whether what an older version has noted happens once more, for its outcome to be noted.
    [[nodiscard]] bool isTakingOver() const { return m_isTakingOver; }
    /// Whether that will yet be done by a note.
    [[nodiscard]] bool isToPutBack(const std::optional<LeftNote>& note) const;
    /// Whether an object is to enter a state that it is told meanwhile. Nothing if that is news for it.
    [[nodiscard]] std::optional<bool> isDue(const GObject& teller, const GObject& target, const std::string& state);
    /// Whether an object begins anew on this screen, or is on a global one.
    [[nodiscard]] bool isHere(GObject& target) const;

    void onScreenChange() { m_isAwaited = true; }
    /// Whether a script gives a display its value at each visit of its screen, as a level does.
    [[nodiscard]] bool beginsAtEachVisit(const GObject& display) const;
    /// Whether what it tells now is for this visit, since the next one begins with another value.
    [[nodiscard]] bool isOfRound(const GObject& display) const;

private:
    /// What a bar has led to here that fills several times in a round. It has been emptied since, and tells no more.
    void leaveOutFormerRounds();
    /// Forgets how an object was left, and what that has led to: it begins another round.
    void leaveOut(int objectId);
    void putBack(GObject& target, const LeftNote& note);
    void putValueBack(GObject& target, const LeftNote& note);
    void goOn(GMachine& machine, const LeftNote& note);
    /// Has a machine go on. Whether it then rests in a state that leads to another screen.
    [[nodiscard]] bool leadsAway(GMachine& machine, const LeftNote& note);
    /// An update of the game may lead to a prize by other steps.
    void goOnInUpdate(GMachine& machine, const LeftNote& note, const GData* state);
    /// Leaves out what a machine sets anew as it goes on, or has shown by itself.
    void leaveOutWhatShows(const GMachine& machine);
    /// What was told, as an update of the game may say it now.
    [[nodiscard]] std::string present(const LeftNote& note, std::string value);
    /// Whether it has gone on as who plays now has left it.
    [[nodiscard]] bool isStill(GObject& target);

    Engine& m_engine;
    ToldNotes& m_notes;
    OwnNotes& m_ownNotes;
    bool m_isAwaited = true;
    bool m_isTakingOver = false;
    bool m_isGoingOn = false;
    std::vector<LeftNote> m_toPutBack;
};

} // namespace tessarine::viewer
