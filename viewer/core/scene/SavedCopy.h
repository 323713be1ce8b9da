#pragma once

#include "viewer/core/services/IGService.h"

#include <filesystem>
#include <string>

namespace tessarine::viewer {

class Engine;
class GObject;
class KnownPlayer;

/// The file in the user folder that carries a "persist" object's parameters over to the next start of the game, one for
/// each player. For any other object it does nothing.
class SavedCopy {
public:
    /// The values of "persist".
    enum class Kind { None = 0, Own = 1, OwnAndChildren = 2, Children = 3 };

    SavedCopy(const GObject& object, Kind kind, const KnownPlayer& owner);

    /// Replaces the parameters that are kept, when there is a file. Failures of this and of `save` are logged.
    void restore() const;
    void save() const;
    void forget() const;

private:
    [[nodiscard]] bool isKept() const;
    [[nodiscard]] std::filesystem::path path() const;

    const GObject& m_object;
    Kind m_kind;
    /// The tag of the player's element in the options.
    std::string m_owner;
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
