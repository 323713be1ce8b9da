#pragma once

#include "viewer/social/gamecenter/IGCService.h"

namespace tessarine::viewer::social {

/// The game's achievements and leaderboards: their ids on each platform, from the "ach" and "lid" elements of the game
/// service object, and the player's progress, which is kept in the options.
class Achievements {
public:
    explicit Achievements(const GObject& owner) : m_owner(owner) {}

    /// The platform's ids for the parameter "category" and for an achievement; the game's own id where it lists none.
    [[nodiscard]] std::string platformCategoryName(GameServiceKind kind) const;
    [[nodiscard]] std::string platformAchievementName(GameServiceKind kind, const std::string& id) const;
    /// The address of an achievement on the web market that the game is built for, if it is.
    [[nodiscard]] std::optional<std::string> marketAchievementName(const std::string& id) const;

    [[nodiscard]] int progressOf(const std::string& id) const;
    /// Gives the new total, which ends at 100.
    int addProgress(const std::string& id, int percent) const;
    /// Keeps the number of completed ones among what others see of the player.
    void countCompleted() const;
    void storePlatformProgress(GameServiceKind kind, const std::string& platformId, int percent) const;

private:
    /// The first element of a tag with that value in an attribute.
    [[nodiscard]] GDataPtr findEntry(const std::string& tag, const std::string& key, const std::string& value) const;
    [[nodiscard]] std::optional<std::string> platformId(GameServiceKind kind, const std::string& tag,
                                                        const std::string& id) const;

    const GObject& m_owner;
};

} // namespace tessarine::viewer::social
