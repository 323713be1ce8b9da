#pragma once

#include "viewer/core/Engine.h"
#include "viewer/core/script/Payments.h"

#include <set>

namespace tessarine::viewer {

class GMachine;

/// An object that does not forget what its states have brought it as it begins anew, because that is stored or done
/// outside the game.
class Keeper {
public:
    virtual ~Keeper() = default;
    [[nodiscard]] virtual bool keeps() const { return true; }
    /// Whether one of its parameters is stored as well. Others last until the game is closed.
    [[nodiscard]] virtual bool stores(std::string_view) const { return false; }
};

/// What happened once is told once. A visit begins with everything as designed. Then all that was told is told again at
/// once, in its order and as far as the player had come, but for what is still there: he finds it as he has left it.
///
/// "told" in his options says what that is: which elements of whose groups, and how each machine has gone on since.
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
    void tellAgain();
    /// For one that was told a state again though no visit has begun: it goes on as then, and not as if that were news.
    void goAgain(const GObject& target, const std::string& state);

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
    /// Whether an object has for longer than a visit what a state brings it, or a parameter.
    [[nodiscard]] static bool keeps(const GObject& object, std::string_view parameter = {});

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
    /// A question among its commands leads to a state, or to none. Told again, the answer stands if a click has led to
    /// the question, or if it has given somebody what he keeps. Else it may be another by now, which is news.
    [[nodiscard]] Telling noteAnswer(const GMachine& machine, const GData& question, std::string& state);

    void onScreenChange() override {
        m_told.clear();
        m_behind.clear();
        m_payments.clear();
        m_reset.clear();
        m_begins = true;
    }
    void onReload() override {
        m_told.clear();
        m_known.clear();
    }

private:
    struct Told {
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
        GDataPtr unnoted;
    };

    void tell(GObject& teller, const GDataGroup& due);
    void note(const GObject& teller, const GDataGroup& due, bool byPress);
    void act(GObject& teller, const GDataGroup& due);
    /// What an element has said happens again.
    void actAgain(GData& note);
    /// An update of the game may begin with another state. Whether that is news, as nothing was given before.
    [[nodiscard]] bool followUpdate(GData& note, const GObject& target, const std::string& state);
    Telling addStep(const GMachine& machine, const std::string& step);
    /// A machine goes on as it did then.
    void goAgain(GData& way);
    /// One that is kept between visits has gone its way already, but whom it has told something may begin anew.
    void handOnAgain(GMachine& machine, const GData& way);
    /// What was told, and is changed by an element of an object that lies in it: a message that is closed so.
    [[nodiscard]] const GObject* closedBy(const GObject& object, const GData& element);
    /// Whether what a press has made of an object is told again. Any further change counts then, such as that back.
    [[nodiscard]] bool isMade(int objectId);
    /// Whether an element changes something that was told and begins anew at each visit.
    [[nodiscard]] bool changesTold(const GObject& who, const GObject& target, const GData& element);
    /// Whether a machine that was told a state has noted that itself, and has asked by now how far it is.
    [[nodiscard]] bool isPastFor(const GObject& target, const std::string& state);
    /// A machine that knows how far it is shows that as a visit begins.
    void noteShown(const GObject& teller, const GObject& target, const std::string& parameter);
    /// Whether an object was told something, and not only by a press.
    [[nodiscard]] bool isTold(int objectId);
    /// Who sets off from a window that he has opened again finds it closed.
    void forgetOpenersOf(const GObject& object);
    /// Nobody has told a machine to change something that was told. That is told again for itself.
    void noteChange(const GObject& target, const GData& command, const std::optional<std::string>& value, bool hasPaid);
    /// What a press or a script has made of it is no longer so.
    void forgetChange(const GObject& target, const GData& command);
    /// Whether an object leads to another screen as it does what its groups say.
    [[nodiscard]] static bool leadsOn(const GObject& object, std::string_view groups);
    /// Whether this was told to who plays now since the game was started.
    bool meet(const GObject& teller, GObject& target, const std::string& what);
    /// One that was told something has given somebody what he keeps.
    void noteGiven(const GObject& teller);
    /// Each is told again where the player sees him. In a message that its teller has yet to open again, all is new.
    [[nodiscard]] bool isHere(const GObject& teller, GObject& target);
    /// Who plays now.
    [[nodiscard]] GData& player();
    [[nodiscard]] GDataGroup notes();
    void removeNotes(const std::function<bool(const GData&)>& isGone);
    /// How an object has gone on since it was told something last, or that state; null if it never was.
    [[nodiscard]] GDataPtr wayOf(int objectId, const std::string* state = nullptr);
    /// That since a state which an update of the game has given another name.
    [[nodiscard]] GDataPtr renamedWay(GObject& target, const std::string& state);
    /// How it has gone on in this visit.
    [[nodiscard]] GDataPtr presentWayOf(const GObject& object);
    /// What was told and has an object in it, such as a message.
    [[nodiscard]] const GObject* toldAround(const GObject& object) const;
    /// The message in which an object lies, or from which the window around it was opened.
    [[nodiscard]] const GObject* messageAround(const GObject& object);
    /// That, or the one from which the object itself was set off.
    [[nodiscard]] const GObject* messageOf(const GObject& object);
    /// Notes the way of one that lies in a message.
    void noteWayIn(const GDataPtr& way, const GObject& message);
    /// A message that is shown anew holds what it held first, and can be closed anew.
    void forgetIn(const GObject& message);
    [[nodiscard]] GDataPtr makeWay(int objectId, const std::string& state) const;
    GDataPtr addWay(int objectId, const std::string& state);

    Engine& m_engine;
    /// The notes of a game without options.
    GData m_unsaved;
    Payments m_payments;
    /// During this visit, by the object's id.
    std::map<int, Told> m_told;
    /// The messages from which others were set off, such as "Are you sure?", by the others' ids.
    std::map<int, int> m_behind;
    std::set<std::tuple<GDataPtr, int, int, std::string>> m_known;
    /// The same for what the present visit tells again.
    decltype(m_known) m_met;
    /// The first states of this visit have yet to be followed by what was told. They have set these parameters.
    bool m_begins = true;
    std::set<std::pair<int, std::string>> m_reset;
    /// What machines that know how far they are show by themselves in this visit: the parameters that they set, or ""
    /// for a state. The second is what they show only since they have noted something.
    std::set<std::pair<int, std::string>> m_shown;
    std::set<std::pair<int, std::string>> m_noted;
};

} // namespace tessarine::viewer
