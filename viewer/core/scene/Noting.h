#pragma once

#include "viewer/core/scene/Clicks.h"
#include "viewer/core/scene/Retelling.h"

namespace tessarine::viewer {

/// Notes during play how everything is left that was told something, for `Retelling` to put it back.
class Noting {
public:
    Noting(Engine& engine, ToldNotes& notes, OwnNotes& ownNotes, Clicks& clicks, const Retelling& retelling)
        : m_engine(engine), m_notes(notes), m_ownNotes(ownNotes), m_clicks(clicks), m_retelling(retelling) {}

    /// An object is told to enter a state. Gives the note, for more to add.
    LeftNote noteState(const GObject& object, const std::string& state, const std::string& told, int by);
    /// It has come to a state by itself.
    LeftNote noteOwnState(const GObject& object, const std::string& state);
    void noteParameter(const GObject& teller, const GObject& target, const GData& element, const std::string& value);
    /// Somebody gives the player something, takes it, or does something else that is done for good. A machine will not
    /// do so again. False if he had that before an update of the game.
    bool noteGift(const GObject& teller);
    /// Somebody changes another.
    void noteChange(const GObject& teller, const GObject& target);
    /// A machine has asked for what another object shows.
    void noteQuestion(const GObject& machine, const GData& question) {
        m_asked.emplace(machine.id(), question.getInt("obj", kNoId));
    }
    /// Whether a machine that goes on at the next visit does its present command anew.
    [[nodiscard]] bool isDoneAnew(const GObject& teller);
    /// Who has opened the way to a gift once a question was answered, such as one for a key, does not ask again.
    void noteGranted(const GObject& teller);

private:
    Engine& m_engine;
    ToldNotes& m_notes;
    OwnNotes& m_ownNotes;
    Clicks& m_clicks;
    const Retelling& m_retelling;
    /// The ids of the machines and of what they have asked for since they have come to their states.
    std::set<std::pair<int, int>> m_asked;
};

} // namespace tessarine::viewer
