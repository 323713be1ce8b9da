#pragma once

#include "viewer/core/Engine.h"
#include "viewer/core/scene/Hearers.h"

namespace tessarine::viewer {

class GMachine;

/// Tells again what was told: at once, in its order, and as far as the player had come. So he finds it as he has left
/// it. Meanwhile `Telling::isAgain` is set, and `OnceTold` hands on to here what is then told.
class Retelling {
public:
    Retelling(Engine& engine, ToldNotes& notes, Hearers& hearers)
        : m_engine(engine), m_notes(notes), m_hearers(hearers) {}

    /// Once all have begun a visit.
    void tellAll();
    /// For one that was told a state again though no visit has begun: it goes on as then, and not as if that were news.
    void goAgain(const GObject& target, const std::string& state);

    // While something is told again.

    /// Whether an object is to enter a state.
    [[nodiscard]] bool isDue(const GObject& teller, GObject& target, const std::string& state);
    /// What its parameter is to become: nothing, if it stays.
    [[nodiscard]] std::optional<std::string> dueValue(const GObject& teller, GObject& target, const GData& element,
                                                      const std::string& value);
    /// A question among a machine's commands leads to a state, or to none. The answer stands if a click has led to the
    /// question, or if it has given somebody what he keeps. Else it may be another by now, which is news.
    [[nodiscard]] Telling answer(const GMachine& machine, const GData& question, std::string& state);

    // As a visit begins.

    /// Whether the first states of this visit have yet to be followed by what was told.
    [[nodiscard]] bool isAwaited() const { return m_isAwaited; }
    /// Somebody sets a parameter of an object, or "" for a state. A first state may set it anew, and a machine that
    /// knows how far it is shows that by itself.
    void noteFirst(const GObject& teller, const GObject& target, const std::string& parameter);

    void onScreenChange() { m_reset.clear(), m_isAwaited = true; }

private:
    /// What an element has said happens again.
    void actAgain(ToldElement note);
    /// Whether that is no longer so, or shows by itself.
    [[nodiscard]] bool isPast(const ToldElement& note, const GObject& target);
    /// An update of the game may begin with another state. Whether that is news, as nothing was given before.
    [[nodiscard]] bool followUpdate(ToldElement& note, const GObject& target, const std::string& state);
    /// Whether a machine that was told a state has noted that itself, and has asked by now how far it is.
    [[nodiscard]] bool isPastFor(const GObject& target, const std::string& state);
    /// The way since a state which an update of the game has given another name.
    [[nodiscard]] std::optional<ToldWay> renamedWay(GObject& target, const std::string& state);
    /// Each is told again where the player sees him. In a message that its teller has yet to open again, all is new.
    [[nodiscard]] bool isHere(const GObject& teller, GObject& target);

    /// A machine goes on as it did then.
    void goAgain(ToldWay way);
    /// Whether it has yet to do so, and stands where the way begins.
    [[nodiscard]] bool isToGo(const ToldWay& way, const GMachine& machine);
    /// Goes the steps as far as they still lead on, and gives these.
    [[nodiscard]] static std::string goSteps(const ToldWay& way, GMachine& machine);
    /// One that is kept between visits has gone its way already, but whom it has told something may begin anew.
    static void handOnAgain(GMachine& machine, const ToldWay& way);

    /// An object and its parameter, or "" for a state.
    using Changes = std::set<std::pair<int, std::string>>;

    Engine& m_engine;
    ToldNotes& m_notes;
    Hearers& m_hearers;
    bool m_isAwaited = true;
    /// What first states have set.
    Changes m_reset;
    /// What machines that know how far they are show by themselves in this visit. The second is what they show only
    /// since they have noted something.
    Changes m_shown;
    Changes m_noted;
};

} // namespace tessarine::viewer
