#pragma once

#include "viewer/economy/economics/Economy.h"

namespace tessarine::viewer::economy {

/// A play at a location, from its start to its outcome, and the ways to open a location or to calm it.
/// An index that names no location does nothing.
class LocationGame {
public:
    explicit LocationGame(Economy& economy) : m_economy(economy), m_model(economy.model), m_session(economy.session) {}

    void PlayLocation(int index) const;
    /// Sets up once more what was being played when the program ended.
    void resume(const Play& play) const;
    void CompletedLocation(int index, bool won) const;
    void unlockLocation(int index) const;
    void UnlockLocationByItem(int index) const;

    void banishAnomaly(int index) const;
    void playAnomalyGame(int index) const;
    void completeAnomalyGame() const;
    void offerAnomalyItem(int index) const;
    /// On every location that has none; a negative kind clears them all.
    void setAnomalyEverywhere(int kind) const;

private:
    /// Why the location cannot be played; null when it can.
    [[nodiscard]] const char* refusal(const Location* location) const;
    void setUpList(const Location& location, int listId) const;
    void reportAchievements(const Location& location) const;
    void win(Location& location, int index) const;
    void score(Location& location) const;
    [[nodiscard]] const AnomalyKind* anomalyAt(int index) const;
    void removeAnomaly(int index, bool byItem, const char* reason) const;

    Economy& m_economy;
    EconomyModel& m_model;
    Session& m_session;
};

/// Settles how the next play there shows what is wanted. Tells whether that is new, and has to be saved.
bool chooseMode(Location& location, const Economy& economy);
/// What a win may find at a location: its skill level's items, and those of higher ones that the tasks want.
[[nodiscard]] FindTable findsAt(const Location& location, const Economy& economy);

} // namespace tessarine::viewer::economy
