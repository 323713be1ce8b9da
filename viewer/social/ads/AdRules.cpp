/*
 * Decides which attempts may show an advertisement and shares them out among providers. Shares are
 * brought to the sum kWholeShare, by scaling or by an even split, and a draw then picks the one
 * whose range it falls in. Sums are 64 bits wide, so that large shares can't overflow.
 */
#include "viewer/social/ads/AdRules.h"

#include "viewer/social/common/Numbers.h"

#include <numeric>

namespace tessarine::viewer::social {
namespace {

std::int64_t sumOf(std::span<const int> shares) {
    return std::accumulate(shares.begin(), shares.end(), std::int64_t{0});
}

} // namespace

bool AdRules::isEligible(int attempt) const {
    // With showFirst 3 and showSkip 2, attempts 3, 5 and 7 pass. The test for 0 also keeps the
    // remainder from dividing by it.
    return attempt >= showFirst && (showSkip == 0 || (std::int64_t{attempt} - showFirst) % showSkip == 0);
}

bool AdRules::allows(const AdSituation& now) const {
    return now.days >= startDays && now.launches >= startSession && now.playSeconds >= startGameplayTime &&
           (showMax <= 0 || now.shows >= showMax) && now.secondsSinceShow >= showInterval;
}

void scaleShares(std::span<int> shares) {
    const std::int64_t sum = sumOf(shares);
    // A sum above 0 means that at least one share is positive, so `last` is set by the end of the
    // loop.
    if (sum <= 0 || sum == kWholeShare)
        return;
    // The scale is rounded to a float and the product is not: 60 and 60 become 49 and 51.
    const double scale = static_cast<float>(kWholeShare / static_cast<double>(sum));
    std::int64_t total = 0;
    int* last = nullptr;
    for (int& share : shares) {
        if (share > 0) {
            share = clampToInt(static_cast<std::int64_t>(share * scale));
            total += share;
            last = &share;
        }
    }
    *last = clampToInt(kWholeShare - total + *last);
}

void splitZeroShares(std::span<int> shares) {
    if (shares.empty() || sumOf(shares) != 0)
        return;
    const int others = static_cast<int>(shares.size()) - 1;
    // Three shares of a whole of 100 get 33, 33 and 34: the last takes what the division leaves.
    const int each = kWholeShare / (others + 1);
    std::fill_n(shares.begin(), others, each);
    shares.back() = addClamped(shares.back(), kWholeShare - others * each);
}

// Shares of 30 and 70 cover the draws 0 to 29 and 30 to 99. A share of 0 covers none.
std::optional<std::size_t> shareCovering(std::span<const int> shares, int draw) {
    std::int64_t start = 0;
    for (std::size_t i = 0; i < shares.size(); start += shares[i++]) {
        if (start <= draw && draw < start + shares[i])
            return i;
    }
    return std::nullopt;
}

} // namespace tessarine::viewer::social
