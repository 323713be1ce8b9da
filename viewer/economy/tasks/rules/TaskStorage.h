#pragma once

#include "viewer/economy/economics/rules/EconomyStorage.h"
#include "viewer/economy/tasks/rules/TaskBook.h"

namespace tessarine::viewer::economy {

/// Writes the progress with the tasks into a player's element of the options, and reads it back. Stored values meet
/// their tasks by id; they may have been edited, or be older than the scene.
class TaskStorage {
public:
    /// `economy` has the locations and items that are asked for; null when the organizer names none.
    TaskStorage(GData& player, int organizerId, const EconomyModel* economy);

    /// The element that holds the values.
    [[nodiscard]] GData& values() const { return m_values; }
    /// Of the designed tasks, without `everyTask`, only those that have changed.
    void save(const TaskBook& book, bool everyTask) const;
    void load(TaskBook& book, const GDataPtr& organizerParams) const;
    /// The goals that ask for rows of the economy go on with those.
    void move(const MovedPlaces& moved) const;

private:
    void saveGenerated(const TaskBook& book) const;
    void saveGames(const MiniGames& games) const;
    void loadDesigned(TaskBook& book) const;
    void loadGenerated(TaskBook& book, const GDataPtr& organizerParams) const;
    void loadGames(MiniGames& games) const;
    /// The stored elements of a numbered list.
    [[nodiscard]] std::vector<const GData*> entries(std::string_view stem, std::string_view countKey) const;

    GData& m_player;
    GData& m_values;
    const EconomyModel* m_economy;
};

} // namespace tessarine::viewer::economy
