#pragma once

#include "viewer/economy/economics/rules/EconomyModel.h"

namespace tessarine::viewer::economy {

/// Where an update of the game has put the rows of a list.
class MovedRows {
public:
    MovedRows() = default;
    /// By name, as the list was and as it is.
    MovedRows(const std::vector<int>& before, const std::vector<int>& now);

    explicit operator bool() const { return m_haveMoved; }
    /// -1 for a row that is gone.
    [[nodiscard]] int placeOf(int former) const { return m_haveMoved ? valueAt(m_places, former, -1) : former; }

private:
    bool m_haveMoved = false;
    std::vector<int> m_places;
};

/// Writes an economy's progress into a player's element of the options, and reads it back. The values may have been
/// edited, or be older than the scene.
class EconomyStorage {
public:
    using FindItem = std::function<ItemInfoPtr(int id)>;
    /// What happened while the game was closed.
    struct Absence {
        /// In seconds since 1970.
        std::int64_t savedAt = 0;
        int energyUnits = 0;
    };

    EconomyStorage(GData& player, int economyId);

    /// The element that holds most of the values.
    [[nodiscard]] GData& values() const { return m_values; }
    void save(const EconomyModel& model) const;
    /// Also credits the time since the save. `params` gives what a new player starts with.
    Absence load(EconomyModel& model, const GData& params, const FindItem& findItem, std::int64_t now) const;

private:
    void saveResources(const EconomyModel& model) const;
    void saveMap(const EconomyModel& model) const;
    void saveCollections(const Collections& collections) const;
    void saveEffects(const Effects& effects) const;
    void saveRemainingTimes(const Effects& effects) const;
    /// Brings the saved rows of a list into the order of the game as it is now.
    void moveRows(std::string_view stem, std::string_view countKey, const std::vector<int>& names) const;
    void moveAnomalies(const Locations& locations) const;
    void loadResources(EconomyModel& model, const GData& params, std::int64_t now) const;
    void loadMap(EconomyModel& model) const;
    void loadCollections(Collections& collections) const;
    void loadEffects(Effects& effects, const FindItem& findItem) const;

    GData& m_player;
    GData& m_values;
};

} // namespace tessarine::viewer::economy
