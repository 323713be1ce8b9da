#pragma once

#include "viewer/core/options/SavedRows.h"
#include "viewer/economy/economics/rules/EconomyModel.h"

namespace tessarine::viewer::economy {

/// Where an update of the game has put what a player's saved game tells of by place.
struct MovedPlaces {
    SavedRows<int> locations;
    SavedRows<int> monsters;
    SavedRows<int> anomalies;

    explicit operator bool() const { return locations || monsters || anomalies; }
    [[nodiscard]] int placeOf(int game, bool isMonster) const {
        return (isMonster ? monsters : locations).placeOf(game);
    }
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
    /// Brings the saved rows into the order of the game as it is now. Belongs before each load. Whatever else is saved
    /// by place has to follow at once, since this tells only once where that is.
    [[nodiscard]] MovedPlaces followUpdate(const EconomyModel& model) const;
    /// Also credits the time since the save. `params` gives what a new player starts with.
    Absence load(EconomyModel& model, const GData& params, const FindItem& findItem, std::int64_t now) const;
    /// What scripts have added to the maximum of the energy.
    void loadAddedEnergy(Resources& resources) const;

private:
    void saveNames(const EconomyModel& model) const;
    void saveResources(const EconomyModel& model) const;
    void saveMap(const EconomyModel& model) const;
    void saveCollections(const Collections& collections) const;
    void saveEffects(const Effects& effects) const;
    void saveRemainingTimes(const Effects& effects) const;
    void loadResources(EconomyModel& model, const GData& params, std::int64_t now) const;
    void loadMap(EconomyModel& model) const;
    void loadCollections(Collections& collections) const;
    void loadEffects(Effects& effects, const FindItem& findItem) const;

    GData& m_player;
    GData& m_values;
};

} // namespace tessarine::viewer::economy
