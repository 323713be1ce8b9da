#pragma once

#include "viewer/economy/economics/Economy.h"

namespace tessarine::viewer::economy {

/// What the economy tells the analytics and the player's friends.
class EconomyReports {
public:
    explicit EconomyReports(Economy& economy) : m_economy(economy), m_model(economy.model) {}

    void levelReached() const;
    void itemUsed(const ItemInfo& item) const;
    /// The player's `count`th purchase.
    void itemBought(const ItemInfo& item, int count) const;
    void realPurchase() const;
    void suspended() const;
    /// Reports the next mark of the play time if it has been passed, and then saves.
    void checkPlayTime() const;

    void locationStarted(int index) const;
    void locationEnded(int index, bool won) const;
    void battleStarted(int index) const;
    void battleEnded(int index, bool won, bool byItem) const;
    /// Nothing unless the collection is complete.
    void collectionGathered(int index) const;
    void collectionSold(int name) const;

    /// The player values that friends see.
    void writePublicStats() const;

private:
    void send(const std::string& event, const std::vector<EventValue>& values,
              EventTargets targets = EventTargets::Both) const;
    /// Sent once for each player, who then has a value of the event's name.
    void firstFood(const std::string& event, const ItemInfo& item) const;
    [[nodiscard]] std::vector<EventValue> spending() const;
    [[nodiscard]] std::string playerValue(std::string_view key, std::string_view fallback = {}) const;
    [[nodiscard]] std::string globalValue(std::string_view key, std::string_view fallback = {}) const;
    [[nodiscard]] int lastOpenedTaskId() const;

    Economy& m_economy;
    EconomyModel& m_model;
};

} // namespace tessarine::viewer::economy
