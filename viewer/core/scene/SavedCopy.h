#pragma once

#include "viewer/core/options/KnownPlayer.h"
#include "viewer/core/services/IGService.h"

#include <filesystem>
#include <string>

namespace tessarine::viewer {

class Engine;
class GObject;

/// The file in the user folder that carries a "persist" object's parameters over to the next start of the game, one for
/// each player. For any other object it does nothing.
class SavedCopy {
public:
    /// The values of "persist".
    enum class Kind { None = 0, Own = 1, OwnAndChildren = 2, Children = 3 };

    /// Of an object that has its parameters.
    explicit SavedCopy(GObject& object);

    /// Gives the object what its player has had as the game was closed, unless he has it. Failures of this and of
    /// `save` are logged.
    void restore();
    /// The same for who plays now.
    void take();
    /// The same if the object's screen is not in play, before something is done to it: its next visit would undo that.
    void takeElsewhere();
    void save() const;
    void forget() const;
    /// Whether the object's own parameters are saved, here or with one that holds it.
    [[nodiscard]] bool hasObject() const;

private:
    /// Whether there may be a file.
    [[nodiscard]] bool isKept() const;
    [[nodiscard]] std::filesystem::path path() const;
    /// The tag of the player's element in the options.
    [[nodiscard]] std::string ownerTag() const;
    void read() const;

    GObject& m_object;
    Kind m_kind;
    KnownPlayer m_owner;
    bool m_isRestored = false;
};

/// All copies in the user folder.
class SavedCopies : public IGService {
public:
    explicit SavedCopies(Engine& engine) : m_engine(engine) {}
    /// Older games have kept one copy for all players. Each of them gets it as his own.
    void onOptionsCreate() override;
    void onPlayerGone(std::optional<int> player) override;

private:
    Engine& m_engine;
};

} // namespace tessarine::viewer
