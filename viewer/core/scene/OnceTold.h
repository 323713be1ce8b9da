#pragma once

#include "viewer/core/Engine.h"
#include "viewer/core/scene/Clicks.h"
#include "viewer/core/scene/Retelling.h"

namespace tessarine::viewer {

/// What happened once is told once. A visit begins with everything as designed. Then `Retelling` puts back whatever was
/// told something, and what that or the player's clicks have changed since. This notes it during play.
///
/// `Engine::telling` is set as long as somebody tells, and whoever acts on others asks here whether they are to hear
/// it.
class OnceTold : public IGService {
public:
    explicit OnceTold(Engine& engine) : m_engine(engine) {}
    [[nodiscard]] static OnceTold& of(const GObject& object) {
        return object.engine().services.registerService<OnceTold>(object.engine());
    }

    /// Has an object do what its groups say, whose names have commas between them.
    void tell(GObject& teller, std::string_view groups);
    /// The same for what nobody has told yet. An update of the game may have added it.
    void tellRest(GObject& teller, std::string_view groups);
    /// Whether it has told some of that, and not forgotten it since.
    [[nodiscard]] bool hasTold(const GObject& teller, std::string_view groups);
    /// For who tells no longer.
    void forget(const GObject& teller, std::string_view groups);
    /// Once all have begun a visit.
    void tellAgain() {
        m_clicks.end();
        m_retelling.putAllBack();
    }
    /// For one that was told a state again though no visit has begun: it goes on as then, and not as if that were news.
    void goAgain(GObject& target) { m_retelling.putBack(target); }

    /// An object acts on others as its groups say, by a press unless it has just done something itself.
    void handOn(GObject& object, std::string_view groups, bool isDone);
    void handOn(GObject& object, const GDataGroup& elements, bool isDone);
    /// A machine leads the player to another screen. He must be able to do so again.
    void takeBackClick(const GMachine& machine);
    /// A machine has asked something.
    void noteQuestion(const GMachine& machine, const GData& question);
    /// Time leads on from its state. That must come to its end, though a question has taken back the click: it may have
    /// locked something for just a while.
    void noteWaiting(const GMachine& machine);
    /// It goes on by itself or by a click. Gives what it tells meanwhile.
    [[nodiscard]] Telling noteStep(const GMachine& machine, const std::string& state, bool byClick);

    /// Whether an object, or what it lies in, was told something.
    [[nodiscard]] bool isTold(const GObject& object) { return m_notes.isTold(object); }
    /// Whether an object is to enter a state now.
    [[nodiscard]] bool isDue(const GObject& teller, GObject& target, const std::string& state);
    /// Whether its parameter is to become a value.
    [[nodiscard]] bool isDue(const GObject& teller, GObject& target, const GData& element, const std::string& value);

    void onScreenChange() override {
        m_retelling.onScreenChange();
        m_clicks.onScreenChange();
    }
    void onReload() override { m_notes.forgetKnown(); }

private:
    void tell(GObject& teller, const GDataGroup& due, bool isAgain);
    /// Whether nobody has told the player anything yet. Most games never do.
    [[nodiscard]] bool isIdle();
    /// Whether what happens now to an object outlasts this visit.
    [[nodiscard]] bool lasts(const GObject& teller, const GObject& target);
    /// Notes the state of an object. Gives the note, for more to add.
    LeftNote noteState(const GObject& object, const std::string& state, const std::string& told, int by);
    /// The same for a state to which it has come by itself.
    LeftNote noteOwnState(const GObject& object, const std::string& state);
    /// Somebody gives the player something, takes it, or does something else that is done for good. A machine will not
    /// do so again. False if he had that before an update of the game.
    bool noteGift(const GObject& teller);
    /// Whether a machine that goes on at the next visit does its present command anew.
    [[nodiscard]] bool isDoneAnew(const GObject& teller);
    /// Somebody changes another.
    void noteChange(const GObject& teller, const GObject& target);
    /// How an object was left no longer matters, nor what that has led to.
    void forgetLeft(int objectId, int by);
    /// A message that is shown anew holds what it held first.
    void forgetIn(const GObject& message);
    /// Who sets off from a window finds it closed.
    void forgetOpenersOf(const GObject& object);

    Engine& m_engine;
    ToldNotes m_notes{m_engine};
    OwnNotes m_ownNotes{m_notes};
    Clicks m_clicks{m_engine, m_notes};
    Retelling m_retelling{m_engine, m_notes, m_ownNotes};
    /// The ids of the machines and of what they have asked for since they have come to their states.
    std::set<std::pair<int, int>> m_asked;
};

} // namespace tessarine::viewer
