/*
 * Keeps, under one child of an economy's values, an attribute for each source with the two amounts
 * bought there. The total is summed up from these on each call and stored nowhere. To join two
 * games, each economy of the other one is matched by its tag, and only the amounts by which the
 * other knows more are credited.
 */
#include "viewer/core/options/BoughtCurrencies.h"

#include "viewer/base/Math.h"
#include "viewer/base/Text.h"

namespace tessarine::viewer {
namespace {

using Amounts = BoughtCurrencies::Amounts;

constexpr const char* kBought = "bought";
constexpr std::array<const char*, 2> kCurrencies{"res1", "res2"};

// Added in 64 bits, so that two large amounts are limited by saturated and do not overflow before.
int plus(std::int64_t one, std::int64_t other) {
    return saturated(one + other);
}

Amounts parse(const std::string& text) {
    const std::vector<int> numbers = parseIntList(text);
    Amounts amounts{};
    // An amount that the text lacks stays 0, and numbers beyond the second are dropped.
    std::copy_n(numbers.begin(), std::min(numbers.size(), amounts.size()), amounts.begin());
    return amounts;
}

} // namespace

Amounts BoughtCurrencies::total() const {
    Amounts sum{};
    if (const GData* installs = m_economy.findChild(kBought)) {
        for (const GData::Attribute& each : installs->attrs()) {
            const Amounts amounts = parse(each.value);
            for (std::size_t i = 0; i < sum.size(); ++i)
                sum[i] = plus(sum[i], amounts[i]);
        }
    }
    return sum;
}

void BoughtCurrencies::add(const std::string& source, const Amounts& amounts) {
    GData& sources = m_economy.addChild(kBought, true);
    Amounts sum = parse(sources.getStr(source));
    for (std::size_t i = 0; i < sum.size(); ++i)
        sum[i] = plus(sum[i], amounts[i]);
    sources.setAttr(source, joinInts(sum));
}

bool BoughtCurrencies::has(const std::string& source) const {
    const GData* sources = m_economy.findChild(kBought);
    return sources && sources->has(source);
}

void BoughtCurrencies::join(GData& player, const GData& otherGame) {
    for (const GDataPtr& economy : otherGame.children()) {
        if (const GData* installs = economy->findChild(kBought))
            BoughtCurrencies(player.addChild(economy->tag(), true)).join(*installs);
    }
}

void BoughtCurrencies::join(const GData& installs) {
    GData& ours = m_economy.addChild(kBought, true);
    for (const GData::Attribute& each : installs.attrs()) {
        // With 100 known and 150 bought, the economy gains 50 and 150 becomes known, so joining
        // the same game again adds nothing.
        Amounts known = parse(ours.getStr(each.name));
        const Amounts bought = parse(each.value);
        for (std::size_t i = 0; i < known.size(); ++i) {
            // A run of the game only adds to its own total.
            if (bought[i] <= known[i])
                continue;
            // An economy that has yet to begin counts it among what the player starts with.
            for (const std::string& key : {std::string(kCurrencies[i]), std::string(kCurrencies[i]) + "ea"}) {
                // Both keys are raised where they exist, and neither is created.
                if (m_economy.has(key))
                    m_economy.setAttr(key,
                                      std::to_string(plus(m_economy.getInt(key), std::int64_t{bought[i]} - known[i])));
            }
            known[i] = bought[i];
        }
        ours.setAttr(each.name, joinInts(known));
    }
}

} // namespace tessarine::viewer
