#pragma once

#include "viewer/core/Engine.h"
#include "viewer/core/scene/Retelling.h"
#include "viewer/core/script/Payments.h"

namespace tessarine::viewer {

/// What happened once is told once. This notes what is told during play, and how each machine goes on since. A visit
/// begins with everything as designed. Then `Retelling` tells all that again, but for what is still there.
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
    /// For who tells no longer.
    void forget(const GObject& teller, std::string_view groups);
    /// Once all have begun a visit.
    void tellAgain() { m_retelling.tellAll(); }
    /// For one that was told a state again though no visit has begun: it goes on as then, and not as if that were news.
    void goAgain(const GObject& target, const std::string& state) { m_retelling.goAgain(target, state); }

    // Who was told hands it on.

    /// An object acts on others as its groups say. That is told again if it has done what it was told, or if it closes
    /// what it lies in and was told, such as a message; unless it leads to another screen.
    void handOn(GObject& object, std::string_view groups, bool isDone);
    /// The player has set off by a click what others forget, or was led to another screen. He must be able to do so
    /// again.
    void takeBackClick(const GMachine& machine);
    /// A machine sets something, perhaps by a click, which then may have to be taken back. Gives what it tells
    /// meanwhile.
    [[nodiscard]] Telling noteSet(const GMachine& machine, GObject& target, const GData& command,
                                  const std::optional<std::string>& value);
    /// Somebody sets a parameter of an object, or "" for a state, which another may have told it.
    void noteChanged(const GObject& teller, const GObject& target, const std::string& parameter);

    /// Whether an object is to enter a state now.
    [[nodiscard]] bool isDue(const GObject& teller, GObject& target, const std::string& state);
    /// What its parameter is to become: nothing, if it stays.
    [[nodiscard]] std::optional<std::string> dueValue(const GObject& teller, GObject& target, const GData& element,
                                                      const std::string& value);

    /// Somebody else has put a machine into a state. Unless it has come through that, it is on its way again only once
    /// it is back where it was.
    void noteState(const GMachine& machine, const std::string& state, const GObject& sender);
    /// It goes on by itself or by a click. Gives what it tells meanwhile.
    [[nodiscard]] Telling noteStep(const GMachine& machine, const std::string& state, bool byClick);
    /// One of its commands leads to a state, or to none. Told again, a question may get the answer of then.
    [[nodiscard]] Telling noteAnswer(const GMachine& machine, const GData& command, std::string& state);

    void onScreenChange() override {
        m_hearers.onScreenChange();
        m_retelling.onScreenChange();
        m_payments.clear();
    }
    void onReload() override { m_hearers.onReload(); }

private:
    void tell(GObject& teller, const GDataGroup& due);
    void note(const GObject& teller, const GDataGroup& due, bool byPress);
    void act(GObject& teller, const GDataGroup& due);
    Telling addStep(const GMachine& machine, const std::string& step);
    /// What was told, and is changed by an element of an object that lies in it: a message that is closed so.
    [[nodiscard]] const GObject* closedBy(const GObject& object, const GData& element);
    /// Whether an element changes something that was told and begins anew at each visit.
    [[nodiscard]] bool changesTold(const GObject& who, const GObject& target, const GData& element);
    /// Notes what a machine sets though nobody has told it to, and what is sure to follow. Whether it has.
    bool noteChanges(const GMachine& machine, const GObject& target, const GData& command,
                     const std::optional<std::string>& value);
    /// A message that is shown anew holds what it held first, and can be closed anew.
    void forgetIn(const GObject& message);
    /// Who sets off from a window that he has opened again finds it closed.
    void forgetOpenersOf(const GObject& object);

    Engine& m_engine;
    ToldNotes m_notes{m_engine};
    Hearers m_hearers{m_engine, m_notes};
    Retelling m_retelling{m_engine, m_notes, m_hearers};
    Payments m_payments;
};

} // namespace tessarine::viewer
