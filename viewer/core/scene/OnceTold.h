#pragma once

#include "viewer/core/Engine.h"
#include "viewer/core/options/KnownPlayer.h"

namespace tessarine::viewer {

/// How long an object has what its states bring it: until it begins anew, until the game is closed, or for good,
/// because that is stored or done outside the game.
enum class Keeps { ForVisit, ForSession, ForGood };

/// An object that may have it for longer than until it begins anew.
class Keeper {
public:
    virtual ~Keeper() = default;
    [[nodiscard]] virtual Keeps keeps() const { return Keeps::ForGood; }
};

/// What happened once is told once, and at later visits again to whoever has forgotten it.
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

    /// `news` names what has happened, alike for all who tell of it.
    void tell(GObject& teller, const std::string& news, Groups groups);
    /// For a visit that finds it told already.
    void tellAgain(GObject& teller, const std::string& news, Groups groups);
    /// Has an object do again what it was told then, unless it remembers it.
    void remind(GObject& target, std::string_view state, GObject& sender, Visit told) const;
    /// Whether a parameter that was set then still is as it was, or has been changed since.
    [[nodiscard]] static bool remembersParams(const GObject& target, Visit told);

    void onScreenChange() override;
    void onReload() override { m_told.clear(); }

private:
    [[nodiscard]] bool remembersState(GObject& target, Visit told) const;
    void note(const GObject& teller, const std::string& news, Groups groups);
    /// To who plays now.
    [[nodiscard]] Visit& lastTold(const GObject& target, const std::string& news);

    const Engine& m_engine;
    KnownPlayer m_player;
    /// The visit after which he took over.
    Visit m_takeover = 0;
    std::map<std::tuple<GDataPtr, std::string, int>, Visit> m_told;
};

} // namespace tessarine::viewer
