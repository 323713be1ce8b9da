#pragma once

#include "viewer/core/Engine.h"
#include "viewer/core/options/KnownPlayer.h"

namespace tessarine::viewer {

class GMachine;

/// How long an object has what its states bring it: until it begins anew, until the game is closed, or for good,
/// because that is stored or done outside the game.
enum class Keeps { ForVisit, ForSession, ForGood };

/// An object that may have it for longer than until it begins anew.
class Keeper {
public:
    virtual ~Keeper() = default;
    [[nodiscard]] virtual Keeps keeps() const { return Keeps::ForGood; }
    /// Whether one of its parameters is stored as well. Others last until the game is closed.
    [[nodiscard]] virtual bool stores(std::string_view) const { return false; }
};

/// What happened once is told once. At later visits, and after a restart, whoever has forgotten it is brought back to
/// how this player has left him. Only what has made others do something that they forget waits to do so again.
class OnceTold : public IGService {
public:
    /// The names of two groups of a teller's parameters: the parameters that they set, and the states that they enter.
    struct Groups {
        std::string_view parameters;
        std::string_view states;
    };
    /// The visit in which something was told.
    using Visit = int;
    /// Before the game was started.
    static constexpr Visit kLongAgo = -1;

    explicit OnceTold(const Engine& engine) : m_engine(engine) {}
    [[nodiscard]] static OnceTold& of(const GObject& object) {
        return object.engine().services.registerService<OnceTold>(object.engine());
    }

    void tell(GObject& teller, Groups groups);
    /// For a visit that finds it told already.
    void tellAgain(GObject& teller, Groups groups);
    /// Whether who puts an object into a state tells it of such a thing, or hands that on.
    [[nodiscard]] bool tellsOnce(const GObject& sender) const;

    // For a machine, which may hand on what it was told.

    void enter(GObject& target, const std::string& state, GMachine& sender);
    /// Sets the parameter that a command names.
    void give(const GMachine& giver, GObject& target, const GData& command, const std::string& value);

    /// Whether an object has for longer than a visit what it is told.
    [[nodiscard]] static bool isKeeper(const GObject& object);
    /// Whether this holds for all that an object's groups tell, but for itself and what it lies in. A script may do
    /// anything, and so may who leads to another screen.
    [[nodiscard]] static bool bringsWhatLasts(const GObject& object);

    // How the player has left what was told. It is saved with his options.

    /// The steps of a machine, from the state that it was told to enter. Others only enter that.
    void noteWay(const GObject& object, std::string_view way);
    /// An object has done what it is there for, and has set its own parameters and those of what it lies in, such as a
    /// message. It may be over with that.
    void noteDone(const GObject& object, bool isOver);

    void onScreenChange() override;
    void onReload() override { m_told.clear(); }

private:
    // For a later visit. One that has not been told yet is told now.

    void remind(GObject& target, const std::string& state, GObject& sender, Visit told);
    /// False when there was nothing to do. The player may have left the parameter with another value.
    bool giveAgain(const GObject& giver, GObject& target, const GData& element, const std::string& value, Visit told);

    [[nodiscard]] bool remembers(GObject& target, Visit told) const;
    [[nodiscard]] GData& notes();
    /// The note of a way, or null.
    [[nodiscard]] GData* findWay(const GObject& object, std::string_view state);
    /// Who has given a parameter the value with which the player has left it, and what the designer wrote there.
    void noteGiven(const GObject& giver, const GObject& target, const GData& element, const std::string& value);
    /// Who plays now is told what an element says. Gives the visit in which that was done last.
    Visit noteVisit(const GObject& target, const GData& element);

    const Engine& m_engine;
    /// While it tells.
    const GObject* m_teller = nullptr;
    /// The notes of a game without options.
    GData m_unsaved;
    KnownPlayer m_player;
    /// The visit after which he took over.
    Visit m_takeover = 0;
    std::map<std::tuple<GDataPtr, int, std::string>, Visit> m_told;
};

} // namespace tessarine::viewer
