#pragma once

#include "viewer/core/Engine.h"
#include "viewer/core/scene/Noting.h"

namespace tessarine::viewer {

/// What happened once is told once. `Noting` notes during play how everything is left that was told something, and what
/// that or the player's clicks have changed since. A visit begins with everything as designed. Then `Retelling` puts
/// that back.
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
    /// For an end that is there again. Machines that have led the player to another screen do just that again. A time
    /// that is still up at each visit leaves out those that have given, taken or saved something: that may have been a
    /// prize.
    void leadAgain(const GObject& teller, bool alsoFromPrize);
    /// Whether it has told some of that, and not forgotten it since.
    [[nodiscard]] bool hasTold(const GObject& teller, std::string_view groups);
    /// For who tells no longer. A clock that is started again begins no other round.
    void forget(const GObject& teller, std::string_view groups, bool beginsRound = true);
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
    /// Whether a machine comes once more to what the player has paid for, since an update has changed its script.
    [[nodiscard]] bool isPaid(const GMachine& machine);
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
    void onReload() override {
        m_notes.forgetKnown();
        onScreenChange();
    }

private:
    void tell(GObject& teller, const GDataGroup& due, bool isAgain);
    /// Whether nobody has told the player anything yet. Most games never do.
    [[nodiscard]] bool isIdle();
    /// Whether what happens now to an object outlasts this visit.
    [[nodiscard]] bool lasts(const GObject& teller, const GObject& target);
    /// Whether a parameter that is kept for the player is to become a value.
    [[nodiscard]] bool isGiftDue(const GObject& teller, GObject& target, const GData& element);
    /// How an object was left no longer matters, nor what that has led to.
    bool forgetLeft(int objectId, int by, bool onlyHere);
    /// A message that is shown anew holds what it held first.
    void forgetIn(const GObject& message);
    /// Who sets off from a window finds it closed.
    void forgetOpenersOf(const GObject& object, bool hasGained);

    Engine& m_engine;
    ToldNotes m_notes{m_engine};
    OwnNotes m_ownNotes{m_notes};
    Clicks m_clicks{m_engine, m_notes};
    Retelling m_retelling{m_engine, m_notes, m_ownNotes};
    Noting m_noting{m_engine, m_notes, m_ownNotes, m_clicks, m_retelling};
};

} // namespace tessarine::viewer
