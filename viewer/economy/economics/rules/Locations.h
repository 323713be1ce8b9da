#pragma once

#include "viewer/economy/economics/rules/Location.h"

#include <unordered_set>

namespace tessarine::viewer::economy {

/// The map: all locations, and the anomalies on them. An index may be anything; -1 stands for none.
class Locations {
public:
    Locations() = default;
    explicit Locations(const GData& params);

    [[nodiscard]] std::span<Location> all() { return m_all; }
    [[nodiscard]] std::span<const Location> all() const { return m_all; }
    [[nodiscard]] Location* at(int index) { return elementAt(m_all, index); }
    [[nodiscard]] const Location* at(int index) const { return elementAt(m_all, index); }
    [[nodiscard]] const std::vector<AnomalyKind>& anomalyKinds() const { return m_anomalyKinds; }
    [[nodiscard]] const AnomalyKind* anomalyKind(int kind) const { return elementAt(m_anomalyKinds, kind); }

    /// -1 for a location that the player may not play.
    [[nodiscard]] int getLocationSkillLevel(int index, int playerLevel) const;
    /// One that is open or within reach.
    [[nodiscard]] int pickRandomLocation(Random& random, int playerLevel,
                                         const std::function<bool(int)>& isAllowed) const;
    /// The first that can give the item, of those that open by this level.
    [[nodiscard]] int findLocationForItem(int itemId, int playerLevel = kMostInt) const;
    [[nodiscard]] std::unordered_set<int> findableItems(int playerLevel = kMostInt) const;

    /// The kind -1 is any anomaly.
    [[nodiscard]] int findAnomalyLocation(int kind) const;
    /// Looks everywhere for an index that names no location.
    [[nodiscard]] bool hasAnomaly(int index, int kind) const;
    /// Whether the designer's share of the played locations leaves room for another.
    [[nodiscard]] bool hasRoomForAnomaly() const;
    /// At the first of the targets, or at any open location without one; a negative kind is drawn. Tells whether it
    /// did.
    bool placeAnomaly(Random& random, const std::vector<int>& targets, int kind, int playerLevel);

private:
    std::vector<Location> m_all;
    std::vector<AnomalyKind> m_anomalyKinds;
    float m_anomalyPercent = 0;
};

} // namespace tessarine::viewer::economy
