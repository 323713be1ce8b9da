#pragma once

#include "viewer/economy/economics/Economy.h"

namespace tessarine::viewer::economy {

/// The window of a location before a play, and the result window after it. Their parameters have the same names, the
/// second's with a "2" at the end.
class LocationWindow {
public:
    explicit LocationWindow(Economy& economy) : m_economy(economy), m_model(economy.model), m_ui(economy.ui) {}

    /// When a player who has all artefacts gets the linked location instead.
    enum class Linked { Never, HalfTheTime, Always };
    void show(int index, Linked linked = Linked::Never) const;
    /// Fills it anew when the player has reached the level that it asked for.
    void followLevel() const;
    void showResult(int index) const;

private:
    /// Tells whether the linked location is open.
    bool showLink(int index, const std::string& ending) const;
    void showHeading(const Location& location, const std::string& ending) const;
    void showRewards(const Reward& reward, int anomaly, const std::string& ending) const;
    /// On its own counter, or without one as a second number of the main counter.
    void showBonus(const std::string& mainKey, const std::string& bonusKey, std::optional<int> bonus) const;
    void showLevel(Location& location) const;
    /// Gives the kind whose extras apply.
    int showAnomaly(const Location& location) const;
    void showFinds(const Location& location) const;
    /// Fills the part of the window that says what is missing, and gives the state that shows it.
    [[nodiscard]] std::string showObstacle(const Location& location) const;
    [[nodiscard]] bool showMissingKey(const Location& location) const;
    [[nodiscard]] bool showNeededItem(ItemInfo::Ingredient needed) const;

    Economy& m_economy;
    EconomyModel& m_model;
    const Widgets& m_ui;
};

/// Tells the cloud which leaderboard goes with the window that opens.
void chooseLeaderboard(const Engine& engine, const std::string& name);

} // namespace tessarine::viewer::economy
