#pragma once

#include "viewer/base/GData.h"

#include <ctime>

namespace tessarine::viewer::economy {

/// What the sales manager knows of a player at a check. Times are in seconds.
struct PlayerHistory {
    std::int64_t sinceLastSession = 0;
    std::int64_t sincePurchase = 0;
    std::int64_t sinceInstall = 0;
    std::tm today{};
};

/// A range with both its ends.
struct Span {
    int least = 0;
    int most = 0;

    [[nodiscard]] bool holds(std::int64_t value) const { return value >= least && value <= most; }
    /// Here a negative upper end is none.
    [[nodiscard]] bool holdsOpenEnded(std::int64_t value) const {
        return value >= least && (most < 0 || value <= most);
    }
};

/// A state that is set when a player's history fits: an "event" element.
struct SalesEvent {
    enum class Date { Any, EveryYear, OneYear };

    explicit SalesEvent(const GData& element);
    /// Every condition but those on what has fired before.
    [[nodiscard]] bool fits(const PlayerHistory& history, std::int64_t sinceLastEvent, int level) const;

    int id;
    std::string levelKey;
    int lowestLevel;
    std::vector<int> levels;
    std::vector<int> before;
    Span sinceInstall;
    Span sincePurchase;
    Span sinceEvent;
    Date date;
    int year;
    int month;
    int day;
    int objectId;
    std::string state;
    bool repeats;
};

/// The players whose days lie within three ranges, and their events: a "users_group" element.
struct UsersGroup {
    explicit UsersGroup(const GData& element);
    [[nodiscard]] bool includes(const PlayerHistory& history) const;

    Span daysSinceLastSession;
    Span daysSincePurchase;
    Span daysSinceInstall;
    std::vector<SalesEvent> events;
};

} // namespace tessarine::viewer::economy
