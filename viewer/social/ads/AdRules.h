#pragma once

#include <cstdint>
#include <optional>
#include <span>

namespace tessarine::viewer::social {

/// Where the player stands when a placement starts.
struct AdSituation {
    int days = 0;
    int launches = 0;
    std::int64_t playSeconds = 0;
    std::int64_t secondsSinceShow = 0;
    int shows = 0;
};

/// When a placement may show.
struct AdRules {
    int startDays = 0;
    int startSession = 0;
    int startGameplayTime = 0;
    int showInterval = 0;
    /// The first attempt that may show, counted from 0, and every how manyth after it.
    int showFirst = 0;
    int showSkip = 0;
    /// No maximum, despite its name: a count of shows that must have been reached.
    int showMax = 0;
    /// So many counted events force a show.
    int events = 0;

    [[nodiscard]] bool isEligible(int attempt) const;
    [[nodiscard]] bool allows(const AdSituation& now) const;
};

/// Makes the positive shares add up to 100, unless the sum of all is not positive.
void scaleShares(std::span<int> shares);
/// Shares that add up to 0 become equal.
void splitZeroShares(std::span<int> shares);
/// The position of the share that covers a number from 0 to 99.
[[nodiscard]] std::optional<std::size_t> shareCovering(std::span<const int> shares, int draw);

inline constexpr int kWholeShare = 100;

} // namespace tessarine::viewer::social
